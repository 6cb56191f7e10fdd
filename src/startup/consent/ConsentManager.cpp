#include "startup/consent/ConsentManager.h"

#include "backend/request/UserRequests.h"
#include "backend/user/UserManager.h"
#include "startup/analytics/GameAnalytics.h"

COMPONENT(ConsentManager, Component, ShouldRequestAnalyticsConsent)

using Backend::Request::User::ConsentSetResponse;
using Backend::Request::User::UpdateConsent;

Consent ConsentManager::Analytics() {
    return UserManager::Instance() ? UserManager::Instance()->User->Server->ConsentAnalytics : Consent::Unspecified;
}

Consent ConsentManager::Ads() {
    return UserManager::Instance() ? UserManager::Instance()->User->Server->ConsentAds : Consent::Unspecified;
}

// Who has answered before a sign-in that failed is not asked again at the next try.
void ConsentManager::AskForAnalyticsConsent(bool mustAsk) {
    ShouldRequestAnalyticsConsent = mustAsk && !_shouldUpdateUserAnalyticsConsent;
}

void ConsentManager::SaveConsentAnalytics(Consent consent) {
    ShouldRequestAnalyticsConsent = false;
    bool isSignedIn = UserManager::BackendIsAuthenticated();
    // A refusal does not wait for the backend.
    if (!isSignedIn || consent == Consent::Rejected)
        GameAnalytics::EnableAnalyticsCollection(consent == Consent::Accepted);
    if (isSignedIn)
        SendAnalyticsConsent(consent);
    else
        KeepForNextSignIn(consent);
}

void ConsentManager::UpdateAnalyticsConsent() {
    if (_shouldUpdateUserAnalyticsConsent)
        SaveConsentAnalytics(_localAnalyticsConsent);
    else
        GameAnalytics::EnableAnalyticsCollection(Analytics() == Consent::Accepted);
}

void ConsentManager::SendAnalyticsConsent(Consent consent) {
    _shouldUpdateUserAnalyticsConsent = false;
    UpdateConsent(consent, Ads())
        .Run(
            this,
            [](const ConsentSetResponse& stored) {
                GameAnalytics::EnableAnalyticsCollection(stored.Analytics == Consent::Accepted);
                UserManager::Instance()->User->Server->ConsentAnalytics = stored.Analytics;
                UserManager::Instance()->SaveLocal();
            },
            [this, consent](const Failure& failure) {
                Log::Warning("The consent to analytics is not stored: {}", failure.Message);
                KeepForNextSignIn(consent);
            });
}

void ConsentManager::KeepForNextSignIn(Consent consent) {
    _localAnalyticsConsent = consent;
    _shouldUpdateUserAnalyticsConsent = true;
}

void ConsentManager::SaveConsentAds(Consent consent) {
    UpdateConsent(Analytics(), consent)
        .Run(
            this,
            [](const ConsentSetResponse& stored) {
                UserManager::Instance()->User->Server->ConsentAds = stored.Ads;
                UserManager::Instance()->SaveLocal();
            },
            [](const Failure& failure) { Log::Warning("The consent to ads is not stored: {}", failure.Message); });
}
