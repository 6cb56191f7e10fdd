#pragma once
#include "presentation/animation/AnimationInOut.h"

enum class PositionType { Transform, CustomPosition, DefaultPosition };

// One end of a way: where another object is, a fixed place, or where the target rests.
struct PositionInfo {
    PositionType Position = PositionType::DefaultPosition;
    Ref<SceneObject> TransformPosition;
    Vector2 CustomPosition{0, 0};
};

struct MoveInfo {
    PositionInfo StartPosition, EndPosition;
    float LobeHeight = 0;  // of an arc over the straight way
};

// Moves its target along a way; out it goes backwards, from the end to the start.
class AnimationMove : public AnimationInOut {
public:
    bool MoveByWorldPosition = false;
    MoveInfo MoveInInfo;
    bool UseDifferentMoveOutPosition = false;
    MoveInfo MoveOutInfo;

    bool IsAtDefaultPosition() const;
    void ResetToDefaultState() override;

protected:
    void Init() override;
    void OnBegin() override;
    void UpdateAnimation() override;

private:
    Vector2 PlaceOf(const PositionInfo& info) const;

    Vector2 _defaultLocalPosition{0, 0}, _defaultPosition{0, 0};
    Vector2 _currentStartPosition{0, 0}, _currentEndPosition{0, 0};
    float _currentLobeHeight = 0;
};
