#pragma once
#include <string>

#include "engine/core/Notice.h"
#include "platform/Service.h"

// Advertising films that the player watches for a reward; one is kept loaded.
class RewardedVideo : public Service<RewardedVideo> {
public:
    virtual ~RewardedVideo() = default;
    virtual void Start(const std::string& application) = 0;
    // To the service and all its partners, for the loads that follow: without consent they may not use
    // anything personal.
    virtual void PassOnConsent(bool isGiven) = 0;
    virtual void Load(const std::string& unit) = 0;
    virtual bool IsLoaded() const = 0;
    virtual void Show() = 0;  // only when one is loaded

    engine::Notice<const std::string& /*adapter*/> OnLoaded;
    engine::Notice<const std::string& /*adapter*/, const std::string& /*message*/> OnFailedToLoad;
    engine::Notice<> OnOpening;
    engine::Notice<> OnStarted;
    engine::Notice<double /*amount*/, const std::string& /*type*/> OnRewarded;
    engine::Notice<> OnClosed;
    engine::Notice<> OnLeavingApplication;
};
