#pragma once

// Knows the windows of the game.
class UIController {
public:
    // A pause, a result, a popup or a message lies over the run, or the inspector is open.
    static bool CoversRun() { return false; }
};
