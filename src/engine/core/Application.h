#pragma once
#include <string>
#include <vector>

namespace engine {

// The program as a whole: version, start options, leaving.
class Application {
public:
    static void Quit();  // at the end of this frame
    static bool IsQuitting();
    static const std::string& Version();
    static int FrameRate();          // 60, really held
    static void SetFrameRate(int);
    static bool HasFocus();
    static bool IsPaused();          // minimised or hidden
    // What stood behind `--NAME` at the start, or none.
    static const std::string* Option(const std::string& name);
};

}  // namespace engine
