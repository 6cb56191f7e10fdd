#pragma once
#include <nlohmann/json_fwd.hpp>

#include "platform/AnalyticsService.h"

// One line of JSON for each event in "analytics.jsonl" of the player's data. Nothing leaves the computer.
class LocalAnalytics final : public AnalyticsService {
public:
    void CheckDependencies(Answer<Dependencies> answer) override;
    void SetCollection(bool isOn) override { _isOn = isOn; }
    void SetUserId(const std::string& id) override;
    void SetUserProperty(const std::string& name, const std::string& value) override;
    void LogEvent(const std::string& name, const std::vector<Parameter>& parameters) override;

private:
    void Write(const nlohmann::ordered_json& line);
    bool _isOn = false;
    bool _hasWritten = false;
};
