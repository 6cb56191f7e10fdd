#pragma once
#include "presentation/animation/AnimationUnit.h"

class UIWindowGroup;

// A screen of the game. Its own object stays active for ever; what comes and goes is its content.
class UIWindow : public Component {
public:
    Ref<::UIWindowGroup> UIWindowGroup;      // of which only one shows at a time; or none
    Ref<AnimationUnit> TransitionAnimation;  // or none

    virtual SceneObject* Content();  // the first child
    virtual void Show() { SetVisible(true); }
    virtual void Hide() { SetVisible(false); }
    virtual void Toggle() { SetVisible(!_isVisible); }
    // The back key and the return key, or their buttons on a pad, while this window is in front.
    virtual void Back() {}
    virtual void Submit() {}
    virtual bool CoversOthers() const { return true; }  // no: what lies behind it can still be used

    bool IsVisible() const { return _isVisible; }  // no longer while it animates out
    void SetVisible(bool visible);
    bool IsAnimating() const { return TransitionAnimation && TransitionAnimation->IsPlaying(); }
    bool IsVisibleOrAnimating() const { return _isVisible || IsAnimating(); }

    // A window with a late frame of its own calls this one too.
    void OnLateFrame() override;

protected:
    virtual void OnShow() {}    // before the content is switched on, perhaps before it ever woke
    virtual void OnHide() {}    // before it animates out
    virtual void OnHidden() {}  // in the late frame in which the content went off

private:
    bool _isVisible = false;
    bool _inited = false;  // the first request is never taken for a repeated one
    Ref<SceneObject> _content;
};
