#pragma once
#include "presentation/animation/AnimationUnit.h"

// Something that comes and goes with a transition, and stays on until that has ended.
class AnimatedContent : public Component {
public:
    Ref<SceneObject> Content;
    Ref<AnimationUnit> TransitionAnimation;  // or none

    void Show() { SetVisible(true); }
    void Hide() { SetVisible(false); }
    void Toggle() { SetVisible(!_isVisible); }
    bool IsVisible() const { return _isVisible; }
    void SetVisible(bool visible);
    bool IsAnimating() const { return TransitionAnimation && TransitionAnimation->IsPlaying(); }
    bool IsVisibleOrAnimating() const { return _isVisible || IsAnimating(); }

    void OnLateFrame() override;

protected:
    virtual void OnShow() {}
    virtual void OnHide() {}

private:
    bool _isVisible = false;
    bool _inited = false;  // the first request is never taken for a repeated one
};
