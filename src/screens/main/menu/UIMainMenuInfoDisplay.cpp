/*
 * Keeps name, level and experience in step with the player's record by comparing it each frame
 * with what was last shown, so texts are rebuilt on a change. Gained experience is sent off as
 * particles, and the amount they still hold is left out of the label and the bar until they land.
 */
#include "screens/main/menu/UIMainMenuInfoDisplay.h"

#include "backend/user/UserManager.h"
#include "metagame/Meta.h"
#include "presentation/audio/SoundManager.h"
#include "presentation/localization/TextEditing.h"
#include "presentation/localization/TranslatedText.h"
#include "presentation/widgets/UIParticleSpawner.h"
#include "screens/PlayerLevel.h"
#include "screens/Share.h"
#include "screens/UIController.h"
#include "startup/flow/LoadingFlowManager.h"

COMPONENT(UIMainMenuInfoDisplay, Component, LabelName, LevelText, LabelXP, ImageXPBarFilling,
          ImageXPBarFillingGainPreview, XPParticleSpawner)

void UIMainMenuInfoDisplay::OnStart() {
    // The particle's own number is not needed: UpdateXP works out the sum afresh from what is
    // still held.
    XPParticleSpawner->OnParticleEnded = [this](int) { UpdateXP(); };
}

void UIMainMenuInfoDisplay::OnFrame() {
    UpdateName();
    if (UpdateLevel()) UpdateXP();  // the bar has another end now
    FollowXP();
}

void UIMainMenuInfoDisplay::UpdateName() {
    const std::string& name = Meta::Player().DisplayName;
    if (name == _lastName) return;
    // The raw name is kept for comparison. Keeping the neutralized one would make any name it
    // alters look new in each frame.
    _lastName = name;
    LabelName->SetText(NeutralizeForeignText(name));
}

bool UIMainMenuInfoDisplay::UpdateLevel() {
    const Data::User::Server& player = Meta::Player();
    if (player.Level == _lastLevel && player.ParagonLevel == _lastParagonLevel) return false;
    _lastLevel = player.Level;
    _lastParagonLevel = player.ParagonLevel;
    const auto [key, level] = PlayerLevelText(player.Level, player.ParagonLevel);
    LevelText->SetTextAndParameters(key, {std::to_string(level)});
    return true;
}

void UIMainMenuInfoDisplay::FollowXP() {
    // _lastXP starts at -1, so even a player with 0 XP gets a first update. With 250 the gain
    // would be 251, but the test below keeps that first difference from flying.
    const int64_t gain = Meta::Player().XP - _lastXP;
    if (gain == 0) return;
    if (_lastXP >= 0 && LoadingFlowManager::Instance()->IsLoadingCompleted()) {
        // A gain is kept until the player can see it fly.
        if (!UIController::Instance()->UIPopupContainer->IsScreenFree()) return;
        // A loss sends no particles and is just redrawn.
        if (gain > 0) SendFlying(int(gain));
    }
    // Comes after the particles are sent, so that the amount they hold can be taken off before the
    // label is drawn.
    UpdateXP();
    _lastXP = Meta::Player().XP;
}

void UIMainMenuInfoDisplay::SendFlying(int gain) {
    XPParticleSpawner->SpawnParticles(gain);
    SoundManager& sounds = *SoundManager::Instance();
    if (!sounds.IsPlaying(SoundIDs::UI::Currency_Ruvizaz)) sounds.PlaySound(SoundIDs::UI::Currency_XP);
}

void UIMainMenuInfoDisplay::UpdateXP() {
    const Data::User::Server& player = Meta::Player();
    // With 120 XP and 30 in flight the label reads 90. If XP falls to 10 while 30 are held, the
    // difference of -20 is shown as 0.
    const int64_t shown = std::max<int64_t>(player.XP - XPParticleSpawner->HeldAmount(), 0);
    const int64_t next = UserManager::GetNextLevelXP(player.Level);
    LabelXP->SetText(fmt::format("{}/<size=70%>{}", shown, next));
    ImageXPBarFilling->SetFillAmount(SafeShare(float(shown), float(next)));
    // Uses the full sum, so the preview runs ahead of the main filling by what is in flight.
    ImageXPBarFillingGainPreview->SetFillAmount(SafeShare(float(player.XP), float(next)));
}
