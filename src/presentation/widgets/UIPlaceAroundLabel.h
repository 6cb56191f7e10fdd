#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

// Keeps an element, such as an icon, beside the first character of a label.
class UIPlaceAroundLabel : public Component {
public:
    Ref<Rectangle> UIToPlace;
    Ref<RichTextLabel> Label;
    TextAlignment Alignment = TextAlignment::Right;  // the element's side that touches the text; top is above it
    Vector2 Offset{0, 0};
    bool RealignOnTextChange = false;
    bool AlwaysAlign = false;

    void OnEnabled() override { _oldText.clear(); }
    void OnStart() override { Place(); }
    void OnLateFrame() override;

private:
    void Place();

    std::string _oldText;
};
