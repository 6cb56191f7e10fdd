#pragma once
#include <string>
#include <vector>

#include "engine/input/InputEvent.h"

namespace engine {

// Input from a file, in place of the devices, or into one. Each line has the number of a frame and an
// event: "60 key down Space". Empty lines and lines that begin with # are for people.
class InputFile {
public:
    // From the next frame on, which has the number 1. False, logged, when the file is no such one.
    static bool Play(const std::string& file);
    static bool IsPlaying();                // until the last event
    static std::vector<InputEvent> Next();  // for this frame

    static bool Record(const std::string& file);
    static void Add(const InputEvent& event);  // to the recording, if there is one
};

}  // namespace engine
