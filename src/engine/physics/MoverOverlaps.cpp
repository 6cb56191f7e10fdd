/*
 * Finds overlaps that involve a trigger between shapes whose bodies are not dynamic, pairs for
 * which Box2D makes no contacts. Moved and Added collect the shapes to look at, Find brings the
 * list of overlaps up to date, and Note reports the whole list to the contact pairs. The lists
 * hold plain pointers, so a shape must be passed to Remove before it goes away.
 */
#include "engine/physics/MoverOverlaps.h"

#include "engine/physics/ContactPairs.h"
#include "engine/physics/PhysicsWorld.h"

namespace engine {

namespace {

bool IsDynamic(const ShapeState& shape) { return shape.Body && shape.Body->GetType() == b2_dynamicBody; }

bool DoOverlap(const ShapeState& a, const ShapeState& b) {
    for (b2Fixture* one : a.Fixtures)
        for (b2Fixture* other : b.Fixtures)
            if (b2TestOverlap(one->GetShape(), 0, other->GetShape(), 0, a.Body->GetTransform(), b.Body->GetTransform()))
                return true;
    return false;
}

}  // namespace

void MoverOverlaps::Moved(ShapeState& shape) {
    // The flag keeps a shape from entering the list twice.
    if (shape.IsMoved || IsDynamic(shape)) return;
    shape.IsMoved = true;
    _moved.push_back(&shape);
}

// Being put to its place doesn't count as a move, or each new part of a level would be compared with
// itself. But a trigger that appears notices the older triggers there.
void MoverOverlaps::Added(ShapeState& shape) {
    if (!shape.IsTrigger || IsDynamic(shape)) return;
    shape.IsAdded = true;
    _added.push_back(&shape);
}

void MoverOverlaps::Remove(const ShapeState& shape) {
    if (shape.IsMoved) std::erase(_moved, &shape);
    if (shape.IsAdded) std::erase(_added, &shape);
    std::erase_if(_overlaps, [&](const Overlap& overlap) { return overlap.A == &shape || overlap.B == &shape; });
}

void MoverOverlaps::Find(b2World& world) {
    if (_moved.empty() && _added.empty()) return;
    // Only overlaps with a moved shape are dropped and searched anew; those between resting shapes
    // stay valid.
    std::erase_if(_overlaps, [](const Overlap& overlap) { return overlap.A->IsMoved || overlap.B->IsMoved; });
    for (ShapeState* shape : _moved) Find(world, *shape);
    for (ShapeState* shape : _added)
        if (!shape->IsMoved) Find(world, *shape);
    // The flags are cleared only after all searches, because each search reads those of the other
    // shape.
    for (ShapeState* shape : _moved) shape->IsMoved = false;
    for (ShapeState* shape : _added) shape->IsAdded = false;
    _moved.clear();
    _added.clear();
}

void MoverOverlaps::Find(b2World& world, ShapeState& shape) {
    if (!shape.Body || !shape.Body->IsEnabled()) return;
    size_t first = _overlaps.size();
    auto look = [&](b2Fixture* fixture) {
        ShapeState& other = StateOf(fixture);
        if (other.Body == shape.Body || IsDynamic(other) || !(shape.IsTrigger || other.IsTrigger)) return;
        // Two moved shapes find each other twice, so only the one with the lower id records the
        // pair: 3 records 7, 7 skips 3. A shape that was merely added looks for triggers that are
        // neither new nor moved; a moved one finds it by itself.
        if (shape.IsMoved ? other.IsMoved && other.Owner.Id() < shape.Owner.Id() : !other.IsTrigger || other.IsAdded || other.IsMoved)
            return;
        // Shapes can have several fixtures, so the same pair may turn up again. Entries from this
        // search begin at first, and there A is always this shape.
        bool isKnown = std::any_of(_overlaps.begin() + ptrdiff_t(first), _overlaps.end(),
                                   [&](const Overlap& overlap) { return overlap.B == &other; });
        if (!isKnown && PhysicsWorld::Meet(shape, other) && DoOverlap(shape, other)) _overlaps.push_back({&shape, &other});
    };
    for (b2Fixture* fixture : shape.Fixtures) {
        b2AABB box;
        fixture->GetShape()->ComputeAABB(&box, shape.Body->GetTransform(), 0);
        ForEachFixtureIn(world, box, look);
    }
}

void MoverOverlaps::Note(ContactPairs& pairs) const {
    // Overlaps of shapes at rest are noted too, so a pair lasts through steps in which nothing
    // moves.
    for (const Overlap& overlap : _overlaps) pairs.Note(*overlap.A, *overlap.B, nullptr);
}

}  // namespace engine
