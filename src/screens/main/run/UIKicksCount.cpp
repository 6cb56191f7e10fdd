/*
 * Keeps a row of icons in step with the number of kicks that the ragdoll has left. A frame
 * compares the two: with too few icons the whole row is built anew, with too many the surplus
 * plays its animation and leaves the row. Once there is no moving ragdoll, the icons go back to
 * the pool.
 */
#include "screens/main/run/UIKicksCount.h"

#include "foundation/PoolManager.h"
#include "presentation/animation/containers/AnimationContainerSequence.h"
#include "presentation/animation/pulses/AnimationShake.h"
#include "presentation/animation/transitions/AnimationSlide.h"
#include "simulation/ball/Vazi.h"
#include "simulation/rider/LunsaRagdoll.h"
#include "simulation/run/GameManager.h"

COMPONENT(UIKicksCount, Component, KickTemplate, DistanceBetween, DelayBetweenSpawn)

void UIKicksCount::Init() {
    // Forgets the icons without giving them back; RecycleAll does that first and then calls this.
    _kickList.clear();
    _recycleList.clear();
}

void UIKicksCount::OnFrame() {
    const Vazi* ball = GameManager::Instance()->Vazi();
    const LunsaRagdoll* ragdoll = ball && ball->IsDead() ? ball->LastRagdoll.Get() : nullptr;
    if (!ragdoll || ragdoll->HasStoppedMoving) return RecycleAll();
    if (int(_kickList.size()) < ragdoll->KickCountLeft()) CreateKicks(ragdoll->KickCountLeft());
    TryAnimateKick(ragdoll->KickCountLeft());
}

// They slide in one by one, from the left.
void UIKicksCount::CreateKicks(int count) {
    if (GameManager::Instance()->IsEditing) return;
    // Places depend on the count, so the row can't just be extended.
    RecycleAll();
    const SceneObject& middle = KickTemplate->Node();
    for (int i = 0; i < count; ++i) {
        AnimationContainerSequence* icon = PoolManager::Instance()->Create(KickTemplate);
        _kickList.push_back(icon);
        icon->Stop();

        // With 3 kicks this gives 1, 0 and -1, at the default distance 50, 0 and -50 from the
        // middle: the first icon stands farthest right.
        float placesRight = float(count - 1) / 2 - float(i);
        Vector2 place = middle.LocalPosition() + Vector2(placesRight * DistanceBetween, 0);
        icon->Node().SetParent(middle.Parent(), Placement::KeepLocal);
        icon->Node().SetLocalScale(1);
        icon->Node().SetLocalPosition(place);
        if (auto* shake = icon->Get<AnimationShake>()) shake->HasInitiated = false;  // about its new place
        if (auto* slide = icon->Get<AnimationSlide>()) {
            // Runs against the order of creation: with 3 kicks the delays are 0.2, 0.1 and 0
            // seconds, so the leftmost starts first.
            slide->StartDelayIn = DelayBetweenSpawn * float(count - 1 - i);
            slide->SetDefaultPosition(place);
            slide->Play();
        }
    }
}

void UIKicksCount::TryAnimateKick(int kicksLeft) {
    while (int(_kickList.size()) > kicksLeft) {
        _kickList.front()->Play();
        // Kept out of the pool because its animation has only just begun; it goes back with the
        // others in RecycleAll.
        _recycleList.push_back(_kickList.front());
        _kickList.erase(_kickList.begin());
    }
}

void UIKicksCount::RecycleAll() {
    for (AnimationContainerSequence* icon : _kickList) PoolManager::Instance()->Recycle(icon);
    for (AnimationContainerSequence* icon : _recycleList) PoolManager::Instance()->Recycle(icon);
    Init();
}
