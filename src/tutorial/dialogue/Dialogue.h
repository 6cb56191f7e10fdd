#pragma once
#include <string>

enum class TalkingPerson { Torvek, Lunsa };

// One spoken line.
struct Dialogue {
    TalkingPerson Speaker{};
    std::string Message;  // the key of its text

    std::string VoiceOverSoundID() const { return "Voice/" + Message; }
};

// One that stands in a speech bubble.
struct MenuDialogue : Dialogue {
    enum class SpeakerPosition { Left, Right };

    std::string Lesson;  // the name of its section
    SpeakerPosition Position{};
    bool PreviousCharacterCanStay = false;  // to listen, with his bubble closed
};
