#pragma once
#include "services/ServicePanel.h"
#include "platform/RewardedVideo.h"

// A panel that counts down in place of a film. Who closes it early gets no reward.
class LocalRewardedVideo final : public RewardedVideo {
public:
    void Start(const std::string& application) override {}
    void PassOnConsent(bool isGiven) override {}  // nobody is told anything here
    void Load(const std::string& unit) override;
    bool IsLoaded() const override { return _isLoaded; }
    void Show() override;

private:
    void Count(int secondsLeft);

    bool _isLoaded = false, _isLoading = false;
    Ref<ServicePanel> _panel;
};
