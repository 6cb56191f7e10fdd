/*
 * Turns the touches that a step reports into begin, stay and end calls on the components of both
 * sides. Note collects the touches, then Tell compares them with the pairs of the step before and
 * tells the ends, the begins and at last the stays. Both lists are sorted by creation numbers, so
 * that one walk through them finds what is new, known or over. Hooks may end pairs while they are
 * told: such pairs are only marked as gone, and their ends wait in a list for TellRemovals or the
 * next Tell.
 */
#include "engine/physics/world/ContactPairs.h"

#include "engine/core/SceneObjectAccess.h"

namespace engine {

namespace {

// In Told: the begin went through to the last component. A smaller number means that it was cut
// short, and later events stop there.
constexpr uint8_t Everybody = 255;
constexpr float StillTouching = 0.5f;  // units

constexpr uint32_t HookOf(bool isTrigger, int event) {
    // Both tables follow the order of Event, whose value is the index.
    constexpr uint32_t triggers[] = {HookTriggerEntered, HookTriggerStaying, HookTriggerExited};
    constexpr uint32_t contacts[] = {HookContactBegan, HookContactStaying, HookContactEnded};
    return isTrigger ? triggers[event] : contacts[event];
}

bool IsOn(const ShapeState& shape) { return !shape.Owner.IsDestroyed() && shape.Owner.IsOn(); }

// What rolls over a bend leaves the ground for a step. That is no end.
bool IsStillTouching(const ContactPairs::Pair& pair) {
    const ShapeState &a = *pair.Shapes[0], &b = *pair.Shapes[1];
    if (pair.IsTrigger || !a.Body || !b.Body || !a.Body->IsEnabled() || !b.Body->IsEnabled()) return false;
    if (!a.IsDynamic() && !b.IsDynamic()) return false;
    return ShapeState::Meet(a, b) && GapBetween(a, b).Width < StillTouching;
}

}  // namespace

void ContactPairs::Note(ShapeState& a, ShapeState& b, b2Contact* contact) {
    uint64_t idA = a.Owner.Id(), idB = b.Owner.Id();
    if (idA > idB)
        _touches.push_back({idA, idB, {&a, &b}, contact});
    else
        _touches.push_back({idB, idA, {&b, &a}, contact});
}

void ContactPairs::Compare() {
    std::sort(_touches.begin(), _touches.end());
    std::swap(_pairs, _before);
    _pairs.clear();
    _points.clear();
    auto before = _before.begin();
    // Walks both sorted lists together. With 5-2 and 7-3 before and touches 7-3 and 9-1 now, 5-2
    // is over unless its shapes are still close, 7-3 goes on and 9-1 is new.
    auto endBefore = [&](auto isOver) {
        for (; before != _before.end() && isOver(*before); ++before) {
            if (before->IsGone) continue;
            before->IsNew = false;
            before->PointCount = 0;
            (IsStillTouching(*before) ? _pairs : _ended).push_back(*before);
        }
    };
    for (const Touch& touch : _touches) {
        // Colliders with several fixtures can touch more than once. Sorting has put those touches
        // side by side, so they share one pair and their points lie in one run.
        if (_pairs.empty() || !_pairs.back().IsSamePair(touch)) {
            endBefore([&](const Pair& old) { return old < touch; });
            Pair& pair = _pairs.emplace_back(Pair{touch});
            pair.FirstPoint = uint32_t(_points.size());
            bool isKnown = before != _before.end() && before->IsSamePair(touch);
            // A known pair keeps the objects and the kind it began with, so that its end goes
            // where its begin went. One that was gone meanwhile begins anew.
            if (isKnown && !before->IsGone) {
                std::copy_n(before->BodyObjects, 2, pair.BodyObjects);
                std::copy_n(before->Told, 2, pair.Told);
                pair.IsTrigger = before->IsTrigger;
                pair.IsNew = false;
            } else {
                for (int side : {0, 1})
                    if (BodyState* home = touch.Shapes[side]->Home) pair.BodyObjects[side] = &home->Owner.Node();
                pair.IsTrigger = touch.Shapes[0]->IsTrigger || touch.Shapes[1]->IsTrigger;
            }
            if (isKnown) ++before;
        }
        if (touch.Contact && !_pairs.back().IsTrigger) TakePoints(_pairs.back(), *touch.Contact);
    }
    endBefore([](const Pair&) { return true; });
    _touches.clear();
}

void ContactPairs::TakePoints(Pair& pair, const b2Contact& contact) {
    if (contact.GetManifold()->pointCount == 0) return;
    b2WorldManifold manifold;
    contact.GetWorldManifold(&manifold);
    // The library's normal points from its first fixture to the second.
    bool isFirst = &ShapeState::Of(const_cast<b2Fixture*>(contact.GetFixtureA())) == pair.Shapes[0];
    // Stored normals point to the younger side. If the younger one has the first fixture, the
    // library's normal leads away from it and is turned round.
    Vector2 normal(manifold.normal.x, manifold.normal.y);
    for (int i = 0; i < contact.GetManifold()->pointCount; ++i, ++pair.PointCount)
        _points.push_back({ToUnits(manifold.points[i]), isFirst ? -normal : normal});
}

void ContactPairs::Remove(Pair& pair) {
    pair.IsGone = true;
    // If nobody has heard the begin, nobody is owed an end.
    if (pair.Told[0] || pair.Told[1]) _removed.push_back(pair);
}

void ContactPairs::Tell() {
    Compare();
    size_t natural = _ended.size();
    _ended.insert(_ended.end(), _removed.begin(), _removed.end());
    // Emptied before a hook runs, so that pairs which the hooks remove are kept for later.
    _removed.clear();
    for (size_t i = natural; i < _ended.size(); ++i) _ended[i].IsGone = true;
    std::sort(_ended.begin(), _ended.end());

    // Hooks may end pairs on the way, but none comes or moves.
    for (Pair& pair : _ended) TellEnd(pair);
    _ended.clear();
    for (Event event : {Event::Begin, Event::Stay})
        for (Pair& pair : _pairs)
            for (int side : {0, 1})
                if (!pair.IsGone && pair.IsNew == (event == Event::Begin)) Tell(pair, side, event);
}

void ContactPairs::TellRemovals() {
    // End hooks may remove further pairs, hence the loop. _ended has to be empty on entry, as the
    // swap makes it the new list of removals.
    while (!_removed.empty()) {
        std::swap(_ended, _removed);
        for (Pair& pair : _ended) TellEnd(pair);
        _ended.clear();
    }
}

void ContactPairs::TellEnd(Pair& pair) {
    _isTellingRemoval = pair.IsGone;
    for (int side : {0, 1}) Tell(pair, side, Event::End);
    _isTellingRemoval = false;
}

// Tells the components of the collider's object, then those of its body's. Only who has heard the
// begin hears more.
void ContactPairs::Tell(Pair& pair, int side, Event event) {
    SceneObject* own = &pair.Shapes[side]->Owner.Node();
    SceneObject* body = pair.BodyObjects[side];
    uint8_t& told = pair.Told[side];
    uint8_t reached = 0;
    for (SceneObject* object : {own, body == own ? nullptr : body}) {
        for (size_t i = 0; object && i < object->Components().size(); ++reached) {
            if (event != Event::End && (pair.IsGone || !IsOn(*pair.Shapes[0]) || !IsOn(*pair.Shapes[1]))) return;
            // Set before the call, because a hook that ends the pair has it copied to _removed at
            // once. If the second of three components does so, told is 2: the first two are
            // reached by the end, the third by nothing more.
            if (event == Event::Begin)
                told = reached + 1;
            else if (reached >= told)
                return;
            Component* component = object->Components()[i];
            bool listens = object->IsActive() && component->Class().Hooks & HookOf(pair.IsTrigger, int(event));
            if (listens) Call(*component, pair, side, event);
            // Unless it has removed itself.
            if (i < object->Components().size() && object->Components()[i] == component) ++i;
        }
    }
    if (event == Event::Begin) told = Everybody;
}

void ContactPairs::Call(Component& listener, const Pair& pair, int side, Event event) {
    Collider& other = pair.Shapes[1 - side]->Owner;
    SceneObjectAccess::Guarded(listener, [&](Component& component) {
        if (pair.IsTrigger) {
            if (event == Event::Begin)
                component.OnTriggerEntered(other);
            else if (event == Event::Stay)
                component.OnTriggerStaying(other);
            else
                component.OnTriggerExited(other);
            return;
        }
        _heard.clear();
        // The points are those of the newest step, so an end comes without. The older side gets
        // the normals reversed, so that each side sees them point to itself.
        if (event != Event::End)
            for (uint32_t i = pair.FirstPoint; i < pair.FirstPoint + pair.PointCount; ++i)
                _heard.push_back({_points[i].Position, side == 0 ? _points[i].Normal : -_points[i].Normal});
        SceneObject* body = pair.BodyObjects[1 - side];
        Contact contact{&pair.Shapes[side]->Owner, &other, body ? body : &other.Node(), _heard};
        if (event == Event::Begin)
            component.OnContactBegan(contact);
        else if (event == Event::Stay)
            component.OnContactStaying(contact);
        else
            component.OnContactEnded(contact);
    });
}

}  // namespace engine
