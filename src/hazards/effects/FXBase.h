#pragma once
#include "level/objects/ObjectBase.h"

class SpriteAnimation;

// A short effect from the pool. It plays once and gives itself back:
//   PoolManager::Instance()->Create(HurtEffect, contact.Points[0].Position);
class FXBase : public ObjectBase {
public:
    Ref<ParticleSystem> ParticleEffect;
    Ref<::SpriteAnimation> SpriteAnimation;
    Ref<SceneObject> Target;  // followed until the effect ends

    void Initialize() override;
    void Terminate() override;
    void OnFrame() override;
    virtual bool IsFinished() const;  // either of the two has ended
    virtual void OnFinished() {}
};
