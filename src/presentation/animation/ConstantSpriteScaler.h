#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

// Keeps an object's size on the screen while the camera zooms.
class ConstantSpriteScaler : public Component {
public:
    float OriginalOrthographicSize = 225;  // of the camera, at which the object has this scale
    Vector3 OriginalScale{1, 1, 1};

    void OnStart() override;
    void OnLateFrame() override;

private:
    float _orthoCurr = 0;
};
