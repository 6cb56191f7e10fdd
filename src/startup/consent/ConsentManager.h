#pragma once
#include "backend/records/User.h"
#include "foundation/Singleton.h"

// What the player allows analytics and ads. Both answers are kept in his record at the backend; analytics follows
// at once. It outlives all scenes.
class ConsentManager : public Singleton<ConsentManager> {
public:
    bool ShouldRequestAnalyticsConsent = false;  // signing in waits until it is answered

    static Consent Analytics();
    static Consent Ads();

    void AskForAnalyticsConsent(bool mustAsk);
    void SaveConsentAnalytics(Consent consent);
    void SaveConsentAds(Consent consent);
    void UpdateAnalyticsConsent();  // after each sign-in

private:
    void SendAnalyticsConsent(Consent consent);
};
