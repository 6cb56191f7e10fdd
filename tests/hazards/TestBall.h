/*
 * Builds a minimal ball and rider by hand, without templates, for tests that need just their parts
 * and links. The constructor wires up the ball on an inactive node and activates it last;
 * ThrowRider does the same for a ragdoll and ties it to that ball. What a hazard did can then be
 * read from the ball's list of effects.
 */
#pragma once
#include "engine/physics/Physics.h"
#include "simulation/ball/AttachedObject.h"
#include "simulation/ball/SoftBody2D.h"
#include "simulation/ball/Vazi.h"
#include "simulation/effects/ChangeLifetimeEffect.h"
#include "simulation/effects/Health.h"
#include "simulation/effects/Lifetime.h"
#include "simulation/rider/LunsaRagdoll.h"
#include "simulation/run/GameManager.h"

// A ball of a single body, with circles on it as a test needs them, and its rider's ragdoll.
struct TestBall {
    Vazi* Ball;
    Rigidbody* Body;

    explicit TestBall(Vector2 position, std::initializer_list<Vector2> circles = {{0, 0}}) {
        SceneObject* node = SceneObject::Create("Vazi");
        // Inactive until all fields are set, so that no component starts up with its references
        // still empty.
        node->SetActive(false);
        node->SetPosition(position);
        Body = AddBody(*node, "Vazi");
        // A manager left by an earlier ball is used again rather than doubled.
        if (!GameManager::Instance()) SceneObject::Create("GameManager")->Add<GameManager>();
        Ball = node->Add<Vazi>();
        Ball->SetEnabled(false);  // it neither drains nor thrusts
        Ball->Rigidbody = Body;
        Ball->HealthModule = node->Add<Health>();
        Ball->HealthModule->Init(Ball);
        Ball->Lifetime = node->Add<Lifetime>();
        Ball->Lifetime->Vazi = Ball;
        Ball->SoftBody = node->Add<SoftBody2D>();
        Ball->SoftBody->Body = Body;
        Ball->SoftBody->Mesh = node->Add<MeshRenderer>();
        Ball->SoftBody->CollidersRoot = SceneObject::Create("Colliders", node);  // no ring
        // The circles have no bodies of their own, so they all move with Body. Several of them let
        // a test touch one hazard with more than one collider at once.
        for (Vector2 place : circles) {
            SceneObject* circle = SceneObject::Create("Circle", node);
            circle->SetLocalPosition(place);
            circle->SetLayer(Layers::Find("SoftCollider"));
            circle->Add<CircleCollider>()->SetRadius(5);
            // Leads from the circle that was touched back to the soft body it belongs to.
            circle->Add<AttachedObject>()->Object = Ball->SoftBody;
        }
        node->SetActive(true);
    }
    // Two bodies, the torso and a foot.
    LunsaRagdoll* ThrowRider(Vector2 position) const {
        SceneObject* node = SceneObject::Create("Ragdoll");
        node->SetActive(false);
        node->SetPosition(position);
        auto* ragdoll = node->Add<LunsaRagdoll>();
        ragdoll->Vazi = Ball;
        ragdoll->BodyTorso = AddBody(*node, "LunsaRagdoll");
        AddBody(*SceneObject::Create("Foot", node), "LunsaRagdoll");
        // The node is still inactive here, so an ordinary search would miss the bodies. Torso and
        // foot each get a collider and can touch a hazard separately.
        for (Rigidbody* body : node->GetAllInChildren<Rigidbody>(Inactive::Include))
            body->Node().Add<CircleCollider>()->SetRadius(5);
        ragdoll->SetEnabled(false);  // it looks for no end
        node->SetActive(true);
        // From here the ball knows its rider, as it would after a fall.
        Ball->LastRagdoll = ragdoll;
        return ragdoll;
    }
    // Counts the ChangeLifetime effects now in the ball's list, so one that has left the list is
    // no longer included.
    int Hits() const {
        return int(std::ranges::count(Ball->EffectList(), EffectType::ChangeLifetime,
                                      [](const auto& e) { return e->EffectType; }));
    }

private:
    static Rigidbody* AddBody(SceneObject& node, std::string_view layer) {
        node.SetLayer(Layers::Find(layer));
        auto* body = node.Add<Rigidbody>();
        // Weightless, so a body moves only when a test or a hazard moves it.
        body->SetGravityScale(0);
        return body;
    }
};
