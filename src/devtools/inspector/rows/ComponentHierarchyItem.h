/*
 * Ties one inspected target to the rows of its members, which lie beside this row in the scene and
 * are reached through a list kept here. Show must come before OnStart, which builds from the
 * target and its name.
 */
#pragma once
#include "devtools/inspector/rows/MethodButtonHierarchyItem.h"
#include "devtools/inspector/rows/ObjectHierarchyItem.h"
#include "devtools/inspector/rows/ValueHierarchyItems.h"

// The row of a component, which keeps rows for its registered members below itself.
class ComponentHierarchyItem : public ObjectHierarchyItem {
public:
    Ref<engine::SceneObject> ObjectIsEnabled, ButtonDelete;
    // TemplateFor picks among these by the kind of the value; the label one serves as caption over
    // nested members.
    Ref<FieldHierarchyItem> TemplateLabelHierarchyItem, TemplateIntHierarchyItem, TemplateFloatHierarchyItem,
        TemplateStringHierarchyItem, TemplateBoolHierarchyItem, TemplateVector2HierarchyItem,
        TemplateVector3HierarchyItem, TemplateBehaviourHierarchyItem;
    Ref<MethodButtonHierarchyItem> TemplateMethodButtonHierarchyItem;

    Ref<Object> Component;                                      // or the scene object itself, for its pose
    std::vector<Ref<AbstractHierarchyItem>> LstHierarchyItems;  // as created, not as shown

    void Show(Object& component, std::string_view typeName);
    // Goes by the node's name, so the answer holds only once Show has set it.
    bool IsCheatComponentScript() const { return MentionsCheat(Name()); }
    static bool MentionsCheat(std::string_view name);

    void ToggleIsEnabled() override;
    void Delete() override;

    void OnStart() override;
    void OnFrame() override;
    // The member rows are siblings and would otherwise outlive this one.
    void OnDestroyed() override { DestroyItems(); }

private:
    // Null for a scene object and when there is no target, so callers check it first.
    engine::Component* RealComponent() const { return dynamic_cast<engine::Component*>(Component.Get()); }
    void OnIsExpandedChanged() override;
    void CreateFieldAndMethodButtonItems();
    void CreateFields(const InspectedValue& instance, int indent);
    void CreateField(InspectedMember member, int indent);
    // Takes the member as non-const because reading a property fills its buffer.
    FieldHierarchyItem* TemplateFor(InspectedMember& member) const;  // none: it cannot be shown
    FieldHierarchyItem& InitializeFieldItem(const FieldHierarchyItem& model, InspectedMember member, int indent);
    void CreateMethodButtons();
    template <class Row>
    Row& AddRow(const Row& model);
    void PlaceItemsInOrder();
    void DestroyItems();
    void UpdateValues();
};
