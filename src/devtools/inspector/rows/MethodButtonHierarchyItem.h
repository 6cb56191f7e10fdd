#pragma once
#include "devtools/inspector/rows/AbstractHierarchyItem.h"

// How a marked operation of a cheat page looks.
struct HierarchyNavigatorMethodButton {
    explicit HierarchyNavigatorMethodButton(const FieldMarks::Button& mark);

    std::string_view DisplayName;
    int Order;
    Color BackgroundColor, TextColor;
};

// The row with a button that calls an operation.
class MethodButtonHierarchyItem : public AbstractHierarchyItem {
public:
    Ref<engine::Button> Button;
    std::string MethodName;

    void Show(std::string_view methodName, const HierarchyNavigatorMethodButton& look);
    void OnButtonPressed();

    void OnStart() override { SetItemOffset(1); }
};
