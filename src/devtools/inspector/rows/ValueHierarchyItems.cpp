/*
 * Moves values between a member and the controls of its row. UpdateValue turns the value into text
 * or a mark, and the text and vector rows remember what they showed. OnValidate reads the control,
 * drops input that is unchanged or no number, and passes the rest to WriteBack. The pointer given
 * to UpdateValue has no type, so it must lead to exactly the type that the row casts it to. A
 * field that has the focus is not overwritten.
 */
#include "devtools/inspector/rows/ValueHierarchyItems.h"

#include <charconv>

#include "devtools/inspector/HierarchyNavigatorController.h"

COMPONENT(TextHierarchyItem, FieldHierarchyItem, InputFieldValue)
COMPONENT(IntHierarchyItem, TextHierarchyItem, OnValidate)
COMPONENT(FloatHierarchyItem, TextHierarchyItem, OnValidate)
COMPONENT(StringHierarchyItem, TextHierarchyItem, OnValidate)
COMPONENT(BehaviourHierarchyItem, TextHierarchyItem)
COMPONENT(BoolHierarchyItem, FieldHierarchyItem, ToggleButton, ImageChecked, OnValidate)
COMPONENT(Vector2HierarchyItem, FieldHierarchyItem, InputFieldValueX, InputFieldValueY, OnValidate)
COMPONENT(Vector3HierarchyItem, FieldHierarchyItem, InputFieldValueX, InputFieldValueY, InputFieldValueZ, OnValidate)

namespace {
// An empty field is 0.
template <class Number>
std::optional<Number> TypedNumber(const InputField& field) {
    // std::from_chars accepts neither leading spaces nor a plus sign, so " +5 " is cut down to
    // "5".
    std::string_view text = field.Text();
    while (text.starts_with(' ') || text.starts_with('+')) text.remove_prefix(1);
    while (text.ends_with(' ')) text.remove_suffix(1);
    if (field.Text().empty()) return Number(0);

    Number number{};
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // The whole text has to be a number: "12a" stops before the letter and is refused, as is "1.5"
    // for an int or a value out of range. For floats "inf" and "nan" do parse, and the last test
    // refuses them.
    if (error != std::errc() || end != text.data() + text.size() || !std::isfinite(number)) return std::nullopt;
    return number;
}

template <class Vector>
std::optional<Vector> TypedVector(std::span<InputField* const> fields) {
    Vector vector{};
    for (int axis = 0; axis < Vector::length(); ++axis) {
        std::optional<float> part = TypedNumber<float>(*fields[size_t(axis)]);
        // One bad part refuses the whole vector, so no half-read value is written.
        if (!part) return std::nullopt;
        vector[axis] = *part;
    }
    return vector;
}

// False while somebody is typing.
template <class Vector>
bool ShowVector(std::span<InputField* const> fields, Vector vector, Vector& shown) {
    // One focused field holds back all of them, because an edit is read from all fields together.
    if (std::ranges::any_of(fields, &InputField::IsFocused)) return false;
    for (int axis = 0; axis < Vector::length(); ++axis) {
        // 1.26 becomes 13 tenths and is shown as 1.3; -0.04 rounds to minus zero, which would
        // otherwise appear as "-0".
        float tenths = std::round(vector[axis] * 10) + 0.f;  // the sum is never minus zero
        shown[axis] = tenths / 10;
        // This format prints the shortest text that reads back as the same float, so an untouched
        // field parses to exactly the value in shown.
        fields[size_t(axis)]->SetText(fmt::format("{}", shown[axis]));
    }
    return true;
}
}  // namespace

void TextHierarchyItem::ShowText(std::string_view text) {
    if (InputFieldValue->IsFocused()) return;
    // Changes together with the field, so IsEdited compares with the text last put there.
    _shown = text;
    InputFieldValue->SetText(_shown);
}

void IntHierarchyItem::UpdateValue(const void* value) { ShowText(fmt::to_string(*static_cast<const int*>(value))); }

void IntHierarchyItem::OnValidate() {
    if (!IsEdited()) return;
    if (std::optional<int> number = TypedNumber<int>(*InputFieldValue)) WriteBack(*number);
}

void FloatHierarchyItem::UpdateValue(const void* value) {
    ShowText(fmt::format("{:.2f}", *static_cast<const float*>(value)));
}

void FloatHierarchyItem::OnValidate() {
    // Without this test a stored 1.234, shown as "1.23", would lose its last digit when the field
    // is merely left.
    if (!IsEdited()) return;
    if (std::optional<float> number = TypedNumber<float>(*InputFieldValue)) WriteBack(*number);
}

void StringHierarchyItem::UpdateValue(const void* value) { ShowText(*static_cast<const std::string*>(value)); }

void StringHierarchyItem::OnValidate() {
    // Any text is a valid string, so an emptied field writes an empty one.
    if (IsEdited()) WriteBack(InputFieldValue->Text());
}

void BehaviourHierarchyItem::UpdateValue(const void* value) {
    fmt::memory_buffer text;
    // The cast gives null for a missing target and for an object that is no Component; the field
    // is then empty.
    if (const auto* target = dynamic_cast<const Component*>(Member.Type().GetObject(value)))
        fmt::format_to(std::back_inserter(text), "{} ({})", target->Node().Name(), target->Class().Name);
    ShowText({text.data(), text.size()});
}

void BoolHierarchyItem::UpdateValue(const void* value) { ImageChecked->SetActive(*static_cast<const bool*>(value)); }

void BoolHierarchyItem::OnValidate() {
    // The mark stands for the current value, and a press writes its opposite.
    const bool isOn = ImageChecked->IsActive();
    const bool isSwitch = Member.FieldName() == "active" || Member.FieldName() == "IsEnabled";
    const Object* target = CallbackTarget ? static_cast<Object*>(CallbackTarget) : SceneObject;
    // Keeps a switch from turning off something the inspector is shown by; turning on passes.
    if (isOn && isSwitch && target && HierarchyNavigatorController::IsShownBy(*target)) return;
    WriteBack(!isOn);
}

void Vector2HierarchyItem::SetIsEditable(bool editable) {
    for (InputField* field : Fields()) field->Interactable = editable;
}

void Vector2HierarchyItem::UpdateValue(const void* value) {
    // Stays true after the first fill, even when a later update is held back by typing.
    _filled |= ShowVector(Fields(), *static_cast<const Vector2*>(value), _shown);
}

void Vector2HierarchyItem::OnValidate() {
    // Before the first fill the fields hold nothing taken from the value, so they must not be
    // written.
    if (!_filled || std::ranges::count(Fields(), nullptr)) return;  // an edit also ends when its row is destroyed
    // With (1.26, 2) shown as 1.3 and 2, typing 5 for y writes (1.3, 5).
    if (auto vector = TypedVector<Vector2>(Fields()); vector && *vector != _shown) WriteBack(*vector);
}

void Vector3HierarchyItem::SetIsEditable(bool editable) {
    for (InputField* field : Fields()) field->Interactable = editable;
}

void Vector3HierarchyItem::UpdateValue(const void* value) {
    _filled |= ShowVector(Fields(), *static_cast<const Vector3*>(value), _shown);
}

void Vector3HierarchyItem::OnValidate() {
    if (!_filled || std::ranges::count(Fields(), nullptr)) return;  // an edit also ends when its row is destroyed
    // The comparison is exact, which works because _shown holds the rounded parts and not the
    // original ones.
    if (auto vector = TypedVector<Vector3>(Fields()); vector && *vector != _shown) WriteBack(*vector);
}
