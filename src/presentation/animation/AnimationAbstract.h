#pragma once
#include "presentation/animation/AnimationUnit.h"

enum class TimeTypes {
    Unscaled,  // real time: goes on while the game stands still
    Scaled,
};

// An animation of one object over time: a start delay, the run and, where it loops, a pause before the next.
class AnimationAbstract : public AnimationUnit {
public:
    // What is animated on the target. Each class that can choose has a TargetType of one of these.
    enum class AlphaTargetTypes {
        CanvasGroup,
        Image,
        SpriteRenderer,
        Text,
        TextMesh,
        RichTextLabelUI,
        RichTextLabelWorld
    };
    enum class ColorTargetTypes {
        Image,
        SpriteRenderer,
        MeshRenderer,
        Text,
        TextMesh,
        RichTextLabelUI,
        RichTextLabelWorld
    };
    enum class TextureTargetTypes { Image, SpriteRenderer, MeshRenderer };
    enum class TextTargetTypes { Text, TextMesh, RichTextLabelUI, RichTextLabelWorld };

    bool UseCustomTarget = false;
    Ref<SceneObject> CustomTarget;  // instead of the own object
    TimeTypes TimeChannel = TimeTypes::Unscaled;
    bool HasInitiated = false;  // the target's rest state is known, since the first Play

    virtual float CurrentDuration() const { return 0; }
    virtual float Delay() const { return 0; }
    virtual bool CanEase() const { return true; }
    virtual bool HasDuration() const { return true; }

    SceneObject& TargetObject() const { return UseCustomTarget && CustomTarget ? *CustomTarget : Node(); }
    float RuningTimer() const { return _runningTimer; }
    float DelayTimer() const { return _delayTimer; }

    void Stop() override;
    bool IsPlaying() const override { return _isPlaying && Node().IsActive(); }
    void OnFrame() override;

protected:
    virtual void Init() {}     // before the first run: remember how the target looks at rest
    virtual void OnBegin() {}  // before each run that Play starts
    virtual void OnEnd() {}
    virtual void OnLoop() {}
    virtual void UpdateAnimation() = 0;  // once in each frame of a run, its delays included

    void StartAnimation();
    float DeltaTime() const { return TimeChannel == TimeTypes::Scaled ? Time::Delta() : Time::RealDelta(); }
    double GameTime() const { return TimeChannel == TimeTypes::Scaled ? Time::Now() : Time::RealNow(); }

    // The target's component, looked up once. When there is none, it is logged and the animation shows nothing.
    template <class T>
    T* GetTarget() {
        if (!_cachedTargetSet) CacheTarget(TargetObject().Get<T>(), ClassOf<T>());
        return dynamic_cast<T*>(_cachedTarget.Get());
    }
    float Alpha(AlphaTargetTypes type);
    void SetAlpha(AlphaTargetTypes type, float alpha);

    float _runningTimer = 0;

private:
    void CacheTarget(Component* target, const ClassInfo& wanted);

    bool _isPlaying = false;
    float _delayTimer = 0;
    float _loopDelayTimer = 0;  // still to wait
    bool _cachedTargetSet = false;
    Ref<Component> _cachedTarget;
};
