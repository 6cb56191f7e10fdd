#pragma once
#include "platform/Offerwall.h"

// Never has an offer: the configuration leaves the offerwall off.
class LocalOfferwall final : public Offerwall {
public:
    void Start(const std::string& application, const std::string& player, const std::string& token) override {}
    void Request(bool closeOnRedirect) override;
    void StartAd(const Ad& ad) override {}
};
