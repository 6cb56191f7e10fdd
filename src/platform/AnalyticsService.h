#pragma once
#include <string>
#include <variant>
#include <vector>

#include "platform/Answer.h"
#include "platform/Service.h"

// Collects what players do, as far as they agreed.
class AnalyticsService : public Service<AnalyticsService> {
public:
    struct Parameter {
        std::string Name;
        std::variant<std::string, int64_t, double> Value;
    };
    enum class Dependencies { Available, Missing, Outdated, Disabled, Unknown };

    virtual ~AnalyticsService() = default;
    virtual void CheckDependencies(Answer<Dependencies> answer) = 0;
    virtual void SetCollection(bool isOn) = 0;  // off: events and properties are dropped
    virtual void SetUserId(const std::string& id) = 0;
    virtual void SetUserProperty(const std::string& name, const std::string& value) = 0;
    virtual void LogEvent(const std::string& name, const std::vector<Parameter>& parameters) = 0;  // in this order
};
