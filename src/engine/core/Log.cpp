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

// The calls that led to a moment.
struct Calls {
    std::array<void*, 24> Places{};
    int Count = 0;

    [[gnu::noinline]] static Calls Now() {
        Calls calls;
        calls.Count = backtrace(calls.Places.data(), int(calls.Places.size()));
        return calls;
    }
    // The innermost first, without whoever asks; functions that only one file knows have no name.
    std::string ToText() const {
        std::string text;
        for (int i = 2; i < Count; ++i) {
            Dl_info found{};
            if (!dladdr(Places[size_t(i)], &found) || !found.dli_sname) continue;
            std::unique_ptr<char, decltype(&std::free)> name(
                abi::__cxa_demangle(found.dli_sname, nullptr, nullptr, nullptr), std::free);
            text += name ? name.get() : found.dli_sname;
            text += '\n';
        }
        return text;
    }
};

// The newest exception of this thread. By the time that it is logged, the calls that led to it have ended.
struct Thrown {
    const void* Exception = nullptr;
    Calls Before;
};
thread_local Thrown Newest;

void Print(LogType type, const std::string& message) {
    spdlog::logger& output = *All().Output;
    switch (type) {
        case LogType::Information: return output.info(message);
        case LogType::Warning: return output.warn(message);
        default:
            // A hook that fails does so in every frame; people read it once.
            if (type != LogType::Exception || IsNew(message)) output.error(message);
            ++All().Errors;
    }
}

void Keep(LogType type, std::string message, const Calls& calls) {
    std::lock_guard guard(All().Lock);
    if (All().Listeners.empty()) return;
    All().Waiting.push_back({std::move(message), calls.ToText(), type});
}
}  // namespace

void Log::Write(LogType type, std::string message) {
    Print(type, message);
    Keep(type, std::move(message), Calls::Now());
}

void Log::WriteOnce(LogType type, std::string message) {
    if (IsNew(message)) Write(type, std::move(message));
}

void Log::CaughtException(std::string_view where) {
    std::string what = "unknown exception";
    const void* exception = nullptr;
    try {
        throw;
    } catch (const std::exception& e) {
        what = e.what();
        exception = dynamic_cast<const void*>(&e);
    } catch (...) {
    }
    std::string message = fmt::format("{}: {}", where, what);
    Print(LogType::Exception, message);
    Keep(LogType::Exception, std::move(message), exception == Newest.Exception ? Newest.Before : Calls::Now());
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

// Every `throw` of the program and its libraries comes by here.
extern "C" void __cxa_throw(void* exception, std::type_info* type, void (*destroy)(void*)) {
    engine::Newest = {exception, engine::Calls::Now()};
    using Throw = __attribute__((noreturn)) void (*)(void*, std::type_info*, void (*)(void*));
    static const auto original = reinterpret_cast<Throw>(dlsym(RTLD_NEXT, "__cxa_throw"));
    original(exception, type, destroy);
}
