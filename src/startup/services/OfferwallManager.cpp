/*
 * Keeps at most one offerwall ad in reserve. Init starts the service where the configuration
 * allows it and asks for the first ad; the service's events then fill or empty the reserve.
 * ShowOfferwall spends it, and the end of a showing asks for the next. The handlers of ads pass
 * over other kinds, so those neither mute the game nor touch the reserve.
 */
#include "startup/services/OfferwallManager.h"

#include "backend/user/GameConfigurationManager.h"
#include "backend/user/UserManager.h"
#include "engine/data/Preferences.h"
#include "presentation/audio/MusicManager.h"
#include "presentation/audio/SoundManager.h"

COMPONENT(OfferwallManager, Component)

void OfferwallManager::Init() {
    // Set even where the offerwall is switched off, so that nobody who checks IsInitialized is
    // held up. Whether the service runs is told by _isServiceStarted.
    _isInitialized = true;
    if (!GameConfigurationManager::Instance()->OfferWall.IsActive) return;
    // The user has to be present by now, as his backend id is handed to the service.
    Offerwall::Current().Start(Preferences::Setting("offerwallApplication"),
                               UserManager::Instance()->User->BackendPlayerID, Preferences::Setting("offerwallToken"));
    _isServiceStarted = true;
    RequestOfferwall();
}

void OfferwallManager::RequestOfferwall() {
    constexpr bool CloseOnRedirect = true;
    // ShowOfferwall may come here with the service never started, and then nothing is requested.
    if (_isServiceStarted) Offerwall::Current().Request(CloseOnRedirect);
}

bool OfferwallManager::ShowOfferwall() {
    // The ad is taken out before it starts, so a second call that comes before OnAdStarted cannot
    // start the same ad again.
    if (auto ad = std::exchange(_offerwallAd, std::nullopt)) {
        Offerwall::Current().StartAd(*ad);
        return true;
    }
    Log::Info("The offerwall is not available");
    RequestOfferwall();
    return false;
}

void OfferwallManager::MuteAudio(bool mute) {
    MusicManager::Instance()->SetMuted(mute);
    SoundManager::Instance()->SetMuted(mute);
}

// ---- what the service tells; it has other kinds of ads too ----

void OfferwallManager::OnEnabled() {
    // Each handler added here needs its removal in OnDisabled, or enabling the component again
    // would register it twice.
    Offerwall& service = Offerwall::Current();
    service.OnNativeError.Add(this, [](const std::string& message) { Log::Info("Offerwall: {}", message); });
    service.OnRequestFailed.Add(this, [](const std::string& error) { Log::Info("No offerwall came: {}", error); });
    service.OnAdAvailable.Add(this, [this](const Offerwall::Ad& ad) {
        if (ad.Kind == Offerwall::Format::Offerwall) _offerwallAd = ad;
    });
    service.OnAdNotAvailable.Add(this, [this](Offerwall::Format format) {
        if (format == Offerwall::Format::Offerwall) _offerwallAd.reset();
    });
    service.OnAdStarted.Add(this, &OfferwallManager::OnAdStarted);
    service.OnAdFinished.Add(this, &OfferwallManager::OnAdFinished);
}

void OfferwallManager::OnDisabled() {
    Offerwall& service = Offerwall::Current();
    service.OnNativeError.RemoveAll(this);
    service.OnRequestFailed.RemoveAll(this);
    service.OnAdAvailable.RemoveAll(this);
    service.OnAdNotAvailable.RemoveAll(this);
    service.OnAdStarted.RemoveAll(this);
    service.OnAdFinished.RemoveAll(this);
}

void OfferwallManager::OnAdStarted(const Offerwall::Ad& ad) {
    if (ad.Kind != Offerwall::Format::Offerwall) return;
    // The sound goes off only when the service reports the start, not when ShowOfferwall asks for
    // it, so an ad that fails to start leaves the game audible.
    _isOpen = true;
    MuteAudio(true);
    _offerwallAd.reset();
}

void OfferwallManager::OnAdFinished(const Offerwall::Result& result) {
    if (result.Kind != Offerwall::Format::Offerwall) return;
    _isOpen = false;
    MuteAudio(false);
    Log::Info("The offerwall has closed with status {}: {}", int(result.Status), result.Message);
    // The next ad is requested whatever status the last one ended with.
    RequestOfferwall();
}
