/*
 * Shows a component, or a scene object, as one row and builds further rows for those of its
 * members that have a template. OnStart needs the name and target that Show sets, since the name
 * decides whether this is a cheat page and whether it starts expanded. From then on OnFrame reads
 * values and visibility anew, so existing rows follow the game without being rebuilt. Collapsing
 * destroys the member rows and expanding makes new ones.
 */
#include "devtools/inspector/rows/ComponentHierarchyItem.h"

#include "devtools/inspector/HierarchyNavigatorController.h"
#include "engine/data/Preferences.h"
#include "engine/data/TextFormat.h"

COMPONENT(ComponentHierarchyItem, ObjectHierarchyItem, ObjectIsEnabled, ButtonDelete, TemplateLabelHierarchyItem,
          TemplateIntHierarchyItem, TemplateFloatHierarchyItem, TemplateStringHierarchyItem, TemplateBoolHierarchyItem,
          TemplateVector2HierarchyItem, TemplateVector3HierarchyItem, TemplateBehaviourHierarchyItem,
          TemplateMethodButtonHierarchyItem)

namespace {
// Takes out each occurrence, so "CheatsGame" becomes "Game" and a bare "Cheats" becomes empty.
std::string CheatPageTitle(std::string name) {
    constexpr std::string_view Prefix = "Cheats";
    for (size_t at; (at = name.find(Prefix)) != name.npos;) name.erase(at, Prefix.size());
    return name;
}

// A property counts as public when it has a public setter, so a read-only one needs both settings
// on, unless its name is among those always shown. Fields ignore the properties setting.
bool IsMemberShown(const InspectedMember& member, bool showPrivate, bool showProperties) {
    if (!member.IsProperty()) return showPrivate || member.IsPublic();
    if (HierarchyNavigatorController::IsPropertyAlwaysShown(member.FieldName())) return true;
    return showProperties && (showPrivate || member.IsPublic());
}
}  // namespace

// Ignores case by lowering the letters of the name only, so the text sought must itself be lower
// case. The unsigned char parameter keeps letters above 127 from reaching tolower as negative
// numbers.
bool ComponentHierarchyItem::MentionsCheat(std::string_view name) {
    auto lower = [](unsigned char letter) { return char(std::tolower(letter)); };
    return !std::ranges::search(name, std::string_view("cheat"), {}, lower).empty();
}

void ComponentHierarchyItem::Show(Object& component, std::string_view typeName) {
    Component = &component;
    SetName(typeName);
    // Changes the caption alone: the node keeps the full type name, which IsCheatComponentScript
    // and the preference key read.
    if (IsCheatComponentScript()) LabelText->SetText(CheatPageTitle(Name()));
    SetIsEnabled(!RealComponent() || RealComponent()->IsEnabled(), true);
}

void ComponentHierarchyItem::OnStart() {
    bool isCheat = IsCheatComponentScript();
    // Cheat pages start collapsed unless the preference under their name says otherwise; other
    // rows start expanded. OnIsExpandedChanged stores "True", hence the lowering before the
    // comparison.
    _isExpanded = !isCheat || LowerCase(Preferences::Text(Name(), "false")) == "true";
    _currentExpandArrowAngle = WantedArrowAngle();
    TurnArrow();
    ButtonDelete->SetActive(RealComponent() && !isCheat);
    ObjectIsEnabled->SetActive(!isCheat);
    if (_isExpanded) CreateFieldAndMethodButtonItems();
}

void ComponentHierarchyItem::OnFrame() {
    TurnArrow();
    UpdateValues();
    if (const auto* component = RealComponent()) SetIsEnabled(component->IsEnabled(), false);
}

void ComponentHierarchyItem::OnIsExpandedChanged() {
    if (_isExpanded)
        CreateFieldAndMethodButtonItems();
    else
        DestroyItems();
    if (IsCheatComponentScript()) Preferences::SetText(Name(), _isExpanded ? "True" : "False");
}

void ComponentHierarchyItem::ToggleIsEnabled() {
    auto* component = RealComponent();
    if (!component) return;
    const bool isOn = component->IsEnabled();
    // Only switching off is refused; a component that is off can still be switched on.
    if (isOn && HierarchyNavigatorController::IsShownBy(*component)) return;
    component->SetEnabled(!isOn);
}

void ComponentHierarchyItem::Delete() {
    auto* component = RealComponent();
    if (!component) return;
    if (dynamic_cast<AnySingleton*>(component))
        return Log::Warning("{} is a manager: it can be switched off, but not deleted", Name());
    // Judges the object that holds the component, not the component alone.
    if (HierarchyNavigatorController::MustStay(component->Node())) return;
    Destroy(component);
}

// ---- the rows of its members ----

template <class Row>
Row& ComponentHierarchyItem::AddRow(const Row& model) {
    // The copy becomes a sibling of this row, not a child, so it does not go away with this row by
    // itself.
    Row& row = *Clone(&model, Node().Parent());
    row.SceneObject = SceneObject;
    row.Node().SetActive(true);
    LstHierarchyItems.push_back(&row);
    return row;
}

// Adds to the list without emptying it, so it must run only while there are no member rows. The
// final update sets values and visibility at once instead of a frame later.
void ComponentHierarchyItem::CreateFieldAndMethodButtonItems() {
    CreateFields(InspectedValue(Component), 1);
    if (IsCheatComponentScript()) CreateMethodButtons();
    PlaceItemsInOrder();
    UpdateValues();
}

