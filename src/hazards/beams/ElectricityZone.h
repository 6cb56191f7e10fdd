#pragma once
#include "level/objects/ResizableObject.h"

class LunsaRagdoll;

// A fence of sparks, spent after one shock. It throws the fallen rider back; the living ball is stunned
// by a component on the picture's object.
class ElectricityZone : public ResizableObject {
public:
    Ref<SpriteRenderer> Sprite;  // tiled; a box on its object takes its length and relays the contacts
    Ref<SceneObject> LeftEnd, RightEnd;
    float ElectricRagdollBounceSpeed = 200;

    void OnSizeChanged() override;
    void CustomOnContactBegan(const Contact& contact, const std::string& parameter) override;

private:
    void Shock(LunsaRagdoll& ragdoll, const Contact& contact) const;
};
