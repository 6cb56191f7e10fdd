/*
 * Runs an inspector inside the game: a tree of scene objects, the components of the chosen one,
 * and a log. While it is visible, each frame adds rows for new objects, matches the component rows
 * to _currentInspectedItem and lays out the panels. Choosing an object therefore only records it,
 * and the rows follow in the next refresh. Log entries take a separate path: a listener queues
 * them as they are said, and they become rows only while the log window is open.
 */
#include "devtools/inspector/HierarchyNavigatorController.h"

#include "devtools/inspector/rows/ComponentHierarchyItem.h"
#include "devtools/inspector/rows/LogHierarchyItem.h"
#include "engine/data/Preferences.h"
#include "foundation/EngineExtensions.h"
#include "level/run/LevelPatternGenerator.h"
#include "level/run/Level.h"
#include "simulation/ball/Vazi.h"
#include "simulation/run/GameManager.h"

COMPONENT(HierarchyNavigatorController, Component, Content, TemplateObjectHierarchyItem, TemplateComponentHierarchyItem,
          HierarchyContentParent, InspectorContentParent, LabelInspector, (SelectedObjectAtStart, OptionalReference),
          (LabelButtonDefault, OptionalReference), RectHierarchy, RectInspector, RectHierarchySplitView,
          RectInspectorSplitView, RectFullView, ButtonBackToHierarchy, ToggleShowPrivate, ToggleShowProperties,
          LogWindow, TemplateLogHierarchyItem, LogDetails, LogDetailsBackground, LabelLogOutput, LabelLogStackTrace,
          LabelLogTime, (IsVisible, Ignored), SetVisible, (IsLogWindowVisible, Ignored), SetLogWindowVisible, TrackLog,
          SetTrackLog, InspectDefaultSceneObject, DeselectInspectedSceneObject, OnSettingShowPrivateChanged,
          OnSettingShowPropertiesChanged, ClearLogMessages)

void HierarchyNavigatorController::SetVisible(bool visible) {
    // Only a real change goes on, so Init runs once for each opening.
    if (_isVisible == visible) return;
    _isVisible = visible;
    Content->SetActive(visible);
    if (visible) Init();
}

void HierarchyNavigatorController::Init() {
    // The rows must exist before the default object is inspected below, because selecting it looks
    // for its row.
    FindAndCreateUnexistingHierarchyItems(nullptr);
    // Where nothing else is set, it is the ball.
    const GameManager* game = GameManager::Instance();
    if (!SelectedObjectAtStart && game && game->Vazi()) SelectedObjectAtStart = &game->Vazi()->Node();
    // The label's parent is switched along with it, so nothing remains to press when there is no
    // default object.
    if (LabelButtonDefault) LabelButtonDefault->Node().Parent()->SetActive(bool(SelectedObjectAtStart));
    if (LabelButtonDefault && SelectedObjectAtStart) {
        LabelButtonDefault->SetText(SelectedObjectAtStart->Name());
        // Each opening thus goes back to the default object, whatever was inspected before.
        InspectDefaultSceneObject();
    }
    ToggleShowPrivate->SetCheckedSilently(Preferences::Integer(PREFERENCE_SHOW_PRIVATE) != 0);
    ToggleShowProperties->SetCheckedSilently(Preferences::Integer(PREFERENCE_SHOW_PROPERTIES) != 0);
    RefreshViewFormat();
}

void HierarchyNavigatorController::OnFrame() {
    // While hidden, the tree is not searched at all; Init catches up at the next opening.
    if (!_isVisible) return;
    std::erase(_lstObjectHierarchyItems, nullptr);  // rows remove themselves
    FindAndCreateUnexistingHierarchyItems(nullptr);
    RefreshCurrentInspectedItem();
    RefreshViewFormat();
    // Until the window is open, entries stay in the queue, which HandleLog keeps bounded.
    if (IsLogWindowVisible()) RefreshLogMessages();
}

// ---- the tree ----

void HierarchyNavigatorController::FindAndCreateUnexistingHierarchyItems(SceneObject* root) {
    // A null root stands for the whole scene and has no row of its own.
    const ObjectHierarchyItem* parentRow = GetItemAssociatedToSceneObject(root);
    // Children get rows only under an expanded parent, so collapsed branches cost no search.
    if (root && !(parentRow && parentRow->IsExpanded())) return;
    if (!Scenes::Active()) return;

    int created = 0;
    for (SceneObject* object : root ? root->Children() : Scenes::Active()->Roots()) {
        // The inspector leaves itself out; otherwise its own rows would be listed as objects and
        // call for still more rows.
        if (object == &Node() || object->IsDestroyed()) continue;
        if (!GetItemAssociatedToSceneObject(object)) {
            ObjectHierarchyItem* row = CreateObjectItem(*object);
            // New children go right below their parent: with the parent at 5, the first gets 6 and
            // the second 7.
            if (parentRow) row->Node().SetSiblingIndex(parentRow->Node().SiblingIndex() + ++created);
        }
        // Called for known objects too, since one of them may have been expanded or gained
        // children since the last frame.
        FindAndCreateUnexistingHierarchyItems(object);
    }
}

