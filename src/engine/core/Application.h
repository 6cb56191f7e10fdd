#pragma once
#include <map>
#include <string>

namespace engine {

// The program as a whole: version, start options, leaving.
class Application {
public:
    static void Quit();  // at the end of this frame
    static bool IsQuitting();
    static const std::string& Version();
    static int FrameRate();  // 60, really held
    static void SetFrameRate(int);
    static bool HasFocus();
    static bool IsPaused();  // minimised or hidden; no frames run meanwhile. Callable from any thread
    // What stood behind `--NAME` at the start (empty for a mere switch), or none.
    static const std::string* Option(const std::string& name);

    // From the window and the program's start. Components hear of a change at once.
    static void SetPaused(bool paused);
    static void SetFocus(bool focus);
    static void SetOptions(std::map<std::string, std::string> options);
};

}  // namespace engine
