/*
 * Plays a film as a countdown and reports each stage through events. Load has to succeed before
 * Show, and each showing uses up what was loaded. At the end the reward is told before the panel
 * closes; closing early or a set failure skips the reward.
 */
#include "services/LocalRewardedVideo.h"

#include "foundation/TimeHelper.h"
#include "presentation/localization/TranslationSystem.h"
#include "services/StandIn.h"

namespace {
const std::string Adapter = "LocalFilms";
constexpr int FilmLength = 5;  // seconds
}  // namespace

void LocalRewardedVideo::Load(const std::string&) {
    if (_isLoaded || _isLoading) return;
    _isLoading = true;
    StandIn::Answer("RewardedVideo.Load", [this](const std::string* failure) {
        _isLoading = false;
        _isLoaded = !failure;
        if (failure)
            OnFailedToLoad(Adapter, *failure);
        else
            OnLoaded(Adapter);
    });
}

void LocalRewardedVideo::Show() {
    if (!_isLoaded) return;
    _isLoaded = false;
    StandIn::Answer("RewardedVideo.Show", [this](const std::string* failure) {
        OnOpening();
        _panel = ServicePanel::ShowFilm([this] { OnClosed(); });
        if (!_panel) return;  // told as closed already
        OnStarted();
        if (failure)
            _panel->Close();
        else
            Count(FilmLength);
    });
}

// Runs once a second: 5 down to 1 set the text, and 0 gives the reward, five seconds after the
// first call.
void LocalRewardedVideo::Count(int secondsLeft) {
    if (!_panel) return;  // closed early
    if (secondsLeft > 0) {
        std::string rest = TimeHelper::FormatTimeToClosestValue(secondsLeft * DateTime::TicksPerSecond);
        _panel->SetText(TranslationSystem::Instance().FormatString("Film_Countdown", {rest}));
        StandIn::Later(1, [this, secondsLeft] { Count(secondsLeft - 1); });
        return;
    }
    OnRewarded(1, "reward");
    // A listener to the reward may have closed the panel, so it is tested again.
    if (_panel) _panel->Close();
}
