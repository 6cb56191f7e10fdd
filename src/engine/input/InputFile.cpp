/*
 * Plays input events from a file and records them into one. Play reads the whole file into Script,
 * from which Next takes what is due in the current frame; Record opens a file to which Add appends
 * lines of the same form. Both count frames from the moment they were started.
 */
#include "engine/input/InputFile.h"

#include <charconv>
#include <deque>
#include <fstream>

#include "engine/core/Log.h"
#include "engine/core/Time.h"

namespace engine {

namespace {
struct TimedEvent {
    int64_t Frame;
    InputEvent Event;
};
std::deque<TimedEvent> Script;
int64_t ScriptStart = 0, RecordStart = 0;  // frames before the first
std::ofstream Recording;

TimedEvent ParseLine(std::string_view line) {
    TimedEvent timed{};
    auto [end, error] = std::from_chars(line.data(), line.data() + line.size(), timed.Frame);
    if (error != std::errc() || timed.Frame < 1) throw std::runtime_error("a line begins with the number of a frame");
    line.remove_prefix(size_t(end - line.data()));
    timed.Event = InputEvent::Parse(line.substr(std::min(line.find_first_not_of(' '), line.size())));
    return timed;
}
}  // namespace

bool InputFile::Play(const std::string& file) {
    std::ifstream lines(file);
    Script.clear();
    ScriptStart = Time::FrameCount();
    std::string line;
    for (int number = 1; std::getline(lines, line); ++number) {
        if (line.ends_with('\r')) line.pop_back();
        line.erase(0, line.find_first_not_of(' '));
        if (line.empty() || line[0] == '#') continue;
        try {
            Script.push_back(ParseLine(line));
        } catch (const std::exception& error) {
            Log::Error("{}:{}: {}", file, number, error.what());
            return false;
        }
    }
    // The loop also ends at once when the file could not be opened, but then without reaching its
    // end.
    if (!lines.eof()) return Log::Error("{}: cannot be read", file), false;
    // Next looks only at the front, so the frames must ascend. Stable, so that a down and an up of
    // the same frame keep their order.
    std::stable_sort(Script.begin(), Script.end(), [](const auto& a, const auto& b) { return a.Frame < b.Frame; });
    return true;
}

bool InputFile::IsPlaying() { return !Script.empty(); }

std::vector<InputEvent> InputFile::Next() {
    std::vector<InputEvent> events;
    // Events of frames that were passed over come out late instead of being lost.
    while (!Script.empty() && Script.front().Frame <= Time::FrameCount() - ScriptStart) {
        events.push_back(std::move(Script.front().Event));
        Script.pop_front();
    }
    return events;
}

bool InputFile::Record(const std::string& file) {
    Recording.open(file);
    RecordStart = Time::FrameCount();
    if (!Recording) Log::Error("{}: cannot be written", file);
    return bool(Recording);
}

void InputFile::Add(const InputEvent& event) {
    if (!Recording.is_open()) return;
    // endl flushes each line, so the recording survives a crash up to its last event.
    Recording << Time::FrameCount() - RecordStart << ' ' << event.ToText() << std::endl;
    if (!Recording) Log::ErrorOnce("The recording of the input cannot be written any further.");
}

}  // namespace engine
