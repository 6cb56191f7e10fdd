/*
 * Builds checked event requests, sends them, and turns each outcome into an answer or a Failure.
 * MakeEvent comes first and throws a logic_error when a call does not match the event table, so
 * such a mistake never becomes a Failure. Send then either fails at once or leaves the rest to the
 * client's two callbacks.
 */
#include "backend/request/Request.h"

#include "platform/Device.h"

using Backend::Request::Response;
RECORD(Response, void, Time)

namespace Backend::Request {

namespace {

// The backend's own reason, or else what the client has to say.
Failure FailureOf(const BackendReply& reply) {
    const JsonTree* error = reply.Error();
    if (!error) return {FailureCodes::BackendSdk_Error, reply.Text()};
    // A FAILURE member that does not read as a Failure is no error of its own: the empty catch
    // falls through, and the whole error goes out as JSON text.
    if (const JsonTree* reason = Json::Member(*error, "FAILURE")) {
        try {
            return Json::FromTree<Failure>(*reason);
        } catch (const JsonError&) {
        }
    }
    return {FailureCodes::BackendSdk_Error, Json::Write(*error)};
}

bool Fits(const JsonTree& value, AttributeKind kind) {
    switch (kind) {
        case AttributeKind::Text: return value.is_string();
        // 3 fits and 3.0 does not. A JSON boolean would not fit either, which is why ToAttribute
        // sends flags as 1 or 0.
        case AttributeKind::Integer: return value.is_number_integer();
        case AttributeKind::Object: return value.is_object();
    }
    return false;
}

}  // namespace

void Send(const BackendRequest& request, const BackendClient::Callback& onReply,
          const std::function<void(Failure)>& onFailure) {
    if (!Enabled) return onFailure({FailureCodes::Disabled, {}});
    BackendClient& client = BackendClient::Current();
    if (!client.Available())
        return onFailure({FailureCodes::NoInternetConnection, NameOf(Device::Current().Network())});
    // The callbacks are captured by copy, since the references passed to Send may be gone when the
    // reply comes.
    client.Send(
        request,
        [=](const BackendReply& reply) {
            // First, since what the reply starts may be measured by it.
            const JsonTree* data = reply.ScriptData();
            // Without script data, or with a time of 0, the server time stays as it was.
            if (const int64_t time = data ? Json::Integer(*data, "time") : 0)
                TimeHelper::SetServerTime(TimeHelper::FromMilliseconds(double(time)));
            try {
                // As throws on a reply without script data. Caught here, that ends this request as
                // a failure instead of escaping into the client.
                onReply(reply);
            } catch (const std::exception& error) {
                onFailure(Failure::FromException(error));
            }
        },
        [=](const BackendReply& reply) { onFailure(FailureOf(reply)); });
}

JsonTree ObjectToRequestDataFastButNoDictionary(const ClassInfo& type, void* record) {
    JsonTree data = {{"type", type.Name}};
    type.ForEachField(record, [&](const Field& field, void* owner) {
        // An optional is judged by what it holds, so an optional map is left out just like a plain
        // one.
        const ValueType& held = field.Type->Kind == ValueKind::Optional ? *field.Type->Element : *field.Type;
        if (field.Marks.Ignored || held.Kind == ValueKind::Map) return;
        JsonTree value = Json::ToTree(*field.Type, field.Address(owner));
        // A field whose JSON key is "type" would overwrite the class name set above.
        if (!value.is_null()) data[std::string(field.JsonKey())] = std::move(value);
    });
    return data;
}

BackendRequest MakeEvent(std::string_view key, const std::vector<JsonTree>& values) {
    const EventInfo* event = FindEvent(key);
    // An event with two attributes takes two values or none at all; one value throws.
    if (!event || (!values.empty() && values.size() != event->Attributes.size()))
        throw std::logic_error(fmt::format("the backend knows no event {} with {} attributes", key, values.size()));
    BackendRequest request = BackendRequest::Event(std::string(key));
    for (size_t i = 0; i < values.size(); ++i) {
        // Values and attributes are paired by position, so two swapped values of the same kind
        // pass the check below.
        const EventAttribute& attribute = event->Attributes[i];
        if (!Fits(values[i], attribute.Kind))
            throw std::logic_error(fmt::format("{} of {} is of another kind", attribute.Name, key));
        request.Set(std::string(attribute.Name), values[i]);
    }
    return request;
}

}  // namespace Backend::Request
