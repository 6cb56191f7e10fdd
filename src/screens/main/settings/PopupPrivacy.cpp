/*
 * Two consent switches mirror what ConsentManager holds and do not decide anything themselves. A
 * click opens the consent dialog through Ask, the answer goes to a save method of ConsentManager,
 * and UpdateToggles picks up the new state on a later frame. The other two buttons begin a support
 * mail that carries the advertising id and open the privacy policy page.
 */
#include "screens/main/settings/PopupPrivacy.h"

#include "engine/data/Preferences.h"
#include "platform/Device.h"
#include "screens/UIPopupContainer.h"
#include "screens/main/PopupConsent.h"
#include "screens/main/settings/SupportMail.h"
#include "startup/consent/ConsentManager.h"

COMPONENT(PopupPrivacy, PopupBase, ToggleAnalytics, ToggleAds, OnAnalyticsClicked, OnAdsClicked, OnContactUsClicked,
          OnPrivacyPolicyClicked)

void PopupPrivacy::OnShow() {
    UpdateToggles();
    PopupBase::OnShow();
}

// Anything but Accepted counts as off, so a consent that was not yet asked for looks like a
// declined one.
void PopupPrivacy::UpdateToggles() {
    ToggleAnalytics->SetCheckedSilently(ConsentManager::Analytics() == Consent::Accepted);
    ToggleAds->SetCheckedSilently(ConsentManager::Ads() == Consent::Accepted);
}

void PopupPrivacy::OnAnalyticsClicked() {
    Ask("Consent_Analytics_Description", "Consent_Analytics_Question", ConsentManager::Analytics(),
        &ConsentManager::SaveConsentAnalytics);
}

void PopupPrivacy::OnAdsClicked() {
    Ask("Consent_Ads_Description", "Consent_Ads_Question", ConsentManager::Ads(), &ConsentManager::SaveConsentAds);
}

// Both consents share this path; the member pointer says which of them the answer is saved to. The
// callback captures that pointer alone, so it does not depend on this popup when the answer comes.
void PopupPrivacy::Ask(const std::string& message, const std::string& question, Consent current,
                       void (ConsentManager::*save)(Consent)) {
    if (!IsVisible()) return;  // a switch can still be hit while the popup closes
    UIPopupContainer::MakeWay(this).PopupConsent->Show(
        message, question, current, [save](Consent answer) { (ConsentManager::Instance()->*save)(answer); });
}

void PopupPrivacy::OnContactUsClicked() {
    const std::string id = Device::Current().AdvertisingId();
    ComposeSupportMail("Vemmick: Tumblegrove: Privacy Request", "\nIDFA: " + (id.empty() ? "unknown" : id));
}

void PopupPrivacy::OnPrivacyPolicyClicked() {
    Device::Current().OpenAddress(Preferences::Setting("privacyPolicy", "https://tumblegrove.invalid/privacy"));
}
