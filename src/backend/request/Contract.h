#pragma once
#include <span>
#include <string_view>
#include <vector>

// What client and backend have agreed on besides the records: the events that can be asked for, the
// messages that come unasked, and the texts that the client looks for in errors.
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
std::span<const EventInfo> Events();  // by key, ascending
const EventInfo* FindEvent(std::string_view key);

std::span<const std::string_view> MessageCodes();

// Inside the error text of a sign-in or a connect request.
constexpr std::string_view UnknownUserName = "UNRECOGNISED";
constexpr std::string_view IdentityOfAnotherPlayer = "ACCOUNT_SWITCH";
constexpr std::string_view IdentityOfNobody = "PLAYER_NOT_CREATED";

}  // namespace Backend
