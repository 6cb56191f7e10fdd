#pragma once
#include "hazards/zones/CollidersInside.h"
#include "level/objects/LevelObject.h"

class Vazi;

// A boost pad: drives what is in its trigger along its own up, and keeps the thrust off until all of it is out.
class Cannon : public LevelObject {
public:
    float LaunchForce = 0;  // units per second
    Binding OnLaunch;       // for its look

    void InitializeSync(bool inPlayMode) override;
    void Terminate() override;
    void OnTriggerEntered(Collider& other) override;
    void OnTriggerExited(Collider& other) override;

private:
    Task AutoLaunch();
    void BeginLaunch();
    void Release();

    Ref<Vazi> _vazi;  // held while it is launched
    TaskHandle _launch;
    CollidersInside _inside;
};
