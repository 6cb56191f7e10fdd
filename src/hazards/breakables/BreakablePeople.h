#pragma once
#include "hazards/breakables/Breakable.h"
#include "level/patterns/ThemeManager.h"
#include "simulation/powerups/GiveOrbs.h"

class BreakablePerson;

// A crowd of fans, who like nothing better than being bowled over.
class BreakablePeople : public Breakable {
public:
    ThemeManager::ThemeType Theme = ThemeManager::ThemeType::Vape;  // of their cry
    std::vector<Ref<BreakablePerson>> People;
    std::vector<Ref<SceneObject>> Stacks;  // groups of them, which the record may move and tilt to fit the ground
    float BeginFlickerAfterSeconds = -1;   // below 0: they do not flicker
    float DisappearAfterSeconds = 3;
    float FadeSpeed = 0.1f;                              // seconds from opaque to clear, while they flicker
    float RotationSpeedMin = 10, RotationSpeedMax = 20;  // degrees per step
    ::GiveOrbs GiveOrbs;

    void OnWake() override;
    void InitializeSync(bool inPlayMode) override;
    void Terminate() override;
    void Save() override;

protected:
    void Break(engine::Collider& hitter) override;
    void PlaySound() override;

private:
    void PlaceStacks();
    Task BreakRoutine(Impact impact);

    std::string _soundId;
};
