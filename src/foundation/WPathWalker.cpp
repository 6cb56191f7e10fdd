/*
 * Moves a point along a WPath at the speeds, waits and accelerations its nodes ask for, and lets a
 * component carry its object along. Init comes first; then each Update counts down the wait,
 * adjusts the speed, advances the ratio on the current segment and, at its end, calls
 * SetPathMovement for the next one. The component applies the change of position since the last
 * frame rather than the position itself, so its object keeps its own offset from the path.
 */
#include "foundation/WPathWalker.h"

#include <algorithm>

#include "engine/core/Time.h"

COMPONENT(WPathWalkerComponent, Component, Path, PathOverrideSpeed, PathAcceleration, PathDecceleration,
          (Visual, OptionalReference), FollowPathAngle, SwapHorizontally, SwapVertically, RightScale, UpScale)

namespace {
// Bounds the search in MustBrake, which could otherwise circle a looping path of segments without
// length forever.
constexpr int LookAhead = 30;  // nodes

// Zero or less means no override.
float Or(float override, float otherwise) { return override > 0 ? override : otherwise; }
}  // namespace

void WPathWalker::Init(WPath* path, float acceleration, float deceleration, float overridePathSpeed) {
    if (path) path->Initialize();
    _path = path;
    _overrideAcceleration = acceleration, _overrideDeceleration = deceleration, _overridePixelSpeed = overridePathSpeed;
    _currentPosition = {0, 0};
    Reset();
}

void WPathWalker::Reset() {
    // Node -1 makes the next Update start at node 0.
    _currentNode = _nextNode = -1;
    _direction = 1;
    _finished = false;
    _currentStart = _currentEnd = {0, 0};
    _pixelSpeed = _wantedPixelSpeed = _distance = _ratio = _timeBeforeMoving = 0;
    _lastCommand = Command::Keep;
}

bool WPathWalker::SetPathMovement(int nodeIndex) {
    int oldDirection = _direction, next = nodeIndex;
    // On failure the old segment stays in place, so a finished walker keeps standing at its end.
    if (nodeIndex < 0 || !_path->GetNextNode(next, _direction)) return false;
    const WPath::PathNode &from = *_path->Nodes()[size_t(nodeIndex)], &to = *_path->Nodes()[size_t(next)];
    bool isForward = _direction > 0, hasTurned = _direction != oldDirection;
    _currentNode = nodeIndex, _nextNode = next;
    _currentStart = from.LocalPosition, _currentEnd = to.LocalPosition;
    // Lengths are stored with the node that starts a segment going forward, which on the way back
    // is the one being walked to. Acceleration and braking trade places for the same reason.
    _distance = isForward ? from.PixelDistance : to.PixelDistance;
    _acceleration = Or(_overrideAcceleration, isForward ? from.AccelerationToNext : from.DecelerationFromPrevious);
    _deceleration = Or(_overrideDeceleration, isForward ? to.DecelerationFromPrevious : to.AccelerationToNext);

    float speed = Or(_overridePixelSpeed, from.SpeedToNext);
    // With an acceleration the walker works up to the wanted speed, from zero after a turn;
    // without one it takes the speed at once, unless it is still braking through this node.
    if (_acceleration > 0) {
        _wantedPixelSpeed = speed;
        if (hasTurned) _pixelSpeed = 0;
    } else {
        _wantedPixelSpeed = 0;
        // Whoever slowed down for this node goes on like that; but after a stop it starts anew.
        bool keepsSpeed = _lastCommand == Command::Brake && _pixelSpeed > 0 &&
                          WantedSpeedAt(nodeIndex, oldDirection) > 0 && from.SpeedToNext >= _pixelSpeed &&
                          _overridePixelSpeed <= 0 && !hasTurned;
        if (!keepsSpeed) _pixelSpeed = speed;
    }
    _ratio = 0;
    _timeBeforeMoving = from.WaitBeforeNext;
    return true;
}

bool WPathWalker::Update(float deltaTime) {
    if (!_path || _path->Nodes().size() < 2) return false;
    // Must come before any use of the stored indices, which would otherwise reach past the list.
    if (std::max(_currentNode, _nextNode) >= int(_path->Nodes().size())) Reset();  // nodes were taken away
    if (_currentNode == -1) SetPathMovement(0);
    if (CanContinue && !CanContinue()) return false;

    if (_timeBeforeMoving > 0) _timeBeforeMoving -= deltaTime;
    // Checked again rather than in an else, so movement starts in the same frame the wait runs
    // out.
    if (_timeBeforeMoving <= 0) {
        bool hasStopped = (_acceleration > 0 || _deceleration > 0) && UpdateSpeed(deltaTime);
        // A segment without length is over at once.
        if (hasStopped || _distance <= 0)
            _ratio = 1;
        else
            _ratio = std::clamp(_ratio + _pixelSpeed / _distance * deltaTime, 0.f, 1.f);
        if (!_finished && _ratio >= 1) {
            // Called before the switch, so the callback still finds the walker on the segment it
            // is leaving.
            if (ChangingNode) ChangingNode();
            _finished = !SetPathMovement(_nextNode);
        }
    }
    _currentPosition = _path->GetPoint(_currentNode, _direction, _ratio);
    return !_finished;
}

