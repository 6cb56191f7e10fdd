#pragma once
#include <functional>

#include "presentation/animation/pulses/AnimationCurrencyParticle.h"

// Turns a gain into coins that fly to a counter. The counter shows its value less HeldAmount, and so rises as they
// land.
class UIParticleSpawner : public Component {
public:
    std::vector<std::shared_ptr<Sprite>> Sprites;  // one at random for each coin; none: that of the template
    int ValueByParticle = 1;
    int MaxParticles = 15;                             // in one burst; the last one carries the rest
    float MinRotationSpeed = 0, MaxRotationSpeed = 0;  // degrees per second
    float MinStartDelay = 0, MaxStartDelay = 0;
    Ref<SceneObject> StartPosition;  // none: a little right of the screen's middle
    Ref<SceneObject> EndPosition;    // none: the spawner
    Ref<AnimationCurrencyParticle> CurrencyParticleTemplate;
    Ref<AnimationUnit> AnimationGainCurrency;  // at each landing; or none
    std::function<void(int value)> OnParticleEnded;

    void SpawnParticles(int gainAmount);
    int HeldAmount() const { return _heldAmount; }  // still in the air
    void Clear();                                   // without any landing

    void OnFrame() override { UpdateParticleLifecycle(); }

private:
    void UpdateParticleLifecycle();
    void Launch(int value);
    AnimationCurrencyParticle& TakeParticle();
    void Recycle(AnimationCurrencyParticle& particle);
    Vector2 StartPoint() const;
    Vector2 EndPoint() const { return (EndPosition ? *EndPosition : Node()).Position(); }

    int _heldAmount = 0;
    std::vector<Ref<AnimationCurrencyParticle>> _currencyParticles;  // flying, the oldest first
    std::vector<Ref<AnimationCurrencyParticle>> _recycledCurrencyParticles;
};
