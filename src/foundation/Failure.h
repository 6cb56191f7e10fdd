#pragma once
#include <exception>
#include <string>

#include "foundation/Engine.h"
#include "foundation/FailureCodes.h"

// Why something did not succeed: a value that travels to whoever asked.
struct Failure {
    FailureCodes Code = FailureCodes::Unknown;
    std::string Message;

    static Failure FromException(const std::exception& error);
    bool operator==(const Failure&) const = default;
};
