/*
 * Holds the lists of strings and stains on a ball, so that a surface can limit the strings and
 * renew a stain instead of adding another. Strings also ask for a sound when they register and
 * when they sign off; stains are silent.
 */
#include "hazards/zones/StickyStuffTarget.h"

#include "hazards/zones/StickyString.h"
#include "hazards/zones/StickyStuff.h"
#include "presentation/audio/SoundManager.h"

COMPONENT(StickyStuffTarget, Component, AngleThreshold, MaxStringCount)

void StickyStuffTarget::RegisterStickyString(StickyString& string) {
    // The limit is not enforced here: the caller has to ask CanAddStickyString first.
    _strings.emplace_back(&string);
    SoundManager::Instance()->MaybePlaySound(SoundIDs::Game::StickySurface_Stick);
}

void StickyStuffTarget::UnregisterStickyString(StickyString& string) {
    std::erase(_strings, &string);
    SoundManager::Instance()->MaybePlaySound(SoundIDs::Game::StickySurface_Break);
}

void StickyStuffTarget::RegisterStickyStuff(StickyStuff& stuff) { _stuffs.emplace_back(&stuff); }

void StickyStuffTarget::UnregisterStickyStuff(StickyStuff& stuff) { std::erase(_stuffs, &stuff); }

StickyStuff* StickyStuffTarget::GetStickyStuff(float angle) const {
    auto withinTurn = [](float radians) { return std::fmod(radians, 2 * Pi); };
    // References that have become null stay in the list and are passed over.
    for (StickyStuff* stuff : _stuffs)
        if (stuff && std::abs(withinTurn(withinTurn(stuff->Angle()) - withinTurn(angle))) < AngleThreshold)
            return stuff;
    return nullptr;
}
