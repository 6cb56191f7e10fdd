// What stands on the trial course in place of a level's checkpoints, orb curves and hazards: just enough of
// each to try out what it does to the ball.
#pragma once
#include "level/objects/ObjectBase.h"
#include "simulation/powerups/GiveOrbs.h"

// Refills the bar and shows the medal for what was left of it, or puts the rider back on her ball.
class CourseCheckpoint : public Component {
public:
    struct Medal {
        float Share = 0;  // of the bar, at the least
        std::shared_ptr<Sprite> Banner;
        std::string Sound;
    };
    std::vector<Medal> Medals;  // the best first
    Ref<SpriteRenderer> Banner;
    Ref<ParticleSystem> Confetti;
    bool IsGoal = false;

    void OnTriggerEntered(Collider& other) override;

private:
    bool _isReached = false;
};

// Lays out time orbs along a line, or in a loop around its node.
class CourseOrbs : public Component {
public:
    Ref<SceneObject> Orb;          // template
    std::vector<Vector2> Corners;  // rounded off
    float Radius = 0;              // of the loop
    float Spacing = 60;

    void OnWake() override;
};

// Bursts at a touch, which costs speed, or in the nova, which does not, and leaves time orbs.
class CourseCrate : public ObjectBase {
public:
    Ref<ObjectBase> Effect;                 // template
    std::vector<Ref<CourseCrate>> Carries;  // they go with it
    GiveOrbs Orbs;
    float KeptSpeed = 0.8f;

    void Initialize() override { Orbs.Init(); }
    void OnTriggerEntered(Collider& other) override;

private:
    void Burst(Vazi& ball);
};
