#pragma once
#include "hazards/damage/HurtableObject.h"

// Lies still until the ball reaches its awake trigger, then rolls off with a kick. It hurts all the time.
class Boulder : public HurtableObject {
public:
    Ref<engine::Rigidbody> Rigidbody;

    void InitializeSync(bool inPlayMode) override;
    void OnActivated() override;
    void CustomOnTriggerEntered(Collider& other, const std::string& parameter) override;

private:
    Vector2 _impulse{0, 0};  // the speed that the kick adds
};
