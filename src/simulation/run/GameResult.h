#pragma once

// What a run has come to.
class GameResult {
public:
    int PowerupsCollected = 0;
};
