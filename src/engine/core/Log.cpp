#include "engine/core/Log.h"

#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>

#include <atomic>
#include <mutex>
#include <set>
#include <vector>

#include <spdlog/sinks/stdout_color_sinks.h>
#include <spdlog/spdlog.h>

#include "engine/core/Time.h"

namespace engine {

namespace {
struct State {
    std::mutex Lock;
    std::vector<LogEntry> Waiting;  // for the listeners
    std::set<std::string, std::less<>> SaidOnce;
    std::map<int, std::function<void(const LogEntry&)>> Listeners;
    int LastListener = 0;
    std::atomic<int> Errors = 0;
    std::shared_ptr<spdlog::logger> Output = MakeOutput();

    static std::shared_ptr<spdlog::logger> MakeOutput() {
        // Standard output belongs to what the player asked for, such as watched values.
        auto output = spdlog::stderr_color_mt("game");
        output->set_pattern("%^%L%$ %v");
        return output;
    }
};
State& All() {
    static State& state = *new State;
    return state;
}

bool IsNew(const std::string& message) {
    std::lock_guard guard(All().Lock);
    return All().SaidOnce.insert(message).second;
}

// The calls that led here, the innermost first; functions that only one file knows have no name.
std::string Trace() {
    void* frames[24];
    int count = backtrace(frames, std::size(frames));
    std::string trace;
    for (int i = 2; i < count; ++i) {  // without Trace and Write
        Dl_info found{};
        if (!dladdr(frames[i], &found) || !found.dli_sname) continue;
        std::unique_ptr<char, decltype(&std::free)> name(
            abi::__cxa_demangle(found.dli_sname, nullptr, nullptr, nullptr), std::free);
        trace += name ? name.get() : found.dli_sname;
        trace += '\n';
    }
    return trace;
}
}  // namespace

void Log::Write(LogType type, std::string message) {
    State& all = All();
    switch (type) {
        case LogType::Information: all.Output->info(message); break;
        case LogType::Warning: all.Output->warn(message); break;
        default:
            // A hook that fails does so in every frame; people read it once.
            if (type != LogType::Exception || IsNew(message)) all.Output->error(message);
            ++all.Errors;
    }
    std::lock_guard guard(all.Lock);
    if (all.Listeners.empty()) return;
    all.Waiting.push_back({std::move(message), Trace(), type, Clock::Local().Ticks});
}

void Log::WriteOnce(LogType type, std::string message) {
    if (IsNew(message)) Write(type, std::move(message));
}

void Log::CaughtException(std::string_view where) {
    std::string what = "unknown exception";
    try {
        throw;
    } catch (const std::exception& e) {
        what = e.what();
    } catch (...) {
    }
    Write(LogType::Exception, fmt::format("{}: {}", where, what));
}

int Log::Listen(std::function<void(const LogEntry&)> listener) {
    std::lock_guard guard(All().Lock);
    All().Listeners[++All().LastListener] = std::move(listener);
    return All().LastListener;
}

void Log::StopListening(int listener) {
    std::lock_guard guard(All().Lock);
    All().Listeners.erase(listener);
}

void Log::Deliver() {
    std::vector<LogEntry> entries;
    std::map<int, std::function<void(const LogEntry&)>> listeners;
    {
        std::lock_guard guard(All().Lock);
        if (All().Waiting.empty()) return;
        entries = std::exchange(All().Waiting, {});
        listeners = All().Listeners;
    }
    for (const LogEntry& entry : entries)
        for (auto& [number, listener] : listeners) {
            try {
                // Only this thread adds and removes them.
                if (All().Listeners.contains(number)) listener(entry);
            } catch (...) {
                CaughtException("a listener of the log");
            }
        }
}

int Log::ErrorCount() { return All().Errors; }

}  // namespace engine
