/*
 * Pulls a pickup to the ball once something on the magnet layer has touched it while the ball
 * lives. OnTriggerEntered only sets the flag; OnFrame does the moving until the pickup is
 * collected or the ball dies.
 */
#include "simulation/powerups/MagnifiableObject.h"

#include "hazards/damage/CollisionHelper.h"
#include "hazards/damage/MoverHelper.h"
#include "level/run/Level.h"
#include "simulation/ball/Vazi.h"
#include "simulation/run/GameManager.h"

COMPONENT(MagnifiableObject, LevelObject, MagnetLayer, Acceleration, MaxSpeed)

Vazi* MagnifiableObject::Vazi() {
    const GameManager* game = GameManager::Instance();
    return game ? game->Vazi() : nullptr;
}

void MagnifiableObject::InitializeSync(bool inPlayMode) {
    LevelObject::InitializeSync(inPlayMode);
    _isCollected = _isMagnified = false;
    _speed = {0, 0};
    Node().SetActive(true);
}

void MagnifiableObject::OnTriggerEntered(Collider& other) {
    const ::Vazi* ball = Vazi();
    if (!_isCollected && ball && !ball->IsDead() && CollisionHelper::IsCollidingWithLayer(other, MagnetLayer))
        _isMagnified = true;
}

void MagnifiableObject::OnFrame() {
    const ::Vazi* ball = Vazi();
    // A pull ended by death does not resume by itself: it takes a new touch by the magnet while
    // the ball lives.
    if (ball && ball->IsDead()) _isMagnified = false;
    const Level* level = Level::Instance();
    // A pause keeps the flag and the speed, so the flight goes on afterwards.
    if (_isCollected || !_isMagnified || !ball || !level || level->IsPaused()) return;
    _speed = MoverHelper::AccelerateTowards(_speed, Normalized(ball->Position() - Node().Position()) * Acceleration,
                                            MaxSpeed);
    Node().MoveInWorld(_speed * Time::Delta());
}
