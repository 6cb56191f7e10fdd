#pragma once
#include <string>
#include <vector>

// Scripts are written in English. It tells what a label would say there, whatever language the game is shown in.
class Phrasebook {
public:
    Phrasebook();  // for the present language
    // Whether the label says one of these: "Ready|Open now".
    bool IsSaid(const std::string& choices, const std::string& label) const;

private:
    struct Phrase {
        std::string English, Shown;
    };
    std::string InEnglish(const std::string& parameter) const;

    std::vector<Phrase> _phrases;  // none in English
};