ObjectHierarchyItem* HierarchyNavigatorController::CreateObjectItem(SceneObject& object) {
    ObjectHierarchyItem* row = Clone(TemplateObjectHierarchyItem, HierarchyContentParent);
    row->SetName(object.Name());
    row->SceneObject = &object;
    row->SetIsEnabled(object.IsActiveSelf(), true);
    // Switched on last, when name, object and state are filled in.
    row->Node().SetActive(true);
    _lstObjectHierarchyItems.push_back(row);
    return row;
}

ObjectHierarchyItem* HierarchyNavigatorController::GetItemAssociatedToSceneObject(const SceneObject* object) const {
    // A row whose object is gone holds null as well, so without this line a search for null could
    // find such a row.
    if (!object) return nullptr;
    for (ObjectHierarchyItem* row : _lstObjectHierarchyItems)
        if (row && row->SceneObject.Get() == object) return row;
    return nullptr;
}

// ---- the inspected object ----

void HierarchyNavigatorController::InspectSceneObject(SceneObject* object) {
    // The log would otherwise keep both panels hidden.
    SetLogWindowVisible(false);
    // The old row is found through _currentInspectedItem, so it has to be deselected before that
    // changes.
    if (ObjectHierarchyItem* before = GetItemAssociatedToSceneObject(_currentInspectedItem)) before->SetSelected(false);
    _currentInspectedItem = object;

    ObjectHierarchyItem* row = GetItemAssociatedToSceneObject(object);
    if (row) row->SetSelected(true);
    // Null is allowed and clears the selection. An object without a row also leaves the heading
    // empty.
    LabelInspector->SetText(row ? "Inspector: " + object->Name() : "");
}

bool HierarchyNavigatorController::CurrentInspectedItemIsCheatItem() const {
    return _currentInspectedItem && ComponentHierarchyItem::MentionsCheat(_currentInspectedItem->Name());
}

void HierarchyNavigatorController::RefreshCurrentInspectedItem() {
    // Drops rows whose component is gone or that belong to another object. With nothing inspected,
    // that clears the whole panel.
    for (ComponentHierarchyItem* row : _lstObjectComponentItems)
        if (row && (!row->Component || row->SceneObject != _currentInspectedItem)) Destroy(&row->Node());
    std::erase(_lstObjectComponentItems, nullptr);
    if (!_currentInspectedItem) return;

    ListComponent(*_currentInspectedItem, "Transform");  // the pose belongs to the object itself
    for (Component* component : _currentInspectedItem->Components())
        if (!component->IsDestroyed()) ListComponent(*component, component->Class().Name);
}

void HierarchyNavigatorController::ListComponent(Object& component, std::string_view typeName) {
    // Lets the refresh offer every component each frame without listing one twice.
    if (GetItemAssociatedToComponent(&component)) return;
    // On an object whose name mentions cheats, only components that mention them too are listed.
    if (CurrentInspectedItemIsCheatItem() && !ComponentHierarchyItem::MentionsCheat(typeName)) return;
    ComponentHierarchyItem* row = Clone(TemplateComponentHierarchyItem, InspectorContentParent);
    row->SceneObject = _currentInspectedItem;
    row->Show(component, typeName);
    row->Node().SetActive(true);
    _lstObjectComponentItems.push_back(row);
}

ComponentHierarchyItem* HierarchyNavigatorController::GetItemAssociatedToComponent(const Object* component) const {
    for (ComponentHierarchyItem* row : _lstObjectComponentItems)
        if (row && row->Component.Get() == component) return row;
    return nullptr;
}

// ---- what must stay ----

bool HierarchyNavigatorController::IsShownBy(const Object& target) {
    const Camera* camera = Camera::Main();
    const auto* object = dynamic_cast<const SceneObject*>(&target);
    // An object counts when the main camera hangs below it, a component only when it is that
    // camera itself. Without a main camera, nothing is held back here.
    if (!camera || !(object ? camera->Node().IsBelow(object) : camera == &target)) return false;
    Log::Warning("Without the camera, nothing could be seen of the inspector either.");
    return true;
}

bool HierarchyNavigatorController::MustStay(const SceneObject& object) {
    const Level* level = Level::Instance();
    // Everything below the ball's node is kept, but of the generator only its very own node. Both
    // checks allow for a scene without a level.
    const bool isOfBall = level && level->Vazi && object.IsBelow(&level->Vazi->Node());
    const bool isGenerator = level && level->PatternGenerator && &level->PatternGenerator->Node() == &object;
    // What is not part of the run may still carry the camera, so that question decides the rest.
    if (!isOfBall && !isGenerator) return IsShownBy(object);
    Log::Warning("{} is part of every run: it can be switched off, but not deleted", object.Name());
    return true;
}

