/*
 * Registers the local implementation of each service interface the game asks for, and takes the
 * backend down again at the end. The game reaches them through the Current of an interface, so
 * UseLocalServices has to run before EndLocalServices and ShowDueReminders.
 */
#include "services/Services.h"

#include "engine/data/Preferences.h"
#include "services/GameServicesManagerNull.h"
#include "services/LocalAnalytics.h"
#include "services/LocalDevice.h"
#include "services/LocalExpansionFile.h"
#include "services/LocalGameServices.h"
#include "services/LocalInviteLinks.h"
#include "services/LocalNotifications.h"
#include "services/LocalOfferwall.h"
#include "services/LocalRewardedVideo.h"
#include "services/LocalSignIn.h"
#include "services/LocalWordFilter.h"
#include "services/backend/LocalBackend.h"

void UseLocalServices() {
    for (auto provider : {SignIn::Provider::GooglePlay, SignIn::Provider::GameCenter, SignIn::Provider::Facebook})
        SignIn::Use(provider, std::make_shared<LocalSignIn>(provider));
    Device::Use(std::make_shared<LocalDevice>());
    Notifications::Use(std::make_shared<LocalNotifications>());
    // Without the setting the flag counts as true; only an explicit false selects the null
    // manager.
    if (Json::Flag(Preferences::Settings(), "gameServices", true))
        IGameServicesManager::Use(std::make_shared<LocalGameServices>());
    else
        IGameServicesManager::Use(std::make_shared<GameServicesManagerNull>());
    RewardedVideo::Use(std::make_shared<LocalRewardedVideo>());
    Offerwall::Use(std::make_shared<LocalOfferwall>());
    InviteLinkService::Use(std::make_shared<LocalInviteLinks>());
    AnalyticsService::Use(std::make_shared<LocalAnalytics>());
    ExpansionFile::Use(std::make_shared<LocalExpansionFile>());
    WordFilter::Use(std::make_shared<LocalWordFilter>());
    BackendClient::Use(std::make_shared<LocalBackend>());
}

void EndLocalServices() {
    // Finish needs the backend still registered, so it comes before Use(nullptr). The cast is
    // checked, as another client may have taken its place.
    if (auto* backend = dynamic_cast<LocalBackend*>(&BackendClient::Current())) backend->Finish();
    BackendClient::Use(nullptr);  // which renews the copy of its database
}

// The cast is unchecked: it holds only while the LocalNotifications from UseLocalServices is the
// registered one.
void ShowDueReminders() { static_cast<LocalNotifications&>(Notifications::Current()).ShowDue(); }
