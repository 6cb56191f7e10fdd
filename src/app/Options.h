#pragma once
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <utility>
#include <vector>

// What the player or developer wrote behind the program's name.
struct Options {
    std::string Scene, Profile, InputFile, RecordFile, Autopilot;
    bool IsTour = false;                                    // the input file is a script, and the game ends with it
    bool IsSoak = false;                                    // somebody plays at random, and looks for faults
    std::string PictureFolder;                              // for the pictures that a script names
    int64_t Frames = 0;                                     // 0: until somebody quits
    std::vector<std::pair<int64_t, std::string>> Pictures;  // after this frame, into this file
    std::vector<std::string> Watches;
    int Width = 0, Height = 0;  // 0: the usual size
    std::optional<uint64_t> Seed;
    bool Seasoned = false, MakeSeasoned = false, Developer = false, DebugPhysics = false, CheckContent = false,
         Help = false;

    std::map<std::string, std::string> Given;  // all of them as written; an option of several keeps its last

    // Throws std::runtime_error with one sentence for whoever wrote them.
    static Options Parse(const std::vector<std::string>& arguments);
    static std::string HelpText();

    bool IsWithoutDisplay() const { return Frames || IsTour; }
    // Every frame lasts 1/60 s, and time, chance and player begin the same way.
    bool IsRepeatable() const { return Frames || !InputFile.empty() || !RecordFile.empty(); }
};
