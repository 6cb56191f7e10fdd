#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

struct ButtonVisual {
    std::shared_ptr<Sprite> SpritePanel, SpriteIcon;
    Vector2 PositionOffset{0, 0};
    float TextAlpha = 1;
    std::optional<Color> TextColor;  // for looks whose grounds need different inks; its alpha does not count
};

// A button that opens something, with one look while that is closed and one while it is open.
class ActionButtonVisual : public Component {
public:
    Ref<Image> ImagePanel;
    Ref<Image> ImageIcon;
    Ref<RichTextLabel> LabelText;
    Ref<SceneObject> PositionOffsetTarget;
    ButtonVisual MenuClosedVisual;
    ButtonVisual MenuOpenedVisual;
    float MoveSpeed = 1, TextFadeSpeed = 1;  // share of the way left, per second

    bool OverrideIsPressedDown = false;  // shows the opened look, pressed or not

    void OnFrame() override;

private:
    Ref<Button> _button;
    std::optional<Vector2> _home;  // of the part that is offset
};
