#pragma once
#include "engine/physics/world/ShapeState.h"

namespace engine {

class ContactPairs;

// The library compares two colliders only when one has a dynamic body. This finds the triggers among
// the others that overlap, whenever a node or a body without forces has moved one of them.
class MoverOverlaps {
public:
    void Added(ShapeState& shape);
    void Moved(ShapeState& shape);
    void Reshaped(ShapeState& shape);
    void Remove(ShapeState& shape);
    void Find(b2World& world);
    void Note(ContactPairs& pairs) const;

private:
    struct Overlap {
        ShapeState *A, *B;
    };
    void Find(b2World& world, ShapeState& shape);
    static bool AreTogether(const ShapeState& a, const ShapeState& b);

    std::vector<ShapeState*> _moved, _added;  // since the last step
    std::vector<Overlap> _overlaps;
};

}  // namespace engine
