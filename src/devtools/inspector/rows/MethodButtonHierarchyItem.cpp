/*
 * Derives a button's look from its mark and calls the named method on the row's object when
 * pressed.
 */
#include "devtools/inspector/rows/MethodButtonHierarchyItem.h"

COMPONENT(MethodButtonHierarchyItem, AbstractHierarchyItem, Button, OnButtonPressed)

HierarchyNavigatorMethodButton::HierarchyNavigatorMethodButton(const FieldMarks::Button& mark)
    : DisplayName(mark.DisplayName), Order(mark.Order) {
    constexpr Color DarkGrey = Color::FromHex(0x323232FF);
    auto r = float(mark.R), g = float(mark.G), b = float(mark.B);
    // Weighs the channels by how bright they look: pure red gives about 76 and gets white text,
    // pure white gives 255 and gets dark grey.
    float brightness = 0.299f * r + 0.587f * g + 0.114f * b;
    BackgroundColor = {r / 255, g / 255, b / 255, 1};
    TextColor = brightness > 186 ? DarkGrey : White;
}

void MethodButtonHierarchyItem::Show(std::string_view methodName, const HierarchyNavigatorMethodButton& look) {
    // The call needs the real name, even where the caption shows DisplayName.
    MethodName = methodName;
    DisplayOrder = look.Order;
    SetName(look.DisplayName.empty() ? methodName : look.DisplayName);
    Button->TargetGraphic->SetColor(look.BackgroundColor);
    LabelText->SetColor(look.TextColor);
}

void MethodButtonHierarchyItem::OnButtonPressed() {
    if (SceneObject) CallByName(*SceneObject, MethodName);
}
