#pragma once
#include <optional>

#include "foundation/IManager.h"
#include "foundation/Singleton.h"
#include "platform/Offerwall.h"

// Keeps the outside page of offers ready, where the configuration has one. The backend pays what is earned there.
class OfferwallManager : public Singleton<OfferwallManager>, public IManager {
public:
    void Init() override;
    bool IsInitialized() const override { return _isInitialized; }

    bool ShowOfferwall();  // false when there is none at the moment
    bool IsOpen() const { return _isOpen; }
    static void MuteAudio(bool mute);

    void OnEnabled() override;
    void OnDisabled() override;

private:
    void RequestOfferwall();
    void OnAdStarted(const Offerwall::Ad& ad);
    void OnAdFinished(const Offerwall::Result& result);

    bool _isInitialized = false;
    bool _isServiceStarted = false;
    bool _isOpen = false;
    std::optional<Offerwall::Ad> _offerwallAd;  // ready, and not started yet
};
