#pragma once
#include <functional>
#include <string>
#include <string_view>

#include <fmt/format.h>

// Messages for developers. Callable from any thread; listeners run on the main thread.
namespace engine {

enum class LogType { Error = 0, Assert = 1, Warning = 2, Information = 3, Exception = 4 };

struct LogEntry {
    std::string Message;
    std::string Trace;
    LogType Type;
};

class Log {
public:
    template <class... A>
    static void Info(fmt::format_string<A...> f, A&&... a) {
        Write(LogType::Information, fmt::format(f, std::forward<A>(a)...));
    }
    template <class... A>
    static void Warning(fmt::format_string<A...> f, A&&... a) {
        Write(LogType::Warning, fmt::format(f, std::forward<A>(a)...));
    }
    template <class... A>
    static void Error(fmt::format_string<A...> f, A&&... a) {
        Write(LogType::Error, fmt::format(f, std::forward<A>(a)...));
    }
    // The same, but a text that was already logged is dropped: for what would repeat every frame.
    template <class... A>
    static void WarningOnce(fmt::format_string<A...> f, A&&... a) {
        WriteOnce(LogType::Warning, fmt::format(f, std::forward<A>(a)...));
    }
    template <class... A>
    static void ErrorOnce(fmt::format_string<A...> f, A&&... a) {
        WriteOnce(LogType::Error, fmt::format(f, std::forward<A>(a)...));
    }
    // Inside a catch block: logs the exception that is being handled.
    static void CaughtException(std::string_view where);

    static void Write(LogType, std::string message);
    static void WriteOnce(LogType, std::string message);

    // Listeners stay until removed by the number that Listen gave.
    static int Listen(std::function<void(const LogEntry&)>);
    static void StopListening(int listener);
    // Hands messages of other threads to the listeners; the frame loop calls it.
    static void Deliver();
    // Errors, asserts and exceptions since the start.
    static int ErrorCount();
};

}  // namespace engine
