/*
 * Describes an offer service whose calls return nothing, so outcomes come back through the
 * notices. An Ad, named by format and number, is what OnAdAvailable announces and StartAd takes.
 */
#pragma once
#include <string>

#include "engine/core/Notice.h"
#include "platform/Service.h"

// An outside page of offers; the backend pays what the player earns there.
class Offerwall : public Service<Offerwall> {
public:
    enum class Format { Offerwall, RewardedVideo, Interstitial, Banner };
    struct Ad {
        Format Kind = Format::Offerwall;
        int Number = 0;
    };
    struct Result {
        Format Kind = Format::Offerwall;
        // Starts as OK, so an implementation that reports a failure must set Error itself.
        enum class Outcome { OK, Error } Status = Outcome::OK;
        std::string Message;
    };

    virtual ~Offerwall() = default;
    virtual void Start(const std::string& application, const std::string& player, const std::string& token) = 0;
    virtual void Request(bool closeOnRedirect) = 0;
    virtual void StartAd(const Ad& ad) = 0;

    engine::Notice<const std::string& /*message*/> OnNativeError;
    engine::Notice<const Ad&> OnAdAvailable;
    // Carries only the format, as there is no particular ad to name.
    engine::Notice<Format> OnAdNotAvailable;
    engine::Notice<const std::string& /*error*/> OnRequestFailed;
    engine::Notice<const Ad&> OnAdStarted;
    engine::Notice<const Result&> OnAdFinished;
};
