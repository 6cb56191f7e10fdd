/*
 * Shows a hurt or a cheerful face on the ball's skin, as Mood says. Both moods work out the same
 * hurt state, and cheer needs it to be false, so the two never ask for the skin at once.
 */
#include "simulation/effects/modifiers/VaziModifierMood.h"

#include "simulation/effects/Lifetime.h"
#include "simulation/rider/VaziSkin.h"

ENUMERATION(VaziModifierMood::Moods, Hurt, Cheer)
COMPONENT(VaziModifierMood, VaziModifierSkin, Mood)

bool VaziModifierMood::MeetsStartCondition() const {
    for (EffectType type : {EffectType::Fire, EffectType::Toxic, EffectType::Stun})
        if (Vazi->HasEffect(type)) return false;
    const Lifetime& lifetime = *Vazi->Lifetime;
    // Losing lifetime counts as hurt, as when it has gone from 10 to 7.
    bool isHurt = Vazi->IsDead() || Vazi->IsInvincible() || lifetime.Old() > lifetime.Current();
    if (Mood == Moods::Hurt) return isHurt;
    return !isHurt && (Vazi->GladTime > 0 || ::Vazi::IsRunOver());
}

void VaziModifierMood::StartModifier() {
    fmt::memory_buffer path;  // of which no memory is asked, in the middle of a run
    fmt::format_to(std::back_inserter(path), "Torvek/Torvek_{}_{}", Vazi->VaziSkin->CurrentSkin,
                   Mood == Moods::Hurt ? "Hurt" : "Cheer");
    auto face = Resources::Load<Texture>({path.data(), path.size()});
    // Without a picture nothing is added to the skin; the modifier still counts as started, so it
    // isn't loaded again until the condition has ended and returned.
    if (!face) return;
    Animation->Textures.assign(1, face);
    VaziModifierSkin::StartModifier();
}
