/*
 * Looks through the running effects from the back of the list every frame and shows the first that
 * has a look in Backgrounds. When none has one, the ring is hidden.
 */
#include "screens/main/run/UIPowerUp.h"

#include "screens/Share.h"
#include "screens/main/run/UIInGame.h"
#include "simulation/ball/Vazi.h"

RECORD(UIPowerupBackground, void, Type, SpriteBackground, SpriteFilling)
COMPONENT(UIPowerUp, AnimatedContent, ImageBackground, ImageFilling, (UIInGame, OptionalReference), Backgrounds)

void UIPowerUp::OnFrame() {
    if (!UIInGame || !UIInGame->Vazi) return;
    const auto& effects = UIInGame->Vazi->EffectList();
    for (auto newest = effects.rbegin(); newest != effects.rend(); ++newest) {
        const BaseEffect& effect = **newest;
        auto look = std::ranges::find(Backgrounds, effect.EffectType, &UIPowerupBackground::Type);
        // An effect without a look doesn't end the search, so an older one can still show.
        if (look == Backgrounds.end()) continue;
        ImageBackground->SetSprite(look->SpriteBackground);
        ImageFilling->SetSprite(look->SpriteFilling);
        // With 3 of 12 seconds left, the fill is 0.25.
        ImageFilling->SetFillAmount(SafeShare(effect.DurationLeft, effect.OriginalDuration));
        return Show();
    }
    if (IsVisible()) Hide();
}
