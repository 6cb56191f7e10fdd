/*
 * Turns a caught exception into a code and message that can be stored as a record.
 */
#include "foundation/Failure.h"

#include <system_error>

#include "engine/data/Json.h"

RECORD(Failure, void, (Code, Key("code")), (Message, Key("message")))

namespace {
FailureCodes CodeOf(const std::exception& error) {
    // Other system errors go on to the checks below and normally end as Unknown.
    if (auto system = dynamic_cast<const std::system_error*>(&error)) {
        if (system->code() == std::errc::timed_out) return FailureCodes::Timeout;
        if (system->code() == std::errc::operation_canceled) return FailureCodes::Canceled;
    }
    if (dynamic_cast<const JsonError*>(&error)) return FailureCodes::Json;
    if (dynamic_cast<const JsonTree::exception*>(&error)) return FailureCodes::Json;
    return FailureCodes::Unknown;
}
}  // namespace

// The message is the exception's own text, whichever code was found.
Failure Failure::FromException(const std::exception& error) { return {CodeOf(error), error.what()}; }
