#pragma once
#include <memory>
#include <string>
#include <vector>

#include "foundation/Singleton.h"

// Somebody who takes the game's events. He collects the parameters of one between ClearParameters and LogEvent.
class IAnalyticsProvider {
public:
    virtual ~IAnalyticsProvider() = default;
    virtual void Init() = 0;
    virtual void EnableDataCollection(bool enable) = 0;
    virtual void SetUserProperty(const std::string& name, const std::string& value) = 0;
    virtual void SetUserId(const std::string& id) = 0;
    virtual void LogEvent(const std::string& analyticsEvent) = 0;
    virtual void ClearParameters() = 0;
    virtual void AddParameter(const std::string& param, const std::string& value) = 0;
    virtual void AddParameter(const std::string& param, int value) = 0;
    virtual void AddParameter(const std::string& param, float value) = 0;
    virtual void AddParameter(const std::string& param, bool value) = 0;
};

// Builds one event at a time and hands it to all providers. What the events are stands in GameAnalytics. It
// outlives all scenes.
class Analytics : public Singleton<Analytics> {
public:
    bool IsInitialized() const { return _isInitialized; }  // the service is ready
    void CheckService();                                   // whether it is

    void RegisterProvider(std::unique_ptr<IAnalyticsProvider> provider) { _providers.push_back(std::move(provider)); }
    void EnableDataCollection(bool enable);
    void ProvidersSetUserId(const std::string& id);
    void ProvidersSetUserProperty(const std::string& name, const std::string& value);

    void BeginEvent(std::string_view category, std::string_view action);
    void AddParameter(const std::string& param, const std::string& value);  // an empty one is left out
    template <class T>
        requires std::is_arithmetic_v<T>
    void AddParameter(const std::string& param, T value) {
        for (auto& provider : _providers) provider->AddParameter(param, value);
    }
    void EndEvent();
    void SendEvent(std::string_view category, std::string_view action);  // one without parameters

    void OnWake() override;
    void OnStart() override;

private:
    void RegisterProviders();
    void InitProviders();
    void ListenToAccount();

    std::vector<std::unique_ptr<IAnalyticsProvider>> _providers;
    std::string _eventName;  // of the one under construction
    bool _isInitialized = false;
};
