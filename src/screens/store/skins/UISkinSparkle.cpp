/*
 * Sets both star systems from the spec of the skin's rarity, then shows or hides their node.
 */
#include "screens/store/skins/UISkinSparkle.h"

#include "metagame/Meta.h"

RECORD(UISkinSparkle::ParticleSpec, void, Duration, Emissioncount)
COMPONENT(UISkinSparkle, Component, Star, SmallStar, (SparklesSpecs, IndexedBy<Data::SkinRarity>))

void UISkinSparkle::Init(bool activate, Data::SkinRarity rarity) {
    const ParticleSpec spec = Meta::EntryOf(SparklesSpecs, rarity);
    for (ParticleSystem* stars : {Star.Get(), SmallStar.Get()}) {
        stars->Duration = spec.Duration;
        stars->StartLifetime = spec.Duration;
        // Both systems must already have a first burst; just its count changes here.
        stars->Bursts.at(0).Count = spec.Emissioncount;
    }
    Node().SetActive(activate);
}
