#pragma once
#include <span>
#include <string>
#include <string_view>
#include <vector>

// What client and backend have agreed on besides the records: the events that can be asked for, the
// messages that come unasked, the names of boards and ghosts, and the texts that the client looks for in errors.
namespace Backend {

constexpr int ClientVersion = 160;

enum class AttributeKind { Text, Integer, Object };
struct EventAttribute {
    std::string_view Name;
    AttributeKind Kind;
};
struct EventInfo {
    std::string_view Key;
    std::vector<EventAttribute> Attributes;
};
std::span<const EventInfo> Events();
const EventInfo* FindEvent(std::string_view key);

std::span<const std::string_view> MessageCodes();

// Each level and each event has a board. New high scores of levels come under one name for all of them.
constexpr std::string_view LevelBoards = "LEVELS";
std::string LevelBoard(const std::string& level);
std::string RaceBoard(const std::string& event);
std::string TimedBoard(const std::string& event);
std::string EventGhost(const std::string& event, const std::string& player);  // of his run on the event's board

// Inside the error text of a sign-in or a connect request.
constexpr std::string_view UnknownUserName = "UNRECOGNISED";
constexpr std::string_view IdentityOfAnotherPlayer = "ACCOUNT_SWITCH";
constexpr std::string_view IdentityOfNobody = "PLAYER_NOT_CREATED";
// Inside that of any request without a reply in time.
constexpr std::string_view NoReplyInTime = "timeout";

}  // namespace Backend
