/*
 * Runs the clock of a single animation. StartAnimation zeroes the run and delay timers, calls Init
 * once and then OnBegin, and shows the first state. OnFrame then spends its time on the start
 * delay, the loop pause or the run, and has UpdateAnimation show the result. Alpha and SetAlpha
 * reach the target through the cache that CacheTarget fills.
 */
#include "presentation/animation/AnimationAbstract.h"

ENUMERATION(TimeTypes, Unscaled, Scaled)
ENUMERATION(AnimationAbstract::AlphaTargetTypes, CanvasGroup, Image, SpriteRenderer, Text, TextMesh, RichTextLabelUI,
            RichTextLabelWorld)
ENUMERATION(AnimationAbstract::ColorTargetTypes, Image, SpriteRenderer, MeshRenderer, Text, TextMesh, RichTextLabelUI,
            RichTextLabelWorld)
ENUMERATION(AnimationAbstract::TextureTargetTypes, Image, SpriteRenderer, MeshRenderer)
ENUMERATION(AnimationAbstract::TextTargetTypes, Text, TextMesh, RichTextLabelUI, RichTextLabelWorld)
COMPONENT(AnimationAbstract, AnimationUnit, UseCustomTarget, (CustomTarget, OptionalReference), TimeChannel)

void AnimationAbstract::StartAnimation() {
    _runningTimer = 0;
    _delayTimer = 0;
    _isPlaying = true;
    // Init runs only at the first start, so that a replay does not take a half-played look for the
    // rest state.
    if (!HasInitiated) {
        HasInitiated = true;
        Init();
    }
    OnBegin();
    UpdateAnimation();
}

void AnimationAbstract::Stop() {
    _isPlaying = false;
    // Before the first start no rest state is known, so there is nothing to go back to.
    if (HasInitiated) ResetToDefaultState();
}

void AnimationAbstract::OnFrame() {
    if (!_isPlaying) return;
    // _delayTimer keeps its value across loops, so the start delay is waited for only after a
    // start.
    if (_delayTimer < Delay())
        _delayTimer += DeltaTime();
    else if (_loopDelayTimer > 0)
        _loopDelayTimer -= DeltaTime();
    else
        _runningTimer += DeltaTime();
    if (_runningTimer <= CurrentDuration()) return UpdateAnimation();

    // The last update lands exactly on the end: with a duration of 1, a timer of 1.03 is cut to 1
    // and the rest is dropped.
    _runningTimer = CurrentDuration();
    UpdateAnimation();
    if (Loop) {
        _runningTimer = 0;
        _loopDelayTimer = LoopDelay;
        OnLoop();
    } else {
        _isPlaying = false;
        OnEnd();
    }
}

// ---- the target ------------------------------------------------------------------------------------

void AnimationAbstract::CacheTarget(Component* target, const ClassInfo& wanted) {
    // Set even when nothing was found, so the warning comes once and not in each frame.
    _cachedTargetSet = true;
    _cachedTarget = target;
    if (!target) Log::Warning("{}: {} needs a {} to animate", TargetObject().Name(), Class().Name, wanted.Name);
}

float AnimationAbstract::Alpha(AlphaTargetTypes type) {
    switch (type) {
        case AlphaTargetTypes::CanvasGroup:
            if (auto* group = GetTarget<CanvasGroup>()) return group->Alpha;
            return 1;
        case AlphaTargetTypes::Image:
        case AlphaTargetTypes::Text:
        case AlphaTargetTypes::RichTextLabelUI:
            if (auto* graphic = GetTarget<Graphic>()) return graphic->Alpha();
            return 1;
        default:
            if (auto* renderer = GetTarget<Renderer>()) return renderer->Tint.A;
            return 1;
    }
}

void AnimationAbstract::SetAlpha(AlphaTargetTypes type, float alpha) {
    switch (type) {
        case AlphaTargetTypes::CanvasGroup:
            if (auto* group = GetTarget<CanvasGroup>()) group->Alpha = alpha;
            break;
        case AlphaTargetTypes::Image:
        case AlphaTargetTypes::Text:
        case AlphaTargetTypes::RichTextLabelUI:
            if (auto* graphic = GetTarget<Graphic>()) graphic->SetAlpha(alpha);
            break;
        default:
            if (auto* renderer = GetTarget<Renderer>()) renderer->Tint.A = alpha;
    }
}
