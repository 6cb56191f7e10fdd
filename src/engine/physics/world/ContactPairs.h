#pragma once
#include "engine/physics/Contact.h"
#include "engine/physics/world/ShapeState.h"

namespace engine {

// The pairs of colliders that touch, and what their objects are told of it: one begin, then a stay in
// each later step, then one end.
class ContactPairs {
public:
    struct Touch {
        uint64_t Younger, Older;  // creation numbers: the order of telling
        ShapeState* Shapes[2];    // the younger one first
        b2Contact* Contact;       // none where the library compares nothing

        bool operator<(const Touch& t) const { return Younger != t.Younger ? Younger < t.Younger : Older < t.Older; }
        bool IsSamePair(const Touch& t) const { return Younger == t.Younger && Older == t.Older; }
    };
    struct Pair : Touch {
        Ref<SceneObject> BodyObjects[2];
        uint8_t Told[2] = {0, 0};  // how many components of each side have heard the begin
        bool IsTrigger = false, IsNew = true, IsGone = false;
        uint32_t FirstPoint = 0, PointCount = 0;
    };

    // After a step: note what touches, in any order and as often as it comes up, then tell everybody.
    void Note(ShapeState& a, ShapeState& b, b2Contact* contact);
    void Tell();

    // Ends all pairs of a collider that leaves the world, or those that `isParted` picks.
    void Remove(const ShapeState& shape) {
        Remove(shape, [](const Pair&) { return true; });
    }
    template <class F>
    void Remove(const ShapeState& shape, F isParted) {
        for (Pair& pair : _pairs)
            if (!pair.IsGone && (pair.Shapes[0] == &shape || pair.Shapes[1] == &shape) && isParted(pair)) Remove(pair);
    }
    // Tells of the ends by removal that came up since.
    void TellRemovals();

    const std::vector<Pair>& All() const { return _pairs; }
    template <class F>
    void ForEachPoint(F call) const {
        for (const ContactPoint& point : _points) call(point);
    }
    bool IsTellingRemoval() const { return _isTellingRemoval; }

private:
    enum class Event { Begin, Stay, End };
    void Remove(Pair& pair);
    void Compare();
    void TakePoints(Pair& pair, const b2Contact& contact);
    void TellEnd(Pair& pair);
    void Tell(Pair& pair, int side, Event event);
    void Call(Component& listener, const Pair& pair, int side, Event event);

    std::vector<Touch> _touches;         // of the newest step
    std::vector<Pair> _pairs, _before;   // in the order of telling
    std::vector<Pair> _ended, _removed;  // still to be told
    std::vector<ContactPoint> _points;   // of the newest step; normals point to the younger side
    std::vector<ContactPoint> _heard;    // as one side sees them
    bool _isTellingRemoval = false;
};

}  // namespace engine
