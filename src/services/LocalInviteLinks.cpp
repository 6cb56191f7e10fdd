#include "services/LocalInviteLinks.h"

#include "engine/core/Application.h"
#include "engine/core/Log.h"
#include "engine/data/Digest.h"
#include "engine/data/Files.h"
#include "engine/data/Json.h"
#include "foundation/Engine.h"
#include "services/StandIn.h"

namespace {

// Beside the folders of the players, who send links to each other.
std::string FileName() { return Files::SharedFolder() + "/links.json"; }

JsonTree ReadLinks() {
    std::optional<std::string> text = Files::Read(FileName());
    try {
        if (text) return Json::Parse(*text, FileName());
    } catch (const std::runtime_error& error) {
        Log::Error("{}", error.what());
        Files::SetAside(FileName());
    }
    return JsonTree::object();
}

}  // namespace

LocalInviteLinks::LocalInviteLinks() {
    if (const std::string* link = Application::Option("link")) Receive(*link);
}

void LocalInviteLinks::MakeShortLink(const Request& request, Answer<const Result&> answer) {
    StandIn::Answer("InviteLinks.MakeShortLink", [request, answer](const std::string* failure) {
        Result result;
        if (failure) {
            result.Status = Result::Outcome::Failed;
            result.Error = *failure;
            return answer(result);
        }
        std::string code = NewIdentifier();
        if (!request.IsUnguessable) code.resize(4);
        result.ShortLink = fmt::format("https://{}/{}", request.Domain.empty() ? "vazi.invalid" : request.Domain, code);
        JsonTree links = ReadLinks();
        links[result.ShortLink] = request.Link;
        Files::Write(FileName(), Json::Write(links, true));
        answer(result);
    });
}

void LocalInviteLinks::Receive(const std::string& link) { Deliver(Json::Text(ReadLinks(), link, link)); }

// The game begins to listen only when it has loaded.
void LocalInviteLinks::Deliver(const std::string& link) {
    StandIn::Later(0, [this, link] {
        if (OnLinkReceived.IsEmpty()) Deliver(link);
        else OnLinkReceived(link);
    });
}
