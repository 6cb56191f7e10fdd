#pragma once
#include "level/objects/LevelObject.h"

class Vazi;

// A pickup that the ball's magnet pulls in. Once pulled it keeps flying to the ball.
class MagnifiableObject : public LevelObject {
public:
    LayerMask MagnetLayer{0};   // whose touch starts the pull
    float Acceleration = 2500;  // towards the ball, units per second²
    float MaxSpeed = 900;

    void InitializeSync(bool inPlayMode) override;
    // A class that overrides one of these calls it first.
    void OnTriggerEntered(Collider& other) override;
    void OnFrame() override;

protected:
    static ::Vazi* Vazi();  // the level's

    bool _isCollected = false;  // set by the classes that collect

private:
    bool _isMagnified = false;
    Vector2 _speed{0, 0};
};
