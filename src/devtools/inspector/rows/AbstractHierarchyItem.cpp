/*
 * Gives a row its name, on both node and caption, and its indent: level 2 starts the panel at 92.
 */
#include "devtools/inspector/rows/AbstractHierarchyItem.h"

COMPONENT(AbstractHierarchyItem, Component, LabelText, PanelOffset)

void AbstractHierarchyItem::SetName(std::string_view name) {
    Node().SetName(std::string(name));
    LabelText->SetText(name);
}

void AbstractHierarchyItem::SetItemOffset(int level) {
    constexpr float IndentPerLevel = 46;
    PanelOffset->SetOffsetMin({IndentPerLevel * float(level), 0});
}
