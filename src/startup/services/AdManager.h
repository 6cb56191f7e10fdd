#pragma once
#include <optional>

#include "backend/records/Cheats.h"
#include "foundation/Singleton.h"
#include "platform/Answer.h"

// Keeps a rewarded video loaded, shows it, and silences the game meanwhile.
class AdManager : public Singleton<AdManager> {
public:
    using AdContext = Data::AdBoost::AdContext;

    // True when the player is first asked for his consent; the video follows whatever he answers, and then the popup
    // that has offered it. Nothing is called when no video is loaded or he closes it early.
    //   AdManager::Instance()->ShowRewardedVideo({this, [this] { Boost(); }}, AdContext::LootBoxAd);
    bool ShowRewardedVideo(Answer<> onVideoRewarded, AdContext context);
    bool IsOpen() const { return _shouldMuteAudio; }  // a video covers the game

    void OnStart() override;
    void OnFrame() override;
    void OnDestroyed() override;

private:
    void Listen();
    void RequestVideo();
    Task RequestVideoLater();
    void ShowInternal(Answer<> onVideoRewarded, AdContext context);
    void OnRewarded(double amount, const std::string& type);
    void ApplyMuting();

    std::optional<Answer<>> _onVideoRewarded;  // of the newest request
    bool _isAudioMuted = false;
    bool _shouldMuteAudio = false;  // a video is open
};