// A field marked as nested gets a caption at this indent and its members one level deeper, so
// those of a record in the component stand at 2. When the record is missing, the caption stands
// alone.
void ComponentHierarchyItem::CreateFields(const InspectedValue& instance, int indent) {
    InspectedValue::Place place = instance.Find();
    if (!place) return;
    place.Type->ForEachField(place.Address, [&](const Field& field, void*) {
        InspectedMember member{.ValueInstance = instance, .FieldInfo = &field};
        if (!field.Marks.ShowNested) return CreateField(member, indent);
        InitializeFieldItem(*TemplateLabelHierarchyItem, member, indent);
        CreateFields(instance.Inside(field), indent + 1);
    });
    place.Type->ForEachProperty(place.Address, [&](const Property& property, void*) {
        CreateField({.ValueInstance = instance, .PropertyInfo = &property}, indent);
    });
}

void ComponentHierarchyItem::CreateField(InspectedMember member, int indent) {
    const FieldHierarchyItem* model = TemplateFor(member);
    if (!model) return;
    FieldHierarchyItem& row = InitializeFieldItem(*model, member, indent);
    row.SetIsEditable(member.IsPublic() && member.Marks().CanEdit);
    // None for a scene object, whose edits then send no notice and no OnLoaded.
    row.CallbackTarget = RealComponent();
}

FieldHierarchyItem* ComponentHierarchyItem::TemplateFor(InspectedMember& member) const {
    const ValueType& type = member.Type();
    switch (type.Kind) {
        case ValueKind::Int32: return type.IsUnsigned ? nullptr : TemplateIntHierarchyItem.Get();
        case ValueKind::Float: return TemplateFloatHierarchyItem;
        case ValueKind::Text: return TemplateStringHierarchyItem;
        case ValueKind::Bool: return TemplateBoolHierarchyItem;
        case ValueKind::Vector2: return TemplateVector2HierarchyItem;
        case ValueKind::Vector3: return TemplateVector3HierarchyItem;
        // Chosen by the value of the moment: a reference that is null now gets no row, even if it
        // is set later, until the rows are built again.
        case ValueKind::Reference: {
            const void* reference = member.Read();
            bool namesComponent = reference && dynamic_cast<engine::Component*>(type.GetObject(reference));
            return namesComponent ? TemplateBehaviourHierarchyItem.Get() : nullptr;
        }
        default: return nullptr;
    }
}

FieldHierarchyItem& ComponentHierarchyItem::InitializeFieldItem(const FieldHierarchyItem& model, InspectedMember member,
                                                                int indent) {
    const FieldMarks& marks = member.Marks();
    FieldHierarchyItem& row = AddRow(model);
    row.SetName(marks.DisplayName.empty() ? member.FieldName() : marks.DisplayName);
    row.DisplayOrder = marks.Order;
    row.Indent = indent;
    // Moved last, because the name above is still read through it.
    row.Member = std::move(member);
    return row;
}

void ComponentHierarchyItem::CreateMethodButtons() {
    InspectedValue::Place place = InspectedValue(Component).Find();
    if (!place) return;
    place.Type->ForEachOperation(place.Address, [&](const Operation& operation, void*) {
        // An operation gets one button for each of its marks, and none without marks.
        for (const FieldMarks::Button& mark : operation.Marks.Buttons)
            AddRow(*TemplateMethodButtonHierarchyItem).Show(operation.Name, HierarchyNavigatorMethodButton(mark));
    });
}

// A row that is out of order goes before its equals.
void ComponentHierarchyItem::PlaceItemsInOrder() {
    // Rows a, b, c with orders 0, 5, 0: b goes to the end, then c, being less than 5, goes before
    // its equal a, which gives c, a, b.
    std::vector<AbstractHierarchyItem*> sorted;
    for (AbstractHierarchyItem* row : LstHierarchyItems) {
        bool isInOrder = sorted.empty() || row->DisplayOrder >= sorted.back()->DisplayOrder;
        auto firstEqual = std::ranges::lower_bound(sorted, row->DisplayOrder, {}, &AbstractHierarchyItem::DisplayOrder);
        sorted.insert(isInOrder ? sorted.end() : firstEqual, row);
    }
    // With this row at sibling 3, the sorted rows take 4, 5 and so on. Going upwards keeps those
    // already placed where they are.
    int below = Node().SiblingIndex() + 1;
    for (AbstractHierarchyItem* row : sorted) row->Node().SetSiblingIndex(below++);
}

// Empties the list before destroying, so it no longer holds rows on their way out, and skips rows
// that are already gone.
void ComponentHierarchyItem::DestroyItems() {
    for (AbstractHierarchyItem* row : std::exchange(LstHierarchyItems, {}))
        if (row) Destroy(&row->Node());
}

// Reads the settings on each call, so a toggle takes effect without a rebuild. Hidden rows are
// read too, which runs the getters of their properties; a value that cannot be read leaves the row
// as it was.
void ComponentHierarchyItem::UpdateValues() {
    bool showPrivate = Preferences::Integer(HierarchyNavigatorController::PREFERENCE_SHOW_PRIVATE) == 1;
    bool showProperties = Preferences::Integer(HierarchyNavigatorController::PREFERENCE_SHOW_PROPERTIES) == 1;
    for (AbstractHierarchyItem* item : LstHierarchyItems) {
        auto* row = dynamic_cast<FieldHierarchyItem*>(item);
        if (!row) continue;
        row->Node().SetActive(IsMemberShown(row->Member, showPrivate, showProperties));
        if (const void* value = row->Member.Read()) row->UpdateValue(value);
    }
}
