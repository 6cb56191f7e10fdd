/*
 * Makes short links by storing them with their long forms in a shared file, and turns received
 * ones back for whoever listens. A link from the command line, or one left waiting by an earlier
 * start, goes through Receive to Deliver, which tries again until OnLinkReceived has a listener.
 * The waiting file is removed only after delivery, so a link outlives a start that ends too soon.
 */
#include "services/LocalInviteLinks.h"

#include "engine/core/Application.h"
#include "engine/data/Digest.h"
#include "engine/data/KeptRecord.h"
#include "foundation/Engine.h"
#include "services/StandIn.h"

namespace {

// Beside the folders of the players, who send links to each other.
std::string LinksFile() { return Files::SharedFolder() + "/links.json"; }
using Links = OrderedMap<std::string, std::string>;  // the long ones by the short ones

// A link without an entry comes back unchanged, which lets Receive take both forms.
std::string LongLink(const std::string& link) { return ReadKept<Links>(LinksFile()).ValueOr(link, link); }

const char* const WaitingLinkFile = "waiting_link.txt";

}  // namespace

LocalInviteLinks::LocalInviteLinks() {
    if (const std::string* link = Application::Option("link")) {
        KeepForNextStart(*link);  // he may leave again while it loads
        Receive(*link);
    } else if (std::optional<std::string> waiting = Files::Read(WaitingLinkFile)) {
        Receive(*waiting);
    }
}

bool LocalInviteLinks::KeepForNextStart(const std::string& link) { return Files::Write(WaitingLinkFile, link); }

void LocalInviteLinks::MakeShortLink(const Request& request, Answer<const Result&> answer) {
    StandIn::Answer("InviteLinks.MakeShortLink", [request, answer](const std::string* failure) {
        Result result;
        if (failure) {
            result.Status = *failure == "cancelled" ? Result::Outcome::Cancelled : Result::Outcome::Failed;
            result.Error = *failure;
            return answer(result);
        }
        if (request.Domain.empty()) result.Warnings = {"no domain is set: the link works on this computer only"};
        std::string code = NewIdentifier();
        if (!request.IsUnguessable) code.resize(4);
        std::string shortLink =
            fmt::format("https://{}/{}", request.Domain.empty() ? "tumblegrove.invalid" : request.Domain, code);
        // Other players write to this file too, so it is read right before the entry is added. An
        // older copy would overwrite their links.
        Links links = ReadKept<Links>(LinksFile());
        links[shortLink] = request.Link;
        // A failed write replaces the whole result, so warnings go as well and no short link is
        // given out that could not be resolved.
        if (Keep(LinksFile(), links))
            result.ShortLink = shortLink;
        else
            result = {.Status = Result::Outcome::Failed, .Error = "the link cannot be kept"};
        answer(result);
    });
}

void LocalInviteLinks::Receive(const std::string& link) { Deliver(LongLink(link)); }

// The game begins to listen only when it has loaded.
void LocalInviteLinks::Deliver(const std::string& link) {
    StandIn::Later(0, [this, link] {
        if (OnLinkReceived.IsEmpty()) return Deliver(link);
        // The waiting file may hold the short form while link is already long, so its content is
        // resolved before the two are compared.
        OnLinkReceived(link);
        // Another may have come meanwhile; that one waits on.
        if (LongLink(Files::Read(WaitingLinkFile).value_or("")) == link) Files::Remove(WaitingLinkFile);
    });
}
