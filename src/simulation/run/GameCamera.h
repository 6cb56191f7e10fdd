#pragma once

// Follows the ball.
class GameCamera {
public:
    static GameCamera* Instance() { return nullptr; }

    void Shake(float amplitude, float duration) {}
};
