/*
 * Drives the bodies in its trigger from the moment a ball is found among them until the trigger is
 * empty. Entering colliders are gathered first, and the first ball starts a task that renews their
 * velocity every frame. The last exit, a new initialization and termination all end in the same
 * release.
 */
#include "hazards/aids/Cannon.h"

#include "presentation/audio/SoundManager.h"
#include "simulation/ball/Vazi.h"
#include "simulation/run/GameModeManager.h"
#include "simulation/run/RunUi.h"

COMPONENT(Cannon, LevelObject, LaunchForce, OnLaunch)

void Cannon::InitializeSync(bool inPlayMode) {
    LevelObject::InitializeSync(inPlayMode);
    Release();
}

void Cannon::Terminate() {
    LevelObject::Terminate();
    Release();
}

void Cannon::OnTriggerEntered(Collider& other) {
    if (!IsAffectingLayer(other.Node().Layer())) return;
    _inside.Add(other);
    // Further parts of a ball join the list but start no second launch.
    if (_vazi) return;
    _vazi = VaziExtensions::FindVazi(other, true);
    if (_vazi) _launch = StartTask(AutoLaunch());
}

void Cannon::OnTriggerExited(Collider& other) {
    if (_inside.Remove(other) && _inside.IsEmpty()) Release();
}

Task Cannon::AutoLaunch() {
    BeginLaunch();
    while (!_inside.IsEmpty()) {
        // The velocity is set, not added to, so the speed stays at LaunchForce however long the
        // ride lasts.
        for (Collider* collider : _inside.Living())
            if (Rigidbody* body = FindRigidbody(collider->Node())) body->SetVelocity(Node().Up() * LaunchForce);
        co_await NextFrame();
    }
    Release();
}

void Cannon::BeginLaunch() {
    _vazi->CanUseSweatPack = false;
    _vazi->ResetInBoostTime();
    SoundManager::Instance()->PlaySound(SoundIDs::Game::Boost);
    if (!_vazi->IsDead()) RunUi::Current().PlayFlavorVO(SoundIDs::Voice::Flavor_BoostPad, 0.2f, false);
    GameModeManager::CountStat(Data::Statistic::Stat::BoostPadUsed, 1);
    OnLaunch.Run();
}

void Cannon::Release() {
    // The thrust must be given back before the reference is dropped. With no ball held, this is
    // skipped, so a repeated release does no harm.
    if (_vazi) _vazi->CanUseSweatPack = true;
    _vazi = nullptr;
    _launch.Stop();
    _inside.Clear();
}
