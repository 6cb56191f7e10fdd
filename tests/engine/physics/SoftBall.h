/*
 * Builds a soft body for tests out of circles and joints, all under one inactive root that is
 * switched on last. AddBody makes each circle, and Tie fastens a ring joint to a place on the
 * core, so these places turn with the core. The ring bodies do not collide with each other and are
 * held in shape by their joints to the core alone.
 */
#pragma once
#include "engine/core/SceneObject.h"
#include "engine/physics/Physics.h"

// A ball of 17 bodies: a heavy core and a ring of 16 around it, each on a spring with two limits.
namespace engine {

struct SoftBall {
    // The struct has no destructor, so whoever made the ball destroys Root, after which the other
    // pointers must not be used.
    SceneObject* Root;
    Rigidbody* Core;
    std::vector<Rigidbody*> Ring;

    explicit SoftBall(Vector2 position) {
        Root = SceneObject::Create("ball");
        Root->SetActive(false);
        Root->SetPosition(position);
        Core = AddBody(SceneObject::Create("core", Root), 8);
        Core->SetMass(60);
        for (int i = 0; i < 16; ++i) {
            // Sixteen steps of 22.5 degrees close the circle, clockwise from the right.
            Vector2 place = Rotated({18, 0}, float(i) * -22.5f);
            SceneObject* node = SceneObject::Create("ring" + std::to_string(i), Root);
            node->SetLocalPosition(place);
            Rigidbody* body = AddBody(node, 5);
            body->SetAutoMass(true);
            body->SetRotationFrozen(true);
            node->Get<Collider>()->SetDensity(0.05f);
            // The body may stray 8 from its own place, yet no more than 21 from the core's centre.
            // As it rests at 18, it can give way inwards much further than outwards.
            Tie(node->Add<DistanceLimit>(), place)->SetDistance(8);
            Tie(node->Add<DistanceLimit>(), {0, 0})->SetDistance(21);
            SpringJoint* spring = Tie(node->Add<SpringJoint>(), place);
            spring->SetFrequency(5);
            spring->SetDamping(0.5f);
            Ring.push_back(body);
        }
        // Neighbours are about 7 apart with radii of 5, so they overlap from the start and would
        // push the ring open.
        for (Rigidbody* a : Ring)
            for (Rigidbody* b : Ring) Physics::Ignore(*a->Get<Collider>(), *b->Get<Collider>());
        Root->SetActive(true);
    }

private:
    static Rigidbody* AddBody(SceneObject* node, float radius) {
        Rigidbody* body = node->Add<Rigidbody>();
        body->SetContinuous(true);
        body->SetCanSleep(false);
        node->Add<CircleCollider>()->SetRadius(radius);
        return body;
    }
    template <class T>
    T* Tie(T* joint, Vector2 place) const {
        joint->SetConnectedBody(Core);
        joint->SetConnectedAnchor(place);
        return joint;
    }
};

}  // namespace engine