// True when it has braked to a standstill, which it does at a node.
bool WPathWalker::UpdateSpeed(float deltaTime) {
    _lastCommand = _acceleration > 0 && _pixelSpeed < _wantedPixelSpeed ? Command::Accelerate : Command::Keep;
    // Braking overrides accelerating. The command then doubles as the factor for the rate.
    if (_deceleration > 0 && MustBrake()) _lastCommand = Command::Brake;
    float rate = _lastCommand == Command::Accelerate ? _acceleration : _deceleration;
    _pixelSpeed += rate * deltaTime * float(_lastCommand);
    // One more step would end it a hair's breadth before the node, or leave it creeping there for minutes.
    if (_lastCommand != Command::Brake || _pixelSpeed > rate * deltaTime) return false;
    _pixelSpeed = 0;
    return true;
}

// Whether some node ahead wants a speed that can only be reached by braking from now on.
bool WPathWalker::MustBrake() const {
    // Needs a deceleration above zero, which UpdateSpeed checks first. Stopping from 100 at a
    // deceleration of 50 takes 100 * 2 * 0.5 = 100 units, so a stop 80 units ahead means braking
    // now.
    auto wayToSlowDown = [this](float by) { return _pixelSpeed * (by / _deceleration) * 0.5f; };
    float ahead = (1 - _ratio) * _distance;
    int node = _nextNode, direction = _direction;
    for (int i = 0; i < LookAhead; ++i) {
        float wanted = WantedSpeedAt(node, direction);
        if (wanted < _pixelSpeed && wayToSlowDown(_pixelSpeed - wanted) > ahead) return true;
        ahead += _path->Nodes()[size_t(node)]->PixelDistance;
        // If even a full stop fits into the way covered so far, no node further on can demand
        // braking yet.
        if (wayToSlowDown(_pixelSpeed) < ahead || !_path->GetNextNode(node, direction)) return false;
    }
    return false;
}

float WPathWalker::WantedSpeedAt(int node, int direction) const {
    const WPath::PathNode& at = *_path->Nodes()[size_t(node)];
    // A path that goes back and forth has ends even when it loops, and the walker stops at both.
    bool hasEnds = !_path->Loop() || _path->PingPong();
    bool isEnd = node == int(_path->Nodes().size()) - 1 || (node == 0 && direction < 0);
    // A wait or a deceleration set on the node also means arriving at a standstill.
    if ((hasEnds && isEnd) || at.WaitBeforeNext > 0 || at.DecelerationFromPrevious > 0) return 0;
    return Or(_overridePixelSpeed, at.SpeedToNext);
}

void WPathWalker::SetRatio(float ratio) {
    if (!_path) return;
    float nodeRatio;
    _currentPosition = _path->GetPoint(ratio, false, _currentNode, _direction, nodeRatio);
    _finished = !SetPathMovement(_currentNode);  // at the very end of an open path
    // Stored last, because SetPathMovement sets the ratio back to 0. It also starts the node's
    // wait anew.
    _ratio = nodeRatio;
}

Vector2 WPathWalker::CurrentPathSpeed() const {
    if (_timeBeforeMoving > 0 || _finished || _distance == 0) return {0, 0};
    // Points along the straight line between the nodes. On a curve of length 100 whose ends lie 60
    // apart, a speed of 50 gives 30.
    return (_currentEnd - _currentStart) * (_pixelSpeed / _distance);
}

// ---- the component ----

void WPathWalkerComponent::OnWake() {
    if (Path) SetPath(Path, false);
}

void WPathWalkerComponent::SetPath(WPath* path, bool moveToOrigin) {
    Path = path;
    // A new walker instead of a reset one: OnFrame compares the pointers to notice that the path
    // was replaced during an update.
    _pathWalker = std::make_shared<WPathWalker>();
    _pathWalker->Init(path, PathAcceleration, PathDecceleration, PathOverrideSpeed);
    _pathWalker->CanContinue = [this] { return CanPathContinue(); };
    _pathWalker->ChangingNode = [this] { ChangePathNode(); };
    if (moveToOrigin && path) Node().SetPosition(path->Node().Position());
    _lastPathPos = _pathWalker->CurrentPosition();
}

void WPathWalkerComponent::SetRatio(float ratio) {
    if (!_pathWalker) return;
    _pathWalker->SetRatio(ratio);
    // Taken over at once, so the jump along the path is not applied to the object as movement in
    // the next frame.
    _lastPathPos = _pathWalker->CurrentPosition();
}

void WPathWalkerComponent::OnFrame() {
    std::shared_ptr<WPathWalker> walker = _pathWalker;  // its callbacks may set another path
    // The last check matters after a callback called SetPath: _lastPathPos then belongs to the new
    // walker, and a difference from the old one would make the object jump.
    if (!walker || !walker->Update(Time::Delta()) || walker != _pathWalker) return;
    Vector2 movement = walker->CurrentPosition() - _lastPathPos;
    _lastPathPos = walker->CurrentPosition();
    Node().MoveInWorld(movement);
    if (Visual) TurnVisual(movement);
}

void WPathWalkerComponent::TurnVisual(Vector2 movement) {
    // A frame without movement counts as right and up, and its angle is 0.
    float right = movement.x < 0 ? -1 : 1, up = movement.y < 0 ? -1 : 1;
    if (FollowPathAngle) {
        Visual->SetRotation(std::atan2(movement.y, movement.x) * RadiansToDegrees);
        // Walking left turns the visual by 180 degrees, which would leave it upside down; the
        // negative y scale turns it upright again.
        Visual->SetLocalScale(Vector3(1, right * UpScale, 1));
    } else {
        Visual->SetLocalScale(Vector3(SwapHorizontally ? right * RightScale : 1, SwapVertically ? up * UpScale : 1, 1));
    }
}
