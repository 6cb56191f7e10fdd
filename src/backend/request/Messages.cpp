/*
 * Ties handlers to the messages that the backend sends unasked, and names the fields of the
 * records they carry.
 */
#include "backend/request/Messages.h"

#include <algorithm>

#include "backend/request/Contract.h"

using namespace Backend;

RECORD(GainXP, void, Amount, Total, Reason)
RECORD(ProgressObjective, void, Id, Progress)
RECORD(ReduceShopEquipment, void, Index, Left)
RECORD(Backend::ChallengeID, void, challengeID)

void Backend::OnMessage(std::string_view code, Ref<Object> owner, std::function<void(const JsonTree&)> handle) {
    // A misspelled code would never match a message, so it throws here, at registration. The
    // table's own entry is captured, not the caller's view, which may end sooner.
    auto known = std::ranges::find(MessageCodes(), code);
    if (known == MessageCodes().end()) throw std::logic_error("the backend sends no message " + std::string(code));
    BackendClient::Current().OnScriptMessage.Add(
        owner, [wanted = *known, handle](const std::string& sent, const JsonTree& data) {
            if (sent == wanted) handle(data);
        });
}
