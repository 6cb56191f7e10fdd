#pragma once

// What a display refuses would end the program in the system's words. Called before the window is opened, which then
// says for itself why it cannot be.
void SurviveRefusedRequests();

// A window that somebody destroys, or whose display or terminal goes away, ends the game as its own button does.
// Called once the window is open.
void EndWhenWindowIsLost();
bool IsWindowLost();  // then nothing may be asked of it: it never answers
