/*
 * Runs the cycle of a rewarded video: load it, show it on request, pay the reward, load the next.
 * The callbacks registered at the start drive it: a failed load is tried again later, and a closed
 * video leads to the next request. Opening and closing only set a flag, and the sound itself is
 * switched from the frame update.
 */
#include "startup/services/AdManager.h"

#include "engine/data/Preferences.h"
#include "platform/RewardedVideo.h"
#include "presentation/audio/MusicManager.h"
#include "presentation/audio/SoundManager.h"
#include "presentation/localization/TranslationSystem.h"
#include "screens/UIPopupContainer.h"
#include "screens/main/PopupConsent.h"
#include "startup/analytics/GameAnalytics.h"
#include "startup/consent/ConsentManager.h"

COMPONENT(AdManager, Component)

void AdManager::OnStart() {
    RewardedVideo::Current().Start(Preferences::Setting("adsApplication"));
    Listen();
    RequestVideo();
}

void AdManager::Listen() {
    RewardedVideo& video = RewardedVideo::Current();
    video.OnLoaded.Add(this, [](const std::string& adapter) {
        Log::Info("Admanager: RewardedVideoLoaded event received: {}", adapter);
    });
    // Each failure leads to one more try a second later, with no limit on their number.
    video.OnFailedToLoad.Add(this, [this](const std::string& adapter, const std::string& message) {
        Log::Info("Admanager: RewardedVideoFailedToLoad, adapter: {} with message: {}", adapter, message);
        StartTask(RequestVideoLater());
    });
    video.OnOpening.Add(this, [this] {
        Log::Info("Admanager: RewardedVideoOpened event received");
        _shouldMuteAudio = true;
    });
    video.OnStarted.Add(this, [] { Log::Info("Admanager: RewardedVideoStarted event received"); });
    video.OnRewarded.Add(this, &AdManager::OnRewarded);
    video.OnClosed.Add(this, [this] {
        Log::Info("Admanager: RewardedVideoClosed event received");
        _shouldMuteAudio = false;
        RequestVideo();
    });
    video.OnLeavingApplication.Add(this, [] { Log::Info("Admanager: RewardedVideoLeftApplication event received"); });
}

// ---- loading ----

void AdManager::RequestVideo() {
    // The consent is passed on before each load, so an answer given since the last request counts
    // for the next video. Unspecified is passed on as not accepted.
    RewardedVideo::Current().PassOnConsent(ConsentManager::Ads() == Consent::Accepted);
    RewardedVideo::Current().Load(Preferences::Setting("adsRewardedUnit"));
}

Task AdManager::RequestVideoLater() {
    co_await Seconds(1);
    RequestVideo();
}

// ---- showing ----

bool AdManager::ShowRewardedVideo(Answer<> onVideoRewarded, AdContext context) {
    if (ConsentManager::Ads() != Consent::Unspecified) {
        ShowInternal(std::move(onVideoRewarded), context);
        return false;
    }
    // The answer is saved first, because ShowInternal may go on to RequestVideo, which asks
    // ConsentManager for it.
    auto onAnswered = [=, this](Consent consent) {
        ConsentManager::Instance()->SaveConsentAds(consent);
        ShowInternal(onVideoRewarded, context);
    };
    UIPopupContainer::MakeWay().PopupConsent->Show("Consent_Ads_Description", "Consent_Ads_Question",
                                                   ConsentManager::Ads(), {this, onAnswered});
    return true;
}

void AdManager::ShowInternal(Answer<> onVideoRewarded, AdContext context) {
    if (context != AdContext::Cheats) GameAnalytics::AdClick(context);
    // Stored before Show, so that the reward event finds its callback. A newer request replaces an
    // older one that has not been paid.
    _onVideoRewarded = std::move(onVideoRewarded);
    if (RewardedVideo::Current().IsLoaded()) return RewardedVideo::Current().Show();
    RequestVideo();
    Log::Info("Admanager: Ad not loaded yet");
    UIPopupContainer::MakeWay().PopupMessage->Show(TranslationSystem::Instance().GetString("Common_NoVideo"));
}

void AdManager::OnRewarded(double amount, const std::string& type) {
    Log::Info("Admanager: RewardedVideoRewarded event received for {} {}", amount, type);
    // The exchange empties the member before the call. A second reward event then pays nothing,
    // and the callback may itself ask for another video without its request being wiped
    // afterwards.
    if (auto reward = std::exchange(_onVideoRewarded, std::nullopt)) (*reward)();
}

// ---- silence ----

void AdManager::OnFrame() { ApplyMuting(); }

// No further frame will come to give the sound back, so a muting that is still in force is lifted
// at once.
void AdManager::OnDestroyed() {
    _shouldMuteAudio = false;
    ApplyMuting();
}

void AdManager::ApplyMuting() {
    // This runs in each frame, but the audio managers are called only when the two flags differ. A
    // muting by someone else, such as OfferwallManager, is therefore not overwritten in between.
    if (_isAudioMuted == _shouldMuteAudio) return;
    _isAudioMuted = _shouldMuteAudio;
    MusicManager::Instance()->SetMuted(_isAudioMuted);
    SoundManager::Instance()->SetMuted(_isAudioMuted);
}
