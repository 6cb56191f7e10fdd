#pragma once
#include <string>
#include <vector>

#include "engine/core/Notice.h"
#include "platform/Answer.h"
#include "platform/Service.h"

// Makes short links that open the game, and tells of the link that opened it.
class InviteLinkService : public Service<InviteLinkService> {
public:
    struct Request {
        std::string Link;     // the long one
        std::string Domain;   // of the short one
        std::string Package;  // the game, for the stores
        bool IsUnguessable = true;
    };
    struct Result {
        enum class Outcome { Made, Failed, Cancelled } Status = Outcome::Made;
        std::string ShortLink;
        std::string Error;
        std::vector<std::string> Warnings;
    };

    virtual ~InviteLinkService() = default;
    virtual void MakeShortLink(const Request& request, Answer<const Result&> answer) = 0;
    engine::Notice<const std::string& /*link*/> OnLinkReceived;  // the long one
};
