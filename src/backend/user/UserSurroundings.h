#pragma once
#include <string>

#include "backend/records/User.h"
#include "foundation/Door.h"

// What the player's account asks of the screens and managers around it.
class UserSurroundings : public Door<UserSurroundings> {
public:
    // ---- the moment ----
    virtual bool IsGameRunning() const { return false; }  // and not a tool that only reads the content
    virtual bool IsEditingPatterns() const { return false; }
    // And the backend has answered for the last one: until then a reload would lose what that has counted here.
    virtual bool IsBetweenRuns() const { return true; }
    virtual bool IsMainMenuVisible() const { return false; }  // and no level-up in front of it
    // The game is loaded and shows the levels, without a popup or a lesson in front of them.
    virtual bool IsLevelsMenuFree() const { return false; }

    // ---- consent to analytics ----
    virtual void AskForAnalyticsConsent(bool mustAsk) {}
    virtual bool IsAskingForAnalyticsConsent() const { return false; }  // until the player has answered
    virtual void UpdateAnalyticsConsent() {}                            // by what the account says, after signing in

    // ---- texts and windows ----
    virtual void InitLanguage() {}
    virtual std::string Translate(const std::string& key) const;  // empty when there is no such text
    virtual void HideWait() {}
    virtual void ShowFailure(const std::string& text);
    virtual void ShowLevelUp(const Data::User::LevelUpData& levelUp, bool canShowLinkReminder);
    virtual void ShowOneTimeOffer(const Data::Shop::ShopItemInfo& offer);  // once what is open has closed

    virtual void PostAchievement(const std::string& name);
};
