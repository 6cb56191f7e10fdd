#pragma once
#include <functional>
#include <memory>

#include "foundation/WPath.h"

// Moves a point along a path with the speeds, waits, accelerations and decelerations of its nodes, or
// with its own, and brakes in time for nodes that want it slower.
class WPathWalker {
public:
    std::function<bool()> CanContinue;   // may be missing; holds the walker while it says no
    std::function<void()> ChangingNode;  // may be missing; at the end of each segment

    // Accelerations and a speed above 0 replace those of the nodes.
    void Init(WPath* path, float acceleration, float deceleration, float overridePathSpeed);
    void Reset();                         // before the first node
    bool Update(float deltaTime);         // false while it is held, and when it has finished
    bool SetPathMovement(int nodeIndex);  // onto the segment that leaves this node; false when there is none
    void SetRatio(float ratio);           // to a share of the whole length

    bool Finished() const { return _finished; }
    Vector2 CurrentPosition() const { return _currentPosition; }  // in the path's space
    Vector2 CurrentPathSpeed() const;                             // from node to node, also on a curve

private:
    bool UpdateSpeed(float deltaTime);
    bool MustBrake() const;
    float WantedSpeedAt(int node, int direction) const;

    Ref<WPath> _path;
    Vector2 _currentPosition{0, 0}, _currentStart{0, 0}, _currentEnd{0, 0};
    float _acceleration = 0, _deceleration = 0;
    float _overrideAcceleration = 0, _overrideDeceleration = 0, _overridePixelSpeed = 0;
    float _pixelSpeed = 0, _wantedPixelSpeed = 0;
    int _currentNode = -1, _nextNode = -1, _direction = 1;
    float _distance = 0, _ratio = 0;  // of the segment: its length, and the share walked
    float _timeBeforeMoving = 0;
    enum class Command { Brake = -1, Keep, Accelerate } _lastCommand = Command::Keep;
    bool _finished = false;
};

// Moves its object as a walker moves along a path. Only the movement is taken over: the object may
// stand anywhere.
class WPathWalkerComponent : public Component {
public:
    Ref<WPath> Path;
    float PathOverrideSpeed = 0, PathAcceleration = 0, PathDecceleration = 0;  // above 0: instead of the nodes'
    Ref<SceneObject> Visual;                                                   // a child that looks where it goes
    bool FollowPathAngle = false;                                              // by turning
    bool SwapHorizontally = false;                                             // by mirroring
    bool SwapVertically = false;
    float RightScale = 1, UpScale = -1;
    std::function<bool()> CanContinue;
    std::function<void()> ChangingNode;

    virtual void SetPath(WPath* path, bool moveToOrigin);
    virtual void SetRatio(float ratio);  // the object stays where it is
    Vector2 CurrentPosition() const { return _pathWalker ? _pathWalker->CurrentPosition() : Vector2(0, 0); }
    bool CanPathContinue() const { return !CanContinue || CanContinue(); }
    void ChangePathNode() {
        if (ChangingNode) ChangingNode();
    }

    void OnWake() override;
    void OnFrame() override;

private:
    void TurnVisual(Vector2 movement);

    std::shared_ptr<WPathWalker> _pathWalker;
    Vector2 _lastPathPos{0, 0};
};
