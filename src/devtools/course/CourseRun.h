#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

class Vazi;

// Runs the trial course without a backend or patterns: countdown, run, end, and again at a key.
// The run that came farthest rolls along as a ghost.
class CourseRun : public Component {
public:
    Ref<Vazi> Ball;
    Ref<SceneObject> Start;           // where the ball is put
    Ref<SceneObject> Course;          // its objects are made ready, as a pattern would do it
    std::vector<float> TuningValues;  // by stat; the rest are 1

    void OnStart() override;
    void OnFrame() override;

private:
    void LoadGhost();
    void EndRun();
    bool _hasEnded = false;
};

// Refills the bar, and puts the rider back on her ball.
class CourseCheckpoint : public Component {
public:
    Ref<SpriteRenderer> Banner;
    std::shared_ptr<Sprite> Reached;
    bool IsGoal = false;

    void OnTriggerEntered(Collider& other) override;

private:
    bool _isReached = false;
};

// Bar, distance, countdown and the kick button, until the game's own screen exists.
class CourseHud : public Component {
public:
    Ref<Vazi> Ball;
    Ref<Image> Fill, Trail;
    Ref<RichTextLabel> DistanceLabel, CountdownLabel, MessageLabel, KickLabel;
    Ref<SceneObject> ThrustButton, KickButton;

    void OnStart() override;
    void OnLateFrame() override;
};
