#pragma once

// A window that somebody destroys, or whose display goes away, ends the game with one sentence, after it
// has kept what it has to keep. Called once the window is open.
void EndWhenWindowIsLost();
