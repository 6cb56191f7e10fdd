/*
 * Passes the game's analytics calls on to a list of providers and ties account and currency
 * signals to the functions in GameAnalytics. Providers are registered on waking and initialized on
 * start, and the signals are connected after that. An event is built between BeginEvent and
 * EndEvent: its name is kept here while the providers gather its parameters, so only one event can
 * be under construction at a time.
 */
#include "startup/analytics/AnalyticsDispatcher.h"

#include "backend/request/UserRequests.h"
#include "backend/user/Currencies.h"
#include "backend/user/UserManager.h"
#include "platform/AnalyticsService.h"
#include "startup/analytics/GameAnalytics.h"
#include "startup/consent/ConsentManager.h"

COMPONENT(Analytics, Component, IsInitialized)
ENUMERATION(AnalyticsService::Dependencies, Available, Missing, Outdated, Disabled, Unknown)

namespace {

// Passes everything on to the analytics service, whose own switch decides what is kept.
class ServiceAnalyticsProvider final : public IAnalyticsProvider {
public:
    // An unanswered question counts like a refusal here: only Accepted turns collection on.
    void Init() override { EnableDataCollection(ConsentManager::Analytics() == Consent::Accepted); }
    void EnableDataCollection(bool enable) override { AnalyticsService::Current().SetCollection(enable); }
    void SetUserId(const std::string& id) override { AnalyticsService::Current().SetUserId(id); }
    void SetUserProperty(const std::string& name, const std::string& value) override {
        AnalyticsService::Current().SetUserProperty(name, value);
    }

    void ClearParameters() override { _parameters.clear(); }
    void AddParameter(const std::string& param, const std::string& value) override {
        _parameters.push_back({param, value});
    }
    void AddParameter(const std::string& param, int value) override { _parameters.push_back({param, int64_t(value)}); }
    void AddParameter(const std::string& param, float value) override { _parameters.push_back({param, double(value)}); }
    void AddParameter(const std::string& param, bool value) override {
        _parameters.push_back({param, value ? "True" : "False"});
    }
    // Leaves the parameters in place; they go when the next BeginEvent clears them.
    void LogEvent(const std::string& analyticsEvent) override {
        AnalyticsService::Current().LogEvent(analyticsEvent, _parameters);
    }

private:
    std::vector<AnalyticsService::Parameter> _parameters;
};

}  // namespace

// Registration has to come before OnStart, because InitProviders goes through the list once. A
// provider added later would receive events without its Init.
void Analytics::OnWake() {
    Singleton::OnWake();
    RegisterProviders();
}

void Analytics::RegisterProviders() { RegisterProvider(std::make_unique<ServiceAnalyticsProvider>()); }

void Analytics::InitProviders() {
    for (auto& provider : _providers) provider->Init();
}

void Analytics::OnStart() {
    InitProviders();
    ListenToAccount();
    CheckService();
}

void Analytics::CheckService() {
    auto onChecked = [this](AnalyticsService::Dependencies status) {
        // The answer comes through a callback, so IsInitialized() stays false until it has run.
        // Building and sending events does not wait for this flag.
        _isInitialized = status == AnalyticsService::Dependencies::Available;
        if (!_isInitialized) Log::Error("Analytics cannot start; its dependencies are: {}", NameOf(status));
    };
    AnalyticsService::Current().CheckDependencies({this, onChecked});
}

void Analytics::ListenToAccount() {
    UserManager* users = UserManager::Instance();
    // Without a user manager the currency signal below stays unconnected too.
    if (!users) return;
    users->OnRegistered.Add(this, GameAnalytics::InitializeUserProperties);
    // Reads the user when the signal fires, not when the handler is added, so the id is that of
    // whoever has just signed in.
    users->OnSignedIn.Add(this, [users] { GameAnalytics::SetUserId(users->User->BackendPlayerID); });
    users->OnServicesChanged.Add(this, [users] { GameAnalytics::AddLinkedServices(users->User->Services); });
    users->OnXPGained.Add(this, GameAnalytics::XPUpdate);
    users->OnLevelUp.Add(this, [](const UserManager::LevelUpResponse&, int, int) {
        // The property goes first, so that it already holds the new level when the level-up event
        // is sent.
        GameAnalytics::SetUserLevel();
        GameAnalytics::PlayerLevelUp();
    });
    Currencies::OnCurrencyUpdate.Add(this, GameAnalytics::CurrencyUpdate);
}

// ---- the player ----

void Analytics::EnableDataCollection(bool enable) {
    for (auto& provider : _providers) provider->EnableDataCollection(enable);
}

void Analytics::ProvidersSetUserId(const std::string& id) {
    for (auto& provider : _providers) provider->SetUserId(id);
}

void Analytics::ProvidersSetUserProperty(const std::string& name, const std::string& value) {
    for (auto& provider : _providers) provider->SetUserProperty(name, value);
}

// ---- an event ----

void Analytics::BeginEvent(std::string_view category, std::string_view action) {
    // "Skin" with "Unlock" gives "Skin_Unlock"; "BuyInShop" with an empty action stays
    // "BuyInShop", without a trailing underscore.
    _eventName = action.empty() ? std::string(category) : fmt::format("{}_{}", category, action);
    for (auto& provider : _providers) provider->ClearParameters();
}

void Analytics::AddParameter(const std::string& param, const std::string& value) {
    // Only text is filtered: a number of 0 goes through the template overload and is sent.
    if (value.empty()) return;
    for (auto& provider : _providers) provider->AddParameter(param, value);
}

void Analytics::EndEvent() {
    for (auto& provider : _providers) provider->LogEvent(_eventName);
}

void Analytics::SendEvent(std::string_view category, std::string_view action) {
    BeginEvent(category, action);
    EndEvent();
}
