/*
 * An engine joint gets its counterpart in the physics world here, and loses it again. Building
 * waits until both bodies are in the world, settles the automatic anchor and the angle once, and
 * enters the joint with its bodies. The class of the owner decides which library joint is made, if
 * any. Taking it down undoes the entries but keeps what was settled, so a joint can be built again
 * as it began. Both ways the own body's fixtures are filtered anew, since a joint has a say in who
 * collides.
 */
#include "engine/physics/world/JointState.h"

namespace engine {

namespace {

// The library keeps anchors at least 0.16 units apart. That would push what hangs on a point off it.
struct Slack : b2DistanceJoint {
    // A length is never negative, so with this minimum the lower limit never acts. The pointer to
    // the member is formed through the derived class, which may name what is protected in the
    // base.
    static void RemoveLeast(b2DistanceJoint& joint) { joint.*(&Slack::m_minLength) = -1e3f; }
};

b2Joint* MakeLimit(b2World& world, const DistanceLimit& limit, b2DistanceJointDef definition) {
    definition.maxLength = std::max(limit.Distance(), 0.f) / UnitsPerMetre;
    auto* joint = static_cast<b2DistanceJoint*>(world.CreateJoint(&definition));
    // Has to follow the creation, which raises the minimum to the library's own least value.
    Slack::RemoveLeast(*joint);
    return joint;
}

// The library counts the connected body's angle against the own one's, which gives the limits their sense.
b2Joint* MakeHinge(b2World& world, const HingeJoint& hinge, b2RevoluteJointDef definition) {
    definition.enableLimit = hinge.HasLimits();
    // The limits may be given in either order, but the library wants the lower one first.
    definition.lowerAngle = std::min(hinge.LowerLimit(), hinge.UpperLimit()) * DegreesToRadians;
    definition.upperAngle = std::max(hinge.LowerLimit(), hinge.UpperLimit()) * DegreesToRadians;
    // A body that has turned several times hangs within its limits all the same.
    float angle = definition.bodyB->GetAngle() - definition.bodyA->GetAngle();
    float middle = (definition.lowerAngle + definition.upperAngle) / 2;
    // Takes off the whole turns that bring the angle nearest to the middle of the limits. At 750
    // degrees with limits 0 and 90, (750 - 45) / 360 rounds to 2, so the joint starts from 720 and
    // sees 30.
    definition.referenceAngle = 2 * Pi * std::round((angle - middle) / (2 * Pi));
    return world.CreateJoint(&definition);
}

// Makes the library ask again, at the next step, which of the touching fixtures may collide.
void MeetAnew(b2Body& body) {
    for (b2Fixture* fixture = body.GetFixtureList(); fixture; fixture = fixture->GetNext()) fixture->Refilter();
}

b2Vec2 InBody(const Rigidbody* body, Vector2 anchor) {
    return ToMetres(body ? FrameInBody(body->Node(), body->Node()) * anchor : anchor);
}

}  // namespace

void JointState::Build(b2World& world, b2Body& still) {
    Rigidbody *own = Owner.Body(), *connected = Connected;
    // A reference that was set but whose body is gone is not the world: it yields null, and the
    // next check but one leaves.
    bool isToWorld = Connected == Ref<Rigidbody>();
    if (IsBuilt || !own || !own->State().Body || own == connected) return;
    if (!isToWorld && (!connected || !connected->State().Body)) return;
    b2Body &a = *own->State().Body, &b = isToWorld ? still : *connected->State().Body;
    // Only the first build reads the pose. Later ones keep it, or a joint switched off and on
    // would take over wherever the bodies had drifted.
    if (!HasBegun) {
        if (IsAutoAnchor) ConnectedAnchor = Owner.ConnectedAnchor();
        Angle = b.GetAngle() - a.GetAngle();
        HasBegun = true;
    }
    Anchors[0] = InBody(own, Anchor);
    Anchors[1] = InBody(connected, ConnectedAnchor);
    Bodies[0] = &own->State();
    Bodies[1] = isToWorld ? nullptr : &connected->State();
    Built = Make(world, a, b);
    IsBuilt = true;
    // Springs are entered too, though they have no library joint. Sleeping bodies wouldn't notice
    // the new joint.
    for (BodyState* body : Bodies)
        if (body) {
            body->Joints.push_back(this);
            Wake(*body->Body);
        }
    MeetAnew(a);
}

void JointState::Unbuild(b2World& world) {
    if (!IsBuilt) return;
    IsBuilt = false;
    // The library destroys joints along with a body, so this has to run while both bodies still
    // exist.
    if (Built) world.DestroyJoint(Built);
    Built = nullptr;
    // Taken before the loop, which clears the entries.
    b2Body& own = *Bodies[0]->Body;
    for (BodyState*& body : Bodies)
        if (body) {
            std::erase(body->Joints, this);
            Wake(*body->Body);
            body = nullptr;
        }
    MeetAnew(own);
}

b2Joint* JointState::Make(b2World& world, b2Body& own, b2Body& connected) const {
    auto define = [&](auto definition) {
        definition.bodyA = &own;
        definition.bodyB = &connected;
        definition.localAnchorA = Anchors[0];
        definition.localAnchorB = Anchors[1];
        // Who collides is decided by ShapeState::Meet: the library would silence triggers too.
        definition.collideConnected = true;
        return definition;
    };
    if (auto* limit = dynamic_cast<DistanceLimit*>(&Owner))
        return MakeLimit(world, *limit, define(b2DistanceJointDef()));
    if (auto* hinge = dynamic_cast<HingeJoint*>(&Owner)) return MakeHinge(world, *hinge, define(b2RevoluteJointDef()));
    // Null is a valid result here, which is why IsBuilt is kept apart from Built.
    if (dynamic_cast<SpringJoint*>(&Owner)) return nullptr;
    // Whatever is none of the kinds above is welded, at the angle the bodies had when the joint
    // began.
    b2WeldJointDef weld = define(b2WeldJointDef());
    weld.referenceAngle = Angle;
    return world.CreateJoint(&weld);
}

}  // namespace engine
