/*
 * A menu whose buttons lead to other popups, to the achievements and leaderboards of the game
 * services, or to a support mail. It holds no settings of its own: Save collects language and
 * volumes from the systems that own them and hands them to UserManager, both when the window hides
 * and when the app is paused.
 */
#include "screens/main/settings/PopupSettings.h"

#include "backend/user/UserManager.h"
#include "foundation/VersionHelper.h"
#include "presentation/audio/VolumeChannels.h"
#include "presentation/localization/TranslationSystem.h"
#include "screens/UIPopupContainer.h"
#include "screens/main/settings/PopupLinkSettings.h"
#include "screens/main/settings/SupportMail.h"
#include "simulation/run/GameManager.h"
#include "startup/services/GameServicesManager.h"
#include "tutorial/TutorialManager.h"

COMPONENT(PopupSettings, PopupBase, ButtonReplayTutorial, LabelVersion, OpenAudioSettings, OpenControls,
          OpenLanguageSelectionPopup, OpenAccountLink, OpenAchievements, OpenLeaderboards, OpenPrivacy, OpenSupport,
          OpenCredits, ReplayTutorial)

void PopupSettings::OnWake() { LabelVersion->SetText(VersionHelper::VersionString()); }

// The replay button is offered when neither a menu tutorial nor a game is running; either one
// alone removes it. This is decided at each showing and not again while the window stays open.
void PopupSettings::OnShow() {
    PopupBase::OnShow();
    const bool isInLesson = TutorialManager::Instance()->IsMenuTutorialPlaying();
    ButtonReplayTutorial->SetActive(!isInLesson && !GameManager::Instance()->IsInGame());
}

void PopupSettings::OnHide() {
    PopupBase::OnHide();
    Save();
}

// Going into the pause saves, coming back from it does not.
void PopupSettings::OnAppPaused(bool paused) {
    if (paused) Save();
}

// Reads live values and no widgets, so it needs no instance and other windows can call it. All
// four values go out together: a change of one volume sends the language along with it.
void PopupSettings::Save() {
    UserManager::Instance()->SaveSettings({
        .Language = int(TranslationSystem::Instance().Language()),
        .MusicVolume = VolumeChannels::GetVolume(AudioChannels::Music),
        .SFXVolume = VolumeChannels::GetVolume(AudioChannels::SFX),
        .VoiceVolume = VolumeChannels::GetVolume(AudioChannels::Voice),
    });
}

// ---- where it leads ----

void PopupSettings::OpenAudioSettings() { UIPopupContainer::MakeWay(this).PopupAudioSettings.Get()->Show(); }
void PopupSettings::OpenControls() { UIPopupContainer::MakeWay(this).PopupControlSettings.Get()->Show(); }
void PopupSettings::OpenLanguageSelectionPopup() { UIPopupContainer::MakeWay(this).PopupChangeLanguage.Get()->Show(); }
void PopupSettings::OpenAccountLink() { UIPopupContainer::MakeWay(this).PopupLinkSettings->Show(false); }
void PopupSettings::OpenPrivacy() { UIPopupContainer::MakeWay(this).PopupPrivacy.Get()->Show(); }
void PopupSettings::OpenCredits() { UIPopupContainer::MakeWay(this).PopupCredits.Get()->Show(); }
// Unlike the popups above, this one is opened through Instance() and not MakeWay(this), so this
// window is not asked to make way for it.
void PopupSettings::ReplayTutorial() { UIPopupContainer::Instance()->PopupTutorialLevels.Get()->Show(); }
void PopupSettings::OpenAchievements() { GameServicesManager::Instance()->ShowAchievementUI(); }
void PopupSettings::OpenLeaderboards() { GameServicesManager::Instance()->ShowLeaderboardsUI(); }
void PopupSettings::OpenSupport() { ComposeSupportMail("Vemmick: Tumblegrove - Support Request", "\n\n"); }
