#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

// Makes a panel as high as the text on it needs, within limits. The label must stretch with the panel.
class HeightFitter : public Component {
public:
    Ref<RichTextLabel> Label;
    float MinHeight = 0, MaxHeight = 400;

    void OnLateFrame() override;

private:
    std::string _fittedText;
};
