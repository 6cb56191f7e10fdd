#pragma once
#include "backend/records/Records.h"
#include "backend/request/Answered.h"
#include "backend/request/BackendClient.h"
#include "backend/request/Contract.h"
#include "foundation/TimeHelper.h"

// What the game asks the backend, one namespace per feature. An operation sends nothing by itself: each
// run of the routine that it returns sends one request, and ends with one answer or one failure.
//
//   Backend::Request::Shop::BuyGoodRequest(item)
//       .Match(this, [this](const BuyGoodResponse& bought) { ... }, Popup)
//       .Run();
namespace Backend::Request {

using Data::OrderedMap;
using Data::Shared;

inline bool Enabled = true;  // off: every request fails at once

// What every answer has; each adds what it reads from the reply. Its members are found by the names of the
// fields, whatever the letter case.
struct Response {
    std::string Json;  // the whole reply
    int64_t Time = 0;  // when the backend answered, in milliseconds since 1970
    DateTime Date() const { return TimeHelper::FromMilliseconds(double(Time)); }
};

// ---- for the operations ----

// Calls one of the two: at once when nothing can be sent, else when the client has answered. What
// `onReply` throws is a failure too.
void Send(const BackendRequest& request, const BackendClient::Callback& onReply,
          const std::function<void(Failure)>& onFailure);

inline BackendRequest& Setup(BackendRequest& request, bool durable, int timeout) {
    request.IsDurable = durable;
    request.TimeLimit = timeout;
    return request;
}

// `read` makes the answer of a reply.
template <class F>
auto ToRoutine(BackendRequest request, F read) {
    Setup(request, false, BackendRequest::UsualTimeLimit);
    using T = std::invoke_result_t<F, const BackendReply&>;
    return Answered<T>([request = std::make_shared<const BackendRequest>(std::move(request)), read](auto answer) {
        Send(*request, [=](const BackendReply& reply) { answer(read(reply)); }, answer);
    });
}
inline RoutineOf<BackendReply> ToRoutine(BackendRequest request) {
    return ToRoutine(std::move(request), [](const BackendReply& reply) { return reply; });
}

template <class T>
T As(const BackendReply& reply) {
    const JsonTree* data = reply.ScriptData();
    if (!data) throw JsonError("a reply without script data");
    T response = Json::FromTree<T>(*data);
    response.Json = reply.Text();
    return response;
}

// A record as an attribute: its JSON form.
template <class T>
JsonTree ObjectToRequestData(const T& record) {
    return Json::ToTree(record);
}
// Its other form: with its name as "type", without its maps and what is absent.
JsonTree ObjectToRequestDataFastButNoDictionary(const ClassInfo& type, void* record);

template <class T>
JsonTree ToAttribute(const T& value) {
    if constexpr (std::is_integral_v<T> || std::is_enum_v<T>)
        return int64_t(value);
    else if constexpr (std::is_convertible_v<T, std::string>)
        return std::string(value);
    else
        return ObjectToRequestData(value);
}
// One value for each attribute of the event, in the order of its table; or none at all.
BackendRequest MakeEvent(std::string_view key, const std::vector<JsonTree>& values);

template <class T, class... Values>
RoutineOf<T> Ask(std::string_view event, const Values&... values) {
    return ToRoutine(MakeEvent(event, {ToAttribute(values)...}), &As<T>);
}

}  // namespace Backend::Request
