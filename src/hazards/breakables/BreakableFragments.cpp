/*
 * Lets the bodies below a breakable fall apart and puts them back. The first initialization
 * records the start position, sprites and draw orders of each body, and every reset works from
 * that record. A break turns the pieces dynamic and flings them; from then on _areFalling lets the
 * physics step spin them, while an optional task flickers and finally hides them.
 */
#include "hazards/breakables/BreakableFragments.h"

COMPONENT(BreakableFragments, Breakable, HideOnStart, FragmentsFallTime)

void BreakableFragments::InitializeSync(bool inPlayMode) {
    Breakable::InitializeSync(inPlayMode);
    // A fade still running would go on changing the alpha and then hide the pieces that are reset
    // here.
    _alphaRoutine.Stop();
    // Collecting again after a break would record the places of fallen pieces as their start.
    if (_fragments.empty())
        for (Rigidbody* body : Node().GetAllInChildren<Rigidbody>()) _fragments.emplace_back(*body);
    ResetFragments();
}

void BreakableFragments::ResetFragments() {
    _areFalling = false;
    SetFragmentSortOrder(0);
    SetFragmentAlpha(1);
    for (FragmentInfo& fragment : _fragments) {
        fragment.Body->SetType(BodyType::Static);
        fragment.Collider->SetEnabled(false);
        SceneObject& node = fragment.Body->Node();
        node.SetLocalPosition(fragment.StartPosition);
        node.SetLocalRotation(0);
        node.SetActive(!HideOnStart);
    }
}

void BreakableFragments::Break(engine::Collider& hitter) {
    constexpr int InFrontOfBall = 20;
    // Taken before the base's break, so that it holds the hitter as it was at the touch.
    Impact impact(hitter);
    Breakable::Break(hitter);
    SetFragmentSortOrder(InFrontOfBall);
    // Whole records change places, so each piece keeps its own start position and draw orders.
    SortNearestFirst(_fragments, impact.Position, [](const FragmentInfo& f) -> auto& { return f.Body->Node(); });
    for (FragmentInfo& fragment : _fragments) fragment.TriggerFall(impact, ImpulseForce);
    _areFalling = true;

    _alphaRoutine.Stop();
    if (FragmentsFallTime > 0) _alphaRoutine = StartTask(FragmentsFallRoutine());
}

void BreakableFragments::OnPhysicsStep() {
    if (!_areFalling) return;
    for (FragmentInfo& fragment : _fragments)
        fragment.Body->SetRotation(fragment.Body->Rotation() + fragment.RotationSpeed);
}

Task BreakableFragments::FragmentsFallRoutine() {
    constexpr float FlickerSeconds = 1, FadeSeconds = 0.1f;
    for (float left = FragmentsFallTime; left > 0;) {
        left -= Time::Delta();
        // With a fall time of 3 the pieces stay opaque for two seconds and flicker during the last
        // one; with less than 1 they flicker from the start.
        if (left < FlickerSeconds) SetFragmentAlpha(Flicker(FadeSeconds));
        co_await NextFrame();
    }
    _areFalling = false;
    for (FragmentInfo& fragment : _fragments) fragment.Body->Node().SetActive(false);
}

void BreakableFragments::SetFragmentSortOrder(int raisedBy) {
    // Counts from the recorded orders, so repeated calls do not add up and 0 restores them: a
    // sprite that starts at 3 goes to 23 and back to 3.
    for (FragmentInfo& fragment : _fragments)
        for (size_t i = 0; i < fragment.Sprites.size(); ++i)
            fragment.Sprites[i]->Order = fragment.StartSortingOrders[i] + raisedBy;
}

void BreakableFragments::SetFragmentAlpha(float alpha) {
    for (FragmentInfo& fragment : _fragments)
        for (SpriteRenderer* sprite : fragment.Sprites) sprite->Tint.A = alpha;
}

// ---- one piece ----

BreakableFragments::FragmentInfo::FragmentInfo(Rigidbody& body)
    : Body(&body), Collider(body.Get<engine::Collider>()), StartPosition(body.Node().LocalPosition()) {
    for (SpriteRenderer* sprite : body.Node().GetAllInChildren<SpriteRenderer>()) {
        Sprites.emplace_back(sprite);
        StartSortingOrders.push_back(sprite->Order);
    }
}

void BreakableFragments::FragmentInfo::TriggerFall(const Impact& impact, float impulseForce) {
    Body->SetType(BodyType::Dynamic);
    Body->Node().SetActive(true);
    Collider->SetEnabled(true);
    impact.Fling(*Body, impulseForce);
    RotationSpeed = impact.SpinDirection * Random::Range(10.f, 20.f);
}
