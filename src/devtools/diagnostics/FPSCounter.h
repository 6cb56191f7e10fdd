#pragma once
#include "engine/ui/RichTextLabel.h"
#include "foundation/Engine.h"

// Shows the frames per second, up to 60. It keeps its last value while the game stands still.
class FPSCounter : public Component {
public:
    Ref<RichTextLabel> Display;
    float UpdateRate = 6;  // per second

    const std::string& Value() const;

    void OnStart() override;
    void OnFrame() override;

private:
    int _frameCount = 0;
    float _accumulatedDeltaTime = 0, _fps = 0, _updateDelta = 0;
};
