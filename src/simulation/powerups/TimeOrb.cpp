/*
 * Lets the ball pick up an orb for more lifetime. InitializeSync remembers the sprite's sort order
 * on the first call and restores it on later ones. OnTriggerEntered passes a living ball to
 * Collect, which sends orbs flying, adds the lifetime and hides the node.
 */
#include "simulation/powerups/TimeOrb.h"

#include "backend/user/GameConfigurationManager.h"
#include "presentation/animation/SpriteAnimation.h"
#include "simulation/ball/Vazi.h"
#include "simulation/powerups/CurrencyManager.h"
#include "simulation/run/GameModeManager.h"

COMPONENT(TimeOrb, MagnifiableObject, Sprite)

void TimeOrb::InitializeSync(bool inPlayMode) {
    MagnifiableObject::InitializeSync(inPlayMode);
    if (_baseSpriteOrder)
        Sprite->SetSpriteSortOrder(*_baseSpriteOrder);
    else
        _baseSpriteOrder = Sprite->SpriteSortOrder();
}

void TimeOrb::OnTriggerEntered(Collider& other) {
    if (_isCollected) return;
    MagnifiableObject::OnTriggerEntered(other);
    ::Vazi* ball = Vazi();
    if (IsAffectingLayer(other.Node().Layer()) && ball && !ball->IsDead()) Collect(*ball);
}

void TimeOrb::Collect(::Vazi& ball) {
    const CurrencyManager& currencies = *CurrencyManager::Instance();
    float value = currencies.TimeOrbsValue;
    // Only the number of flying orbs is cut to a whole one: a value of 2.5 sends 2 but still pays
    // 2.5 times the modifier.
    currencies.CreateFlyingTimeOrbs(int(value), Node().Position(), true, false);
    ball.ChangeLifetime(value * GameConfigurationManager::Instance()->Level.TimeOrbsLifetimeModifier,
                        ChangeTypes::Bonus, ::LevelObjectType::Other);
    _isCollected = true;
    Node().SetActive(false);
    GameModeManager::CountStat(Data::Statistic::Stat::OrbCollected, 1);
}
