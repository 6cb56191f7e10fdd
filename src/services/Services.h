#pragma once

// Hands the services of this folder over to the game, before its first scene loads.
void UseLocalServices();
// After its last frame.
void EndLocalServices();

void ShowDueReminders();  // in each frame, and while the game sleeps
