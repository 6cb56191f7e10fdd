#pragma once
#include "platform/InviteLinkService.h"

// Short links that work between the players of this computer. One is opened with `--link ADDRESS`.
// Told to fail with the message "cancelled", the request ends as cancelled.
class LocalInviteLinks final : public InviteLinkService {
public:
    static bool KeepForNextStart(const std::string& link);  // of the game, if this one does not take it

    LocalInviteLinks();
    void MakeShortLink(const Request& request, Answer<const Result&> answer) override;
    void Receive(const std::string& link);  // short or long

private:
    void Deliver(const std::string& link);
};
