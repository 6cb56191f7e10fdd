#pragma once
#include <string_view>

#include "engine/core/Log.h"

// Lines for whoever is looking into a fault of the platform's services; he switches them on here.
class ShopLogger {
public:
    static void Log(std::string_view message) {
        if (_enableLogs) engine::Log::Info("{}", message);
    }

private:
    static constexpr bool _enableLogs = false;
};
