/*
 * Turns each analytics call into one JSON object and appends it as a line to a local file. The
 * setters and LogEvent build the object, and Write does the file work. Until SetCollection turns
 * collection on, calls are dropped and not queued.
 */
#include "services/LocalAnalytics.h"

#include "engine/data/Files.h"
#include "engine/data/Json.h"
#include "foundation/Engine.h"
#include "services/StandIn.h"

namespace {
const char* const AnalyticsFile = "analytics.jsonl";
constexpr size_t MostBytes = 4 << 20;  // kept from earlier starts
}  // namespace

void LocalAnalytics::CheckDependencies(Answer<Dependencies> answer) {
    StandIn::Answer("Analytics.CheckDependencies", [answer](const std::string* failure) {
        answer(failure ? Dependencies::Missing : Dependencies::Available);
    });
}

void LocalAnalytics::SetUserId(const std::string& id) { Write({{"user", id}}); }
void LocalAnalytics::SetUserProperty(const std::string& name, const std::string& value) {
    Write({{"property", name}, {"value", value}});
}

void LocalAnalytics::LogEvent(const std::string& name, const std::vector<Parameter>& parameters) {
    // A list, since a name may come twice.
    JsonTree list = JsonTree::array();
    for (const Parameter& parameter : parameters)
        list.push_back(
            {{parameter.Name, std::visit([](const auto& value) { return JsonTree(value); }, parameter.Value)}});
    Write({{"event", name}, {"parameters", list}});
}

void LocalAnalytics::Write(const JsonTree& line) {
    if (!_isOn) return;
    // std::exchange gives the old false only once, so the size is checked just before the first
    // write of this object. A file above 4 << 20 = 4,194,304 bytes goes then.
    if (!std::exchange(_hasWritten, true) && Files::Read(AnalyticsFile).value_or("").size() > MostBytes)
        Files::Remove(AnalyticsFile);
    Files::Append(AnalyticsFile, Json::Write(line) + "\n");
}
