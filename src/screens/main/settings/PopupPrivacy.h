#pragma once
#include "backend/records/User.h"
#include "presentation/windows/PopupBase.h"

class ConsentManager;

// Shows the player's two consents, each of which he changes in its own dialog, and leads to the privacy policy.
class PopupPrivacy : public PopupBase {
public:
    Ref<::Toggle> ToggleAnalytics, ToggleAds;

    void UpdateToggles();
    void OnAnalyticsClicked();
    void OnAdsClicked();
    void OnContactUsClicked();
    void OnPrivacyPolicyClicked();  // the page of the setting "privacyPolicy"

    void OnFrame() override { UpdateToggles(); }  // an answer counts once the backend has it

protected:
    void OnShow() override;

private:
    void Ask(const std::string& message, const std::string& question, Consent current,
             void (ConsentManager::*save)(Consent));
};
