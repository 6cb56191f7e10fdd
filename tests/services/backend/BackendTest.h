#pragma once
#include <set>

#include <gmock/gmock.h>

#include "engine/core/Time.h"
#include "backend/records/Cheats.h"
#include "backend/request/Contract.h"
#include "services/LocalWordFilter.h"
#include "services/backend/Server.h"
#include "simulation/ghosts/VaziPlaybackDataConverter.h"
#include "support/GameContent.h"
#include "support/TemporaryFolder.h"

using engine::Json;
using engine::JsonTree;

// One program that talks to the backend, in texts as the game does.
class Program {
public:
    using Kind = BackendRequest::Kind;

    explicit Program(const std::string& file, std::shared_ptr<const host::Content> content)
        : Backend({file, 0, true}, std::move(content)) {}

    host::Server Backend;
    std::string Player;

    // The whole reply. He agrees to any price, unless the test names one.
    JsonTree Send(Kind kind, const std::string& event, JsonTree data) {
        const Backend::EventInfo* info = Backend::FindEvent(event);
        if (info && !info->Attributes.empty() && info->Attributes.back().Name == "price") data.emplace("price", 10'000);
        return Json::Parse(Backend.Answer(kind, event, Json::Write(data)));
    }
    void SignUp(const std::string& name) {
        JsonTree details = {{"userName", name}, {"password", "secret"}, {"displayName", name}};
        Player = Send(Kind::Registration, "", details).value("userId", "");
        Send(Kind::Authentication, "", details);
    }
    // What the event answers; an error fails the test.
    JsonTree Ask(const std::string& event, const JsonTree& data = JsonTree::object()) {
        JsonTree reply = Send(Kind::Event, event, data);
        EXPECT_FALSE(reply.contains("error")) << event << ": " << reply.dump();
        return reply.contains("scriptData") ? reply["scriptData"] : JsonTree::object();
    }
    // The code of the refusal; 0 when it was answered, 101 for an error without a code.
    int Refusal(const std::string& event, const JsonTree& data = JsonTree::object()) {
        JsonTree reply = Send(Kind::Event, event, data);
        if (!reply.contains("error")) return 0;
        return reply["error"].contains("FAILURE") ? reply["error"]["FAILURE"]["code"].get<int>() : 101;
    }
    JsonTree Record() { return Ask("User_GetServerData")["data"]; }
    std::vector<std::string> Messages() {
        std::vector<std::string> codes;
        for (const auto& message : Backend.TakeMessages()) codes.push_back(message.Code);
        return codes;
    }
    void Cheat(Data::Cheat::CheatType type, const JsonTree& data = JsonTree::object()) {
        Ask("Cheats", {{"cheatType", int(type)}, {"cheatData", data}});
    }
    // All that the database holds, but for the clock.
    std::string Everything() {
        Backend.Settle();
        host::Store& database = Backend.Home().Database;
        static std::set<std::string> questions;  // the store keeps pointers to them
        std::string all;
        for (const host::Store::Row& table :
             database.Select("SELECT name FROM sqlite_master WHERE type = 'table' AND name <> 'meta'")) {
            std::string columns =
                database.First("SELECT group_concat(name) FROM pragma_table_info(?)", table.Text(0))->Text(0);
            const std::string& question =
                *questions.insert("SELECT json_array(" + columns + ") FROM " + table.Text(0)).first;
            for (const host::Store::Row& row : database.Select(question.c_str())) all += row.Text(0) + "\n";
        }
        return all;
    }
    // On the first shelf for items, as many as asked for.
    JsonTree OfferedItem(int amount = 1) {
        JsonTree offer = Ask("Shop_GetUserData")["userShopData"]["shopEquipment"]["0"];
        return {{"index", 0}, {"equipmentID", offer["id"]}, {"amount", amount}};
    }
    JsonTree OfferedSkin() { return {{"skinID", Ask("Shop_GetUserData")["currentSkinID"]}}; }
    // A run of so many units in so many seconds.
    JsonTree Begin(const std::string& level, const JsonTree& more = JsonTree::object()) {
        JsonTree start = {
            {"levelID", level}, {"torvekSkin", 1001}, {"lunsaSkin", 2001}, {"clientVersion", Backend::ClientVersion}};
        start.update(more);
        return Ask("Level_Begin", {{"startLevelData", start}});
    }
    JsonTree End(const JsonTree& begun, double distance, double seconds, const JsonTree& more = JsonTree::object()) {
        JsonTree end = {{"sessionID", begun["sessionID"]},
                        {"distance", distance},
                        {"time", int64_t(seconds * 1000)},
                        {"advanceObjectives", true}};
        end.update(more);
        return Ask("Level_End", {{"endLevelData", end}});
    }
    // The running event of a kind: 0 daily, 1 weekly.
    JsonTree Event(int type) {
        JsonTree events = Ask("Event_GetCurrent")["data"];
        return events[events[0]["type"] == type ? 0 : 1];
    }
    JsonTree Enter(const JsonTree& event, double distance = 4000) {
        return End(Begin(event["levelGUID"], {{"eventID", event["id"]}}), distance, 30, {{"eventSuccess", true}});
    }
};

inline std::string BoardOf(const JsonTree& event) {
    return (event["mode"] == 2 ? "RACE_EVENT.eventID." : "TIMED_EVENT.eventID.") + event["id"].get<std::string>();
}

// The shortest run that can be recorded: one moment.
inline const std::string Recording = VaziPlaybackDataConverter::WriteJson({.Snapshots = {{.Time = 1}}});

// A backend of its own, with the game's content and a clock that stands still.
class BackendTest : public testing::Test {
protected:
    BackendTest() {
        UseGameContent();
        engine::Clock::Replace(_clock);
        engine::Random::Seed(1);
        WordFilter::Use(std::make_shared<LocalWordFilter>());
        Content = host::Content::Shipped();
        Ada = Start();
        Ada->SignUp("ada");
    }
    ~BackendTest() override {
        Ada.reset();  // before its folder
        engine::Clock::Replace(nullptr);
        engine::Resources::SetRoots({});
    }
    std::unique_ptr<Program> Start() { return std::make_unique<Program>(File(), Content); }
    std::string File() const { return _folder.Path + "/backend.db"; }
    void Wait(int64_t milliseconds) { _clock->Nanoseconds += milliseconds * 1'000'000; }
    std::string LevelId(const std::string& name) const {
        for (const host::ListedLevel& level : Content->Levels)
            if (level.Name == name) return level.GUID;
        return "";
    }

    std::shared_ptr<const host::Content> Content;
    std::unique_ptr<Program> Ada;

private:
    TemporaryFolder _folder;
    std::shared_ptr<engine::ManualClock> _clock = std::make_shared<engine::ManualClock>();
};
