#pragma once
#include <string>

#include "backend/records/User.h"
#include "foundation/Door.h"

// What the player's account asks of the screens and managers around it.
class UserSurroundings : public Door<UserSurroundings> {
public:
    // ---- the moment ----
    virtual bool IsGameRunning() const = 0;  // and not a tool that only reads the content
    virtual bool IsEditingPatterns() const = 0;
    // And the backend has answered for the last one: until then a reload would lose what that has counted here.
    virtual bool IsBetweenRuns() const = 0;
    virtual bool IsReadyForLevelUp() const = 0;  // the menus are there, and no level-up in front of them, or due
    // The game is loaded and shows the levels, without a popup or a lesson in front of them.
    virtual bool IsLevelsMenuFree() const = 0;

    // ---- consent to analytics ----
    virtual void AskForAnalyticsConsent(bool mustAsk) = 0;
    virtual bool IsAskingForAnalyticsConsent() const = 0;  // until the player has answered
    virtual void UpdateAnalyticsConsent() = 0;             // by what the account says, after signing in

    // ---- windows ----
    virtual void InitLanguage() = 0;
    virtual void HideWait() = 0;
    virtual void ShowFailure(const std::string& text) = 0;
    virtual void ShowLevelUp(const Data::User::LevelUpData& levelUp, bool canShowLinkReminder) = 0;
    virtual void ShowOneTimeOffer(const Data::Shop::ShopItemInfo& offer) = 0;  // once what is open has closed

    virtual void PostAchievement(const std::string& name) = 0;
};
