/*
 * Keeps a row of the tree in step with its scene object. OnStart notes the object's parent and
 * indents the row; from then on each frame first checks that the row still belongs there, then
 * refreshes mark, caption and arrow. The controls change the object or the expanded state, and the
 * rows follow on a later frame. A row that is no longer wanted destroys itself.
 */
#include "devtools/inspector/rows/ObjectHierarchyItem.h"

#include "devtools/inspector/HierarchyNavigatorController.h"

COMPONENT(ObjectHierarchyItem, AbstractHierarchyItem, ButtonExpand, ExpandArrow, ToggleCheckMarkIsEnabled, ColorActive,
          ColorInactive, ImageBackground, ColorSelected, ColorUnSelected, ToggleExpand, ToggleIsEnabled, Delete,
          Inspect)

namespace {
ObjectHierarchyItem* TreeRowOf(const SceneObject* object) {
    return HierarchyNavigatorController::Instance()->GetItemAssociatedToSceneObject(object);
}

// A root gives 0, its child 1 and its grandchild 2, which becomes the indent.
int CountAncestors(const SceneObject& object) { return object.Parent() ? 1 + CountAncestors(*object.Parent()) : 0; }
}  // namespace

void ObjectHierarchyItem::OnStart() {
    if (SceneObject) {
        _listedBelow = SceneObject->Parent();
        SetItemOffset(CountAncestors(*SceneObject));
    }
    // The first refresh comes at once, so the row does not start with stale looks.
    OnFrame();
}

void ObjectHierarchyItem::OnFrame() {
    // Has to return here, as the lines below use SceneObject, which may be null by now.
    if (HasLostItsPlace()) return Destroy(&Node());
    SetIsEnabled(SceneObject->IsActiveSelf(), false);
    LabelText->SetColor(SceneObject->IsActive() ? ColorActive : ColorInactive);

    bool hasChildren = SceneObject->ChildCount() > 0;
    ButtonExpand->SetActive(hasChildren);
    if (hasChildren) TurnArrow();
}

// An object that has moved to another parent gets a new row there.
bool ObjectHierarchyItem::HasLostItsPlace() const {
    if (!SceneObject || SceneObject->Parent() != _listedBelow.Get()) return true;
    // A root has no parent row that could be collapsed, so it stays.
    if (!_listedBelow) return false;
    const ObjectHierarchyItem* parentRow = TreeRowOf(_listedBelow);
    // A missing parent row counts like a collapsed one, so removal travels down the tree.
    return !parentRow || !parentRow->IsExpanded();
}

void ObjectHierarchyItem::TurnArrow() {
    constexpr float DegreesPerSecond = 1000;
    float step = DegreesPerSecond * Time::RealDelta();
    // The clamp limits the turn to one step and prevents overshooting: a frame of 0.016 s turns 16
    // degrees, and the full 90 take 0.09 s.
    _currentExpandArrowAngle += std::clamp(WantedArrowAngle() - _currentExpandArrowAngle, -step, step);
    ExpandArrow->SetLocalRotation(-_currentExpandArrowAngle);
}

void ObjectHierarchyItem::SetSelected(bool selected) {
    _isSelected = selected;
    ImageBackground->SetColor(selected ? ColorSelected : ColorUnSelected);
}

void ObjectHierarchyItem::SetIsEnabled(bool enabled, bool force) {
    // The force flag sets the mark even when the remembered state already agrees.
    if (_isEnabled == enabled && !force) return;
    _isEnabled = enabled;
    ToggleCheckMarkIsEnabled->SetActive(enabled);
}

void ObjectHierarchyItem::ToggleExpand() {
    _isExpanded = !_isExpanded;
    OnIsExpandedChanged();
}

void ObjectHierarchyItem::OnIsExpandedChanged() {
    if (_isExpanded || !SceneObject) return;
    // ToggleExpand on an expanded row leads back here, so the collapse goes on through all
    // expanded rows below.
    for (const engine::SceneObject* child : SceneObject->Children())
        if (ObjectHierarchyItem* row = TreeRowOf(child); row && row->IsExpanded()) row->ToggleExpand();
}

void ObjectHierarchyItem::ToggleIsEnabled() {
    if (!SceneObject) return;
    const bool isOn = SceneObject->IsActiveSelf();
    // Refuses switching off alone; an object that is off can still be switched on.
    if (isOn && HierarchyNavigatorController::IsShownBy(*SceneObject)) return;
    SceneObject->SetActive(!isOn);
}

void ObjectHierarchyItem::Delete() {
    if (!SceneObject) return;
    // Inactive children are searched too, since a manager may be switched off at the moment.
    if (SceneObject->GetInChildren<AnySingleton>(Inactive::Include))
        return Log::Warning("{} holds a manager: it can be switched off, but not deleted", SceneObject->Name());
    if (HierarchyNavigatorController::MustStay(*SceneObject)) return;
    // The row is left alone here; HasLostItsPlace removes it once its object is gone.
    Destroy(SceneObject.Get());
}

void ObjectHierarchyItem::Inspect() { HierarchyNavigatorController::Instance()->InspectSceneObject(SceneObject); }
