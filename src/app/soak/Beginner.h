#pragma once
#include "app/script/ScriptedHand.h"

class ConsentCheck;

// Somebody who does only what he is told and shown: he hears out who speaks, presses what is lit, and closes whatever
// else is in front.
class Beginner {
public:
    struct Move {
        std::string Name;  // empty: no step of its own
        Steps<> Do;        // none: he waits, or flies
    };

    Move NextMove();
    static const SceneObject* Lit();  // the highlight in front, or none
    // He is in a run, and once that is not the school's, the menu has all its tabs; only the shop's may come later.
    static bool HasArrived();

private:
    Move Press(std::string name, const SceneObject* control);
    Move Answer(const ConsentCheck& form);
    Move Play();
    Steps<> Tap(Vector2 place);

    ScriptedHand _hand;
};
