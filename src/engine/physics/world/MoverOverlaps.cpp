/*
 * The library makes no contacts between two bodies that aren't dynamic, so overlaps of such shapes
 * with triggers are tracked here. Shapes that appear, move or change are queued, and Find then
 * drops outdated overlaps, searches around the queued shapes and empties the queues. What overlaps
 * stays listed until a shape moves or is removed, and Note reports the whole list to the contact
 * pairs. The lists hold bare pointers, so a shape has to be removed here before it is destroyed.
 */
#include "engine/physics/world/MoverOverlaps.h"

#include "engine/physics/world/ContactPairs.h"

namespace engine {

namespace {

bool DoOverlap(const ShapeState& a, const ShapeState& b) {
    for (b2Fixture* one : a.Fixtures)
        for (b2Fixture* other : b.Fixtures)
            if (b2TestOverlap(one->GetShape(), 0, other->GetShape(), 0, a.Body->GetTransform(), b.Body->GetTransform()))
                return true;
    return false;
}

}  // namespace

// Being put to its place doesn't count as a move, or each new part of a level would be compared with
// itself. But a trigger that appears notices the older triggers there.
void MoverOverlaps::Added(ShapeState& shape) {
    if (shape.IsDynamic()) return;
    // Also needed for shapes that are no triggers: AreTogether compares with it after the first
    // move.
    shape.Before = shape.Body->GetTransform();
    if (!shape.IsTrigger || shape.IsAdded) return;
    shape.IsAdded = true;
    _added.push_back(&shape);
}

void MoverOverlaps::Moved(ShapeState& shape) {
    // The flag keeps a shape from being queued twice, however often it moves before Find.
    if (shape.IsMoved || shape.IsDynamic()) return;
    shape.IsMoved = true;
    _moved.push_back(&shape);
}

void MoverOverlaps::Reshaped(ShapeState& shape) {
    shape.Before.Set({1e9f, 0}, 0);  // it was nowhere: nothing has kept its distance
    Moved(shape);
}

void MoverOverlaps::Remove(ShapeState& shape) {
    if (std::exchange(shape.IsMoved, false)) std::erase(_moved, &shape);
    if (std::exchange(shape.IsAdded, false)) std::erase(_added, &shape);
    std::erase_if(_overlaps, [&](const Overlap& overlap) { return overlap.A == &shape || overlap.B == &shape; });
}

// Parts of one object don't notice each other, and what is carried along together stays as it was.
bool MoverOverlaps::AreTogether(const ShapeState& a, const ShapeState& b) {
    const SceneObject &nodeA = a.Owner.Node(), &nodeB = b.Owner.Node();
    if (nodeA.IsBelow(&nodeB) || nodeB.IsBelow(&nodeA)) return true;
    // If only one of them has moved, they weren't carried along together.
    if (!a.IsMoved || !b.IsMoved) return false;
    // The place of one in the frame of the other, before and now. It stays the same when both were
    // moved or turned as one.
    b2Transform before = b2MulT(a.Before, b.Before), now = b2MulT(a.Body->GetTransform(), b.Body->GetTransform());
    // Far from the origin places are less exact.
    float exact = 1e-4f + 5e-7f * b.Body->GetPosition().Length();
    return b2Distance(before.p, now.p) <= exact && std::abs(before.q.s - now.q.s) < 1e-4f &&
           std::abs(before.q.c - now.q.c) < 1e-4f;
}

void MoverOverlaps::Find(b2World& world) {
    if (_moved.empty() && _added.empty()) return;
    // Overlaps of moved shapes are searched for afresh. Those carried along together must stay, as
    // the search below passes over them and would lose them.
    std::erase_if(_overlaps, [](const Overlap& overlap) {
        return (overlap.A->IsMoved || overlap.B->IsMoved) && !AreTogether(*overlap.A, *overlap.B);
    });
    for (ShapeState* shape : _moved) Find(world, *shape);
    for (ShapeState* shape : _added)
        if (!shape->IsMoved) Find(world, *shape);
    // The flags are cleared only after all searches, which use them to decide who looks for whom.
    for (ShapeState* shape : _moved) {
        shape->IsMoved = false;
        if (shape->Body) shape->Before = shape->Body->GetTransform();
    }
    for (ShapeState* shape : _added) shape->IsAdded = false;
    _moved.clear();
    _added.clear();
}

void MoverOverlaps::Find(b2World& world, ShapeState& shape) {
    if (!shape.Body || !shape.Body->IsEnabled()) return;
    // Overlaps from here on were found in this call, so only they can repeat a pair.
    size_t first = _overlaps.size();
    auto look = [&](b2Fixture* fixture) {
        ShapeState& other = ShapeState::Of(fixture);
        if (other.Body == shape.Body || other.IsDynamic() || !(shape.IsTrigger || other.IsTrigger)) return;
        // Each pair is taken once. When both have moved, the smaller id finds it: of 3 and 7, the
        // search for 3 does and the one for 7 skips it. A trigger that was only added looks for
        // triggers that are neither new nor moved; a moved shape finds the new ones itself.
        if (shape.IsMoved ? other.IsMoved && other.Owner.Id() < shape.Owner.Id()
                          : !other.IsTrigger || other.IsAdded || other.IsMoved)
            return;
        // Shapes made of several fixtures turn up several times.
        bool isKnown = std::any_of(_overlaps.begin() + ptrdiff_t(first), _overlaps.end(),
                                   [&](const Overlap& overlap) { return overlap.B == &other; });
        if (isKnown || AreTogether(shape, other) || !ShapeState::Meet(shape, other)) return;
        if (DoOverlap(shape, other)) _overlaps.push_back({&shape, &other});
    };
    for (b2Fixture* fixture : shape.Fixtures) {
        b2AABB box;
        // The box only gathers candidates, DoOverlap then tests the real shapes.
        fixture->GetShape()->ComputeAABB(&box, shape.Body->GetTransform(), 0);
        ForEachFixtureIn(world, box, look);
    }
}

void MoverOverlaps::Note(ContactPairs& pairs) const {
    for (const Overlap& overlap : _overlaps) pairs.Note(*overlap.A, *overlap.B, nullptr);
}

}  // namespace engine
