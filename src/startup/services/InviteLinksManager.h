#pragma once
#include <optional>
#include <string>

#include "foundation/Singleton.h"
#include "platform/Answer.h"

// Makes links of the player's friend code, and keeps the code of the link that opened the game until the menu takes
// it, through restarts too. It outlives all scenes.
class InviteLinksManager : public Singleton<InviteLinksManager> {
public:
    void RegisterCallbacks();
    bool HasPendingFriendCode() const;
    std::string ConsumePendingFriendCode();

    // Calls one of the two, once, in a later frame: with the link, or with what went wrong.
    void CreateFriendCodeShortLink(const std::string& friendCode, Answer<const std::string&> onLinkCreated,
                                   Answer<const std::string&> onFailed);

    // Links come from anybody: none unless it is eight letters or digits.
    static std::optional<std::string> ParseFriendCode(std::string_view urlQuery);

private:
    void OnInviteLink(const std::string& link);
};
