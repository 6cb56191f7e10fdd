/*
 * Turns a level object while it is activated, by time or, if it walks along a track, node by node.
 * Each frame OnFrame copies the activation, looks for a walker and then lets RotationScript turn.
 * With a walker, ChangingNode begins a turn and CanContinue reports false until that turn is done.
 */
#include "level/objects/ObjectRotator.h"

RECORD(ObjectRotatorData, void, Speed, RotateDegree, WaitTime, PingPong, ForceUseTime, AnchorPosX, AnchorPosY)
COMPONENT(ObjectRotator, RotationScript, (Object, OptionalReference))

ObjectRotator* ObjectRotator::Create(LevelObject& object) {
    return SceneObject::Create("Rotator", &object.Node())->Add<ObjectRotator>([&](ObjectRotator& rotator) {
        rotator.Object = &object;
        // Set explicitly, because the rotator sits on a child and would otherwise turn only that
        // child.
        rotator.ObjectToRotate = &object.Node();
        rotator.CanRotate = false;
    });
}

void ObjectRotator::Init(const ObjectRotatorData& data) {
    Speed = data.Speed;
    RotationDegreeBeforeWait = data.RotateDegree;
    WaitTime = data.WaitTime;
    PingPong = data.PingPong;
    ForceUseTime = data.ForceUseTime;
    // The anchor hangs below the rotator and so moves along with the object.
    if (!AnchorPoint) AnchorPoint = SceneObject::Create("AnchorPoint", &Node());
    AnchorPoint->SetLocalPosition(Vector2(data.AnchorPosX, data.AnchorPosY));
    Restart();
}

ObjectRotatorData ObjectRotator::Save() const {
    Vector2 anchor = AnchorPoint ? AnchorPoint->LocalPosition() : Vector2(0, 0);
    return {Speed, RotationDegreeBeforeWait, WaitTime, PingPong, ForceUseTime, anchor.x, anchor.y};
}

void ObjectRotator::ChangingNode() {
    if (!_useTime) ResetAimedRotationDegree();
}

void ObjectRotator::OnFrame() {
    if (Object) CanRotate = Object->IsActivated;
    // Comes before the base's frame, which reads _useTime to decide whether a new turn may start
    // by itself.
    FollowWalker();
    RotationScript::OnFrame();
}

void ObjectRotator::FollowWalker() {
    WPathWalkerComponent* walker = Object && !ForceUseTime ? Object->PathWalker.Get() : nullptr;
    _useTime = !walker;
    // A walker that has its CanContinue is already hooked up.
    if (!walker || walker->CanContinue) return;
    // The walker may outlive the rotator; the reference is then empty and the walker goes on
    // unhindered.
    walker->CanContinue = [self = Ref(this)] { return !self || self->CanContinue(); };
    walker->ChangingNode = [self = Ref(this)] {
        if (self) self->ChangingNode();
    };
}
