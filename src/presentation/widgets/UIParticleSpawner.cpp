/*
 * Splits an amount among particles, sends them from a start point to an end point, and reports the
 * value of each as it lands. The held amount rises by the whole gain at once and falls with each
 * landing. Landed or cleared particles are switched off and kept for later launches, and a new one
 * is cloned only when none is waiting.
 */
#include "presentation/widgets/UIParticleSpawner.h"

#include "presentation/windows/WindowRegistry.h"

COMPONENT(UIParticleSpawner, Component, Sprites, ValueByParticle, MaxParticles, MinRotationSpeed, MaxRotationSpeed,
          MinStartDelay, MaxStartDelay, (StartPosition, OptionalReference), (EndPosition, OptionalReference),
          CurrencyParticleTemplate, (AnimationGainCurrency, OptionalReference), HeldAmount, SpawnParticles, Clear)

void UIParticleSpawner::SpawnParticles(int gainAmount) {
    _heldAmount += gainAmount;
    // At least 1, since with 0 the particles before the last would carry nothing.
    const int each = std::max(1, ValueByParticle);
    for (int count = 1; gainAmount > 0; ++count) {
        // A gain of 100 at 10 each with at most 4 particles goes out as 10, 10, 10 and 70. A gain
        // of 25 with room enough goes out as 10, 10 and 5.
        const int value = count < MaxParticles ? std::min(each, gainAmount) : gainAmount;
        Launch(value);
        gainAmount -= value;
    }
}

void UIParticleSpawner::Clear() {
    _heldAmount = 0;
    for (AnimationCurrencyParticle* particle : _currencyParticles) {
        particle->Stop();
        Recycle(*particle);
    }
    _currencyParticles.clear();
}

void UIParticleSpawner::UpdateParticleLifecycle() {
    // By index: whoever is told of a landing may spawn more, or clear.
    for (size_t i = 0; i < _currencyParticles.size();) {
        AnimationCurrencyParticle& particle = *_currencyParticles[i];
        if (particle.IsPlaying()) {
            // Renewed in each frame, so that the particle is told when its goal has moved.
            particle.EndPosition = EndPoint();
            ++i;
            continue;
        }
        // Off the list before anyone is told, or a Clear from the callback would recycle this
        // particle a second time. The index stays, because the next particle has moved into its
        // place.
        _currencyParticles.erase(_currencyParticles.begin() + long(i));
        Recycle(particle);
        if (AnimationGainCurrency) AnimationGainCurrency->Play();
        // Lowered before the callback: a Clear in there sets the amount to 0, and subtracting
        // afterwards would leave it negative.
        _heldAmount -= particle.HeldValue;
        if (OnParticleEnded) OnParticleEnded(particle.HeldValue);
    }
}

void UIParticleSpawner::Launch(int value) {
    AnimationCurrencyParticle& particle = TakeParticle();
    _currencyParticles.push_back(&particle);
    particle.Node().SetActive(true);
    particle.Node().SetPosition(StartPoint());
    particle.Node().MoveToFirst();
    if (!Sprites.empty()) particle.ImageCurrency->SetSprite(Sprites[size_t(Random::Range(0, int(Sprites.size())))]);
    particle.ImageCurrency->SetNativeSize();

    // Varied from the template's duration, not from the particle's own, which would drift further
    // with each reuse.
    particle.Duration = Random::Range(0.8f, 1.2f) * CurrencyParticleTemplate->Duration;
    particle.StartDelay = Random::Range(MinStartDelay, MaxStartDelay);
    particle.StartPosition = StartPoint();
    particle.EndPosition = EndPoint();
    particle.MinRotationSpeed = MinRotationSpeed;
    particle.MaxRotationSpeed = MaxRotationSpeed;
    particle.HeldValue = value;
    particle.Play();
}

AnimationCurrencyParticle& UIParticleSpawner::TakeParticle() {
    if (_recycledCurrencyParticles.empty()) return *Clone(CurrencyParticleTemplate, &Node());
    AnimationCurrencyParticle& particle = *_recycledCurrencyParticles.front();
    _recycledCurrencyParticles.erase(_recycledCurrencyParticles.begin());
    return particle;
}

void UIParticleSpawner::Recycle(AnimationCurrencyParticle& particle) {
    particle.Node().SetActive(false);
    _recycledCurrencyParticles.push_back(&particle);
}

Vector2 UIParticleSpawner::StartPoint() const {
    if (StartPosition) return StartPosition->Position();
    const WindowRegistry* windows = WindowRegistry::Instance();
    const Vector2 middle = windows ? windows->Node().Position() : Vector2(0, 0);
    return middle + Vector2(120, 0);
}
