#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"

class AnimationPulse;
class LunsaRagdoll;

// Bar, distance, countdown, kick and result of a trial run, until the game's own screens exist.
class CourseHud : public Component {
public:
    Ref<Image> Fill, Trail;
    std::shared_ptr<Sprite> Plenty, Little;  // of the fill
    Ref<RichTextLabel> DistanceLabel, CountdownLabel, KickLabel, ResultLabel;
    Ref<AnimationPulse> CountdownPulse;
    Ref<SceneObject> Controls, StartHint, KickHint, KickArrow, ThrustButton;
    Ref<Button> KickButton;
    Ref<SceneObject> Result, Won, Lost, Best;

    void Restart();

    void OnStart() override;
    void OnLateFrame() override;

private:
    void ShowGauge();
    void ShowCountdown();
    void ShowKick(const LunsaRagdoll* ragdoll);
    Task ShowResult();

    int _shownMeters = -1, _shownCount = 0;
};
