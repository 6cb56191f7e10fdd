#include "startup/consent/ConsentManager.h"

#include "backend/request/UserRequests.h"
#include "backend/user/UserManager.h"
#include "startup/analytics/GameAnalytics.h"

COMPONENT(ConsentManager, Component, ShouldRequestAnalyticsConsent)

using Backend::Request::User::ConsentSetResponse;
using Backend::Request::User::UpdateConsent;

namespace {

// It is kept with his record, so that it outlives the program and holds for nobody else.
Consent& UnsentAnswer() { return UserManager::Instance()->User->LocalSettings.UnsentAnalyticsConsent; }

}  // namespace

Consent ConsentManager::Analytics() {
    if (!UserManager::Instance()) return Consent::Unspecified;
    const bool isUnsent = UnsentAnswer() != Consent::Unspecified;
    return isUnsent ? UnsentAnswer() : UserManager::Instance()->User->Server->ConsentAnalytics;
}

Consent ConsentManager::Ads() {
    return UserManager::Instance() ? UserManager::Instance()->User->Server->ConsentAds : Consent::Unspecified;
}

// Who has answered before a sign-in that failed is not asked again at the next try.
void ConsentManager::AskForAnalyticsConsent(bool mustAsk) {
    ShouldRequestAnalyticsConsent = mustAsk && UnsentAnswer() == Consent::Unspecified;
}

void ConsentManager::SaveConsentAnalytics(Consent consent) {
    ShouldRequestAnalyticsConsent = false;
    UnsentAnswer() = consent;
    // Before there is an account, nothing is kept: the next start offers a new game or a recovery again.
    if (!UserManager::Instance()->User->BackendPlayerID.empty()) UserManager::Instance()->SaveLocal();
    bool isSignedIn = UserManager::BackendIsAuthenticated();
    // A refusal does not wait for the backend.
    if (!isSignedIn || consent == Consent::Rejected)
        GameAnalytics::EnableAnalyticsCollection(consent == Consent::Accepted);
    if (isSignedIn) SendAnalyticsConsent(consent);
}

void ConsentManager::UpdateAnalyticsConsent() {
    if (UnsentAnswer() != Consent::Unspecified)
        SaveConsentAnalytics(UnsentAnswer());
    else
        GameAnalytics::EnableAnalyticsCollection(Analytics() == Consent::Accepted);
}

void ConsentManager::SendAnalyticsConsent(Consent consent) {
    UpdateConsent(consent, Ads())
        .Run(
            this,
            [consent](const ConsentSetResponse& stored) {
                if (UnsentAnswer() != consent) return;  // there is a newer one, or another player
                UnsentAnswer() = Consent::Unspecified;
                GameAnalytics::EnableAnalyticsCollection(stored.Analytics == Consent::Accepted);
                UserManager::Instance()->User->Server->ConsentAnalytics = stored.Analytics;
                UserManager::Instance()->SaveLocal();
            },
            [](const Failure& failure) {
                Log::Warning("The consent to analytics is not stored: {}", failure.Message);
            });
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
