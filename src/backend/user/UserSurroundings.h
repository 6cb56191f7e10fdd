#pragma once
#include <memory>
#include <string>

#include "backend/records/User.h"

// What the player's account asks of the screens and managers around it. They hand over an implementation
// once they are there; until then nobody plays, nothing is asked, and what should be shown is logged.
class UserSurroundings {
public:
    static UserSurroundings& Current() { return *Used(); }
    static void Use(std::shared_ptr<UserSurroundings> surroundings) { Used() = std::move(surroundings); }
    virtual ~UserSurroundings() = default;

    // ---- the moment ----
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

private:
    static std::shared_ptr<UserSurroundings>& Used() {
        static auto used = std::make_shared<UserSurroundings>();
        return used;
    }
};
