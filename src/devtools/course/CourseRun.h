#pragma once
#include "simulation/run/BaseMode.h"

class Vazi;

// Won at the gate.
class CourseMode : public NoneMode {
public:
    bool HasReachedGate = false;

    static CourseMode* Current();
    bool HasSucceeded() const override { return HasReachedGate; }
};

// Runs the trial course without a backend or patterns. The best run so far rolls along as a ghost.
class CourseRun : public Component {
public:
    Ref<Vazi> Ball;
    Ref<SceneObject> Course;                // its objects are made ready, as a pattern would do it
    std::shared_ptr<TextAsset> FirstGhost;  // until the player has one of his own
    std::string MusicIntro, Music;

    bool HasEnded() const { return _hasEnded; }
    bool IsBest() const { return _isBest; }  // once it has ended
    void Restart();

    void OnStart() override;
    void OnFrame() override;

private:
    void LoadGhost();
    void EndRun();

    bool _hasEnded = false, _isBest = false;
};
