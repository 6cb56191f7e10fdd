#pragma once
#include "hazards/effects/FXBase.h"

class StickyStuffTarget;
class Vazi;

// A stain of glue on the ball. It is drawn with the ball's own mesh, and so squashes with it.
class StickyStuff : public FXBase {
public:
    float Lifetime = 0.75f;
    std::shared_ptr<engine::Shader> Shader;  // turns the picture by "_Rotation"
    std::shared_ptr<Texture> Picture;        // of the whole ball, stained at its right

    float Angle() const { return _originalRotation; }  // radians in the ball's frame
    void SetStickyTarget(StickyStuffTarget& target);
    void AttachToVazi(Vazi& ball, float angle);
    void ResetLifetime() { _lifeLeft = Lifetime; }

    void OnWake() override;
    void Initialize() override;
    void Terminate() override;
    void OnFrame() override;
    bool IsFinished() const override { return _lifeLeft <= 0; }

private:
    void UpdateWorldPosition();

    float _lifeLeft = 0;
    Ref<Vazi> _vazi;
    float _originalRotation = 0;
    Ref<MeshRenderer> _meshRenderer;
    std::shared_ptr<Material> _currentMaterial;
    Ref<StickyStuffTarget> _stickyTarget;
};
