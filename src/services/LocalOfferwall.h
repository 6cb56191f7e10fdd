#pragma once
#include "platform/Offerwall.h"

// A page of odd jobs, for a configuration that switches the offerwall on. Like an outside service it tells the
// backend itself what a player has earned; each job is paid once a day.
class LocalOfferwall final : public Offerwall {
public:
    void Start(const std::string& application, const std::string& player, const std::string& token) override;
    void Request(bool closeOnRedirect) override;
    void StartAd(const Ad& ad) override;

private:
    std::string _player;
    int _adsOffered = 0;
};
