#pragma once
#include <string>
#include <vector>

// One line of a script: "tap Shop/ButtonBuy".
struct ScriptLine {
    std::string Place;  // file and line, for messages
    std::string Verb;
    std::string Rest;

    std::vector<std::string> Words() const;  // of the rest
};

// An input file that says what to do step by step, instead of frame by frame; tests/tour/README.md describes it.
struct ScriptFile {
    std::string Name;                  // without folder and extension
    std::vector<std::string> Options;  // of the game, for its start
    std::vector<ScriptLine> Lines;     // with those of the files that it includes

    static ScriptFile Read(const std::string& file);  // throws std::runtime_error with one sentence
    bool HasSteps() const;                            // else each line begins with a frame, as in a recording
};
