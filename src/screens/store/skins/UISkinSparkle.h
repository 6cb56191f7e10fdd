#pragma once
#include "backend/records/Skins.h"
#include "engine/Engine.h"
#include "foundation/Engine.h"

// The stars around a skin that was unlocked or won: the rarer, the more.
class UISkinSparkle : public Component {
public:
    struct ParticleSpec {
        float Duration = 1;  // seconds
        int Emissioncount = 0;
    };

    Ref<ParticleSystem> Star, SmallStar;
    std::vector<ParticleSpec> SparklesSpecs;  // by rarity

    void Init(bool activate, Data::SkinRarity rarity);
    void SetDelay(float delay) { Star->StartDelay = SmallStar->StartDelay = delay; }
};
