#pragma once
#include "level/objects/LevelObject.h"
#include "level/objects/RotationScript.h"

// How an object turns, as its pattern's file has it.
struct ObjectRotatorData {
    float Speed = 0, RotateDegree = 0, WaitTime = 0;
    bool PingPong = false, ForceUseTime = false;
    float AnchorPosX = 0, AnchorPosY = 0;  // from the rotator
};

// Turns a placed object once it is activated. One that walks along a track turns at each node, and
// walks on afterwards.
class ObjectRotator : public RotationScript {
public:
    Ref<LevelObject> Object;

    static ObjectRotator* Create(LevelObject& object);
    void Init(const ObjectRotatorData& data);
    ObjectRotatorData Save() const;

    // For the walker.
    bool CanContinue() const { return _useTime || !IsTurning() || !CanRotate; }
    void ChangingNode();

    void OnFrame() override;

private:
    void FollowWalker();
};