// ---- the view ----

void HierarchyNavigatorController::OnSettingShowPrivateChanged() {
    // Stored as 0 or 1, which Init reads back when the inspector opens.
    Preferences::SetInteger(PREFERENCE_SHOW_PRIVATE, ToggleShowPrivate->IsChecked());
}

void HierarchyNavigatorController::OnSettingShowPropertiesChanged() {
    Preferences::SetInteger(PREFERENCE_SHOW_PROPERTIES, ToggleShowProperties->IsChecked());
}

bool HierarchyNavigatorController::IsPropertyAlwaysShown(std::string_view name) {
    // Exact names, letter case included; together they make up an object's pose.
    return name == "localPosition" || name == "localScale" || name == "localEulerAngles";
}

// A wide screen has room for both panels, a tall one shows one at a time.
void HierarchyNavigatorController::RefreshViewFormat() {
    // A square screen counts as tall.
    bool isWide = Input::ScreenSize().x > Input::ScreenSize().y;
    CopyRectValues(*RectHierarchy, isWide ? *RectHierarchySplitView : *RectFullView);
    CopyRectValues(*RectInspector, isWide ? *RectInspectorSplitView : *RectFullView);

    bool showsComponents = !IsLogWindowVisible() && _currentInspectedItem;
    // At 1920 by 1080 the tree stays beside the components. At 1080 by 1920 it gives way as soon
    // as something is inspected, and the button leads back. An open log hides both.
    RectHierarchy->Node().SetActive(!IsLogWindowVisible() && (isWide || !_currentInspectedItem));
    RectInspector->Node().SetActive(showsComponents);
    ButtonBackToHierarchy->SetActive(showsComponents && !isWide);
}

// ---- the log ----

std::string HierarchyNavigatorController::LogItem::GetFormatedDateTime() const {
    auto parts = DateTime.Split();
    // Minutes and seconds are padded, the hour is not: 9:05:07.
    return fmt::format("{}:{:02}:{:02}", parts.Hour, parts.Minute, parts.Second);
}

void HierarchyNavigatorController::SetTrackLog(bool track) {
    _trackLogs = track;
    // The wish to track is remembered even while the component is off, but listening needs both.
    ListenToLog(track && IsOn());
}

void HierarchyNavigatorController::ListenToLog(bool listen) {
    // The former listener goes first, so that listening twice does not record each message twice.
    // It captures this object and must not outlive it.
    if (_logListener) Log::StopListening(*_logListener);
    _logListener.reset();
    if (listen)
        _logListener = Log::Listen([this](const LogEntry& said) { HandleLog(said.Message, said.Trace, said.Type); });
}

void HierarchyNavigatorController::HandleLog(std::string output, std::string stackTrace, LogType type) {
    // More than the list holds could never be seen.
    if (_lstLogItemsToInstantiate.size() == NB_MAX_LOG_ITEMS) _lstLogItemsToInstantiate.pop_front();
    // Stamped on arrival, as the row may be made much later, when the window opens.
    _lstLogItemsToInstantiate.push_back({std::move(output), std::move(stackTrace), type, Clock::Local()});
}

void HierarchyNavigatorController::RefreshLogMessages() {
    for (LogItem& item : _lstLogItemsToInstantiate) {
        LogHierarchyItem* row = TakeLogRow();
        row->Init(*this, std::move(item));
        // A reused row still stands at its old place, so each one is moved to the end to keep the
        // newest last.
        row->Node().MoveToLast();
        row->Node().SetActive(true);
        _lstLogItems.push_back(row);
    }
    _lstLogItemsToInstantiate.clear();
}

// A new one, or the oldest of a full list.
LogHierarchyItem* HierarchyNavigatorController::TakeLogRow() {
    if (_lstLogItems.size() < NB_MAX_LOG_ITEMS)
        return Clone(TemplateLogHierarchyItem, TemplateLogHierarchyItem->Node().Parent());
    // Rows are added at the back, so the front is the oldest. It is taken out here because
    // RefreshLogMessages appends it again with its new entry.
    LogHierarchyItem* oldest = _lstLogItems.front();
    _lstLogItems.pop_front();
    return oldest;
}

void HierarchyNavigatorController::ClearLogMessages() {
    // Destroys the rows themselves before the list forgets them; the next messages then start from
    // fresh clones.
    for (const Ref<LogHierarchyItem>& row : _lstLogItems) Destroy(&row->Node());
    _lstLogItems.clear();
}

void HierarchyNavigatorController::ShowLogDetails(const LogItem& item, Color background) {
    LogDetails->SetActive(true);
    // The caller hands over the colour, so the details can match the row they belong to.
    LogDetailsBackground->SetColor(background);
    LabelLogOutput->SetText(item.Output);
    LabelLogStackTrace->SetText(item.StackTrace);
    LabelLogTime->SetText(item.GetFormatedDateTime());
}
