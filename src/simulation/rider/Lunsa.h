#pragma once
#include "engine/Engine.h"
#include "foundation/Engine.h"
#include "simulation/rider/CharacterFilters.h"

class LunsaSkin;

// The rider, who crawls around the ball's rim. The ball thrusts to where she is.
class Lunsa : public Component {
public:
    float DistanceFromVazi = 27;  // of her seat, from the ball's centre
    Ref<::LunsaSkin> LunsaSkin;
    float AngleOffset = 0;        // of the thrust from where she is

    float Angle() const { return _angle + AngleOffset; }  // degrees
    void SetAngle(float degrees) { _angle = degrees; }
    void Init(const CharacterFiltersData* filters) { _angle = 0; }  // for a run
    void SetShader(const std::shared_ptr<Shader>& shader) {}
    const std::shared_ptr<Material>& CurrentMaterial() const { return _currentMaterial; }

private:
    float _angle = 0;
    std::shared_ptr<Material> _currentMaterial;
};
