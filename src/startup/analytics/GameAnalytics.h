#pragma once
#include <string>
#include <vector>

#include "backend/records/Cheats.h"
#include "backend/user/Currencies.h"
#include "platform/Analytics.h"

// The rest of the catalogue: what only the start-up and its services tell.
namespace GameAnalytics {

bool IsInitialized();
void EnableAnalyticsCollection(bool enable);

// ---- events ----
void LoadingStep(const std::string& step);
void LoadingStepError(const std::string& step, const std::string& error, const std::string& message);
void AdClick(Data::AdBoost::AdContext context);
void XPUpdate(int amount, const std::string& reason);
void CurrencyUpdate(CurrencyType currency, int delta, CurrencyUpdateReason reason);
void PlayerLevelUp();

// ---- what is known of the player ----
void SetUserId(const std::string& id);
void SetUserProperty(const std::string& name, const std::string& value);
void InitializeUserProperties();
void SetUserLevel();
void UpdatePlayerCurrencyBalances();
void AddLinkedServices(const std::vector<int>& services);

}  // namespace GameAnalytics
