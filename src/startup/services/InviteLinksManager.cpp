/*
 * Handles friend codes in both directions. A link that comes in is cut down to its query and
 * searched for a code, which goes into the preferences until it is consumed. On the way out, a
 * code is wrapped in a long link and the link service is asked for a short one. Links are heard of
 * only after RegisterCallbacks.
 */
#include "startup/services/InviteLinksManager.h"

#include <algorithm>

#include "engine/data/Preferences.h"
#include "foundation/TextHelper.h"
#include "platform/InviteLinkService.h"

COMPONENT(InviteLinksManager, Component, HasPendingFriendCode)

namespace {
constexpr std::string_view FriendCodeKey = "friendCode=";
constexpr size_t FriendCodeLength = 8;
const std::string PendingCodeKey = "PendingFriendCode";
}  // namespace

// ---- receiving ----

void InviteLinksManager::RegisterCallbacks() {
    auto& received = InviteLinkService::Current().OnLinkReceived;
    received.RemoveAll(this);  // every try of the loading flow comes here
    received.Add(this, &InviteLinksManager::OnInviteLink);
}

void InviteLinksManager::OnInviteLink(const std::string& link) {
    std::string_view address = std::string_view(link).substr(0, link.find('#'));
    // Without a question mark, find gives npos, and the start is limited to the size because
    // substr throws beyond it; the query is then empty. From "friend?friendCode=AB12CD34#top"
    // there remains "?friendCode=AB12CD34".
    std::string_view query = address.substr(std::min(address.find('?'), address.size()));
    // A link without a valid code stores an empty text, which also replaces a code still pending
    // from an earlier link.
    Preferences::SetText(PendingCodeKey, ParseFriendCode(query).value_or(""));
}

bool InviteLinksManager::HasPendingFriendCode() const { return !Preferences::Text(PendingCodeKey).empty(); }

std::string InviteLinksManager::ConsumePendingFriendCode() {
    std::string code = Preferences::Text(PendingCodeKey);
    // The code is removed as it is read, so it is handed out only once.
    Preferences::Remove(PendingCodeKey);
    return code;
}

std::optional<std::string> InviteLinksManager::ParseFriendCode(std::string_view urlQuery) {
    // If the key occurs more than once, the last one counts.
    size_t key = urlQuery.rfind(FriendCodeKey);
    if (key == urlQuery.npos) return {};
    // Only the eight characters after the key are looked at, and what follows them is ignored.
    // "friendCode=AB12CD34&x=1" gives AB12CD34, while "friendCode=AB12" is too short and gives
    // none.
    std::string_view code = urlQuery.substr(key + FriendCodeKey.size(), FriendCodeLength);
    if (code.size() < FriendCodeLength || !std::ranges::all_of(code, IsLetterOrDigit)) return {};
    return std::string(code);
}

// ---- making ----

void InviteLinksManager::CreateFriendCodeShortLink(const std::string& friendCode,
                                                   Answer<const std::string&> onLinkCreated,
                                                   Answer<const std::string&> onFailed) {
    using Outcome = InviteLinkService::Result::Outcome;
    std::string domain = Preferences::Setting("inviteLinkDomain");
    InviteLinkService::Request request{
        .Link = fmt::format("https://{}/friend?efr=1&friendCode={}", domain, PercentEncoded(friendCode)),
        .Domain = domain,
        .Package = Preferences::Setting("package"),
        .IsUnguessable = true};
    // The two answers are captured as copies, because the result comes after this method has
    // returned.
    InviteLinkService::Current().MakeShortLink(request, [=](const InviteLinkService::Result& result) {
        if (result.Status == Outcome::Cancelled) return onFailed("The request for a short link was cancelled.");
        if (result.Status == Outcome::Failed) return onFailed(result.Error);
        onLinkCreated(result.ShortLink);
        for (const std::string& warning : result.Warnings) Log::Warning("Invite link: {}", warning);
    });
}
