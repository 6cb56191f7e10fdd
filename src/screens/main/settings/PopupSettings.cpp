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

void PopupSettings::OnShow() {
    PopupBase::OnShow();
    const bool isInLesson = TutorialManager::Instance()->IsMenuTutorialPlaying();
    ButtonReplayTutorial->SetActive(!isInLesson && !GameManager::Instance()->IsInGame());
}

void PopupSettings::OnHide() {
    PopupBase::OnHide();
    UserManager::Instance()->SaveSettings({
        .Language = int(TranslationSystem::Instance().Language()),
        .MusicVolume = VolumeChannels::GetVolume(AudioChannels::Music),
        .SFXVolume = VolumeChannels::GetVolume(AudioChannels::SFX),
        .VoiceVolume = VolumeChannels::GetVolume(AudioChannels::Voice),
    });
}

// ---- popups after which it comes back ----

static void OpenFromSettings(PopupBase* popup) {
    UIPopupContainer::Instance()->ComeBackAfter(popup);
    popup->Show();
}

void PopupSettings::OpenAudioSettings() { OpenFromSettings(UIPopupContainer::Instance()->PopupAudioSettings.Get()); }

void PopupSettings::OpenControls() { OpenFromSettings(UIPopupContainer::Instance()->PopupControlSettings.Get()); }

void PopupSettings::OpenLanguageSelectionPopup() {
    OpenFromSettings(UIPopupContainer::Instance()->PopupChangeLanguage.Get());
}

void PopupSettings::OpenAccountLink() {
    UIPopupContainer& popups = *UIPopupContainer::Instance();
    popups.ComeBackAfter(popups.PopupLinkSettings.Get());
    popups.PopupLinkSettings->Show(false);
}

void PopupSettings::OpenPrivacy() { OpenFromSettings(UIPopupContainer::Instance()->PopupPrivacy.Get()); }

void PopupSettings::OpenCredits() { OpenFromSettings(UIPopupContainer::Instance()->PopupCredits.Get()); }

// ---- the others ----

void PopupSettings::ReplayTutorial() { UIPopupContainer::Instance()->PopupTutorialLevels.Get()->Show(); }
void PopupSettings::OpenAchievements() { GameServicesManager::Instance()->ShowAchievementUI(); }
void PopupSettings::OpenLeaderboards() { GameServicesManager::Instance()->ShowLeaderboardsUI(); }
void PopupSettings::OpenSupport() { ComposeSupportMail("Vemmick: Tumblegrove - Support Request", "\n\n"); }
