#pragma once
#include "hazards/fire/Fire.h"

// A fire without a base that needs no pattern to light it. It smokes where the water hit it.
class Fireball : public Fire {
public:
    void OnEnabled() override;
    void InitializeSync(bool inPlayMode) override;
    void CustomOnTriggerEntered(engine::Collider& other, const std::string& parameter) override;

protected:
    Vector2 GetSmokePosition() const override;
    void SetVisual() override { BurningFireContainer->SetActive(IsActivated); }

private:
    Vector2 _impactPoint{0, 0};  // from its middle, so that the smoke goes with it along a track
};
