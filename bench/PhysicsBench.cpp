#include <benchmark/benchmark.h>

#include "engine/core/Loop.h"
#include "engine/core/Time.h"
#include "engine/physics/SoftBall.h"
#include "engine/physics/world/PhysicsWorld.h"
#include "support/Allocations.h"

using namespace engine;

namespace {

constexpr float End = 12000;  // of the ground
constexpr float Speed = 300;

float Height(float x) { return 16 * std::sin(x / 160); }

template <class T> T& Add(std::string name, Vector2 position, bool isTrigger) {
    SceneObject* object = SceneObject::Create(std::move(name));
    object->SetPosition(position);
    T* collider = object->Add<T>();
    collider->SetTrigger(isTrigger);
    return *collider;
}

// Waved ground with pickups and sensors, as in a level, and a ball that rolls along with a ring around it.
struct Level {
    SoftBall Ball{{100, 60}};
    SceneObject* Ring = &Add<CircleCollider>("ring", {100, 60}, true).Node();

    Level() {
        Ring->Get<CircleCollider>()->SetRadius(80);
        for (float x = 0; x < End; x += 100) {
            std::vector<Vector2> piece;
            for (float at = x; at <= x + 100; at += 10) piece.push_back({at, Height(at)});
            piece.insert(piece.end(), {{x + 100, -100}, {x, -100}});
            Add<PolygonCollider>("ground", {0, 0}, false).SetPoints(piece);
            Add<CircleCollider>("pickup", {x, Height(x) + 30}, true);
            if (int(x) % 400 == 0) Add<BoxCollider>("sensor", {x, 50}, true).SetSize({150, 300});
        }
    }
    void Step() {
        Ball.Core->SetVelocity({Speed, Ball.Core->Velocity().y});
        Ring->SetPosition(Ball.Core->Position());
        PhysicsWorld::Get().Step();
    }
};

// The same bodies, shapes and joints in a world of the library alone.
class Bare {
public:
    Bare(b2World& original, const Level& level) : _world(original.GetGravity()) {
        for (b2Body* body = original.GetBodyList(); body; body = body->GetNext()) _bodies[body] = Copy(*body);
        PhysicsWorld::Get().ForEachJoint([&](const Joint& joint) { Copy(joint.State()); });
        _core = _bodies[level.Ball.Core->State().Body];
        _ring = _bodies[level.Ring->Get<Collider>()->State().Body];
    }
    void Step() {
        _core->SetLinearVelocity({Speed / UnitsPerMetre, _core->GetLinearVelocity().y});
        _ring->SetTransform(_core->GetPosition(), 0);
        _world.Step(Time::Step(), 8, 3);
    }
    Vector2 BallPosition() const { return ToUnits(_core->GetPosition()); }

private:
    b2Body* Copy(b2Body& body) {
        b2BodyDef definition;
        definition.type = body.GetType();
        definition.position = body.GetPosition();
        definition.angle = body.GetAngle();
        definition.bullet = body.IsBullet();
        definition.allowSleep = body.IsSleepingAllowed();
        b2Body* copy = _world.CreateBody(&definition);
        for (b2Fixture* fixture = body.GetFixtureList(); fixture; fixture = fixture->GetNext()) {
            b2FixtureDef shape;
            shape.shape = fixture->GetShape();
            shape.isSensor = fixture->IsSensor();
            if (body.GetType() == b2_dynamicBody) shape.filter.groupIndex = -1;  // the ball's parts pass each other
            copy->CreateFixture(&shape);
        }
        b2MassData mass;
        body.GetMassData(&mass);
        copy->SetMassData(&mass);
        return copy;
    }
    void Copy(const JointState& joint) {
        b2DistanceJointDef definition;
        definition.bodyA = _bodies[joint.Bodies[0]->Body];
        definition.bodyB = _bodies[joint.Bodies[1]->Body];
        definition.localAnchorA = joint.Anchors[0];
        definition.localAnchorB = joint.Anchors[1];
        if (auto* limit = dynamic_cast<DistanceLimit*>(&joint.Owner)) definition.maxLength = limit->Distance() / UnitsPerMetre;
        else b2LinearStiffness(definition.stiffness, definition.damping, 5, 0.5f, definition.bodyA, definition.bodyB);
        _world.CreateJoint(&definition);
    }

    b2World _world;
    std::unordered_map<b2Body*, b2Body*> _bodies;
    b2Body *_core, *_ring;
};

template <class F> double SecondsFor(int steps, F step) {
    auto start = std::chrono::steady_clock::now();
    for (int i = 0; i < steps; ++i) step();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

// The cost of everything around the library: at most 1.3 times a bare world, and no memory.
void PhysicsStep(benchmark::State& state) {
    constexpr int Steps = 60;
    double ours = 0, bare = 0;
    int64_t allocations = 0, steps = 0;
    for (auto _ : state) {
        state.PauseTiming();
        Level level;
        for (int i = 0; i < 120; ++i) level.Step();  // until it rolls
        Bare copy(PhysicsWorld::Get().Library(), level);
        for (int i = 0; i < 10; ++i) copy.Step(), level.Step();
        state.ResumeTiming();
        // By turns, so that both see the same machine.
        for (int turn = 0; turn < 20; ++turn) {
            int64_t before = CountAllocations();
            ours += SecondsFor(Steps, [&] { level.Step(); });
            allocations += CountAllocations() - before;
            bare += SecondsFor(Steps, [&] { copy.Step(); });
            steps += Steps;
        }
        state.PauseTiming();
        if (glm::distance(copy.BallPosition(), level.Ball.Core->Position()) > 100) state.SkipWithError("the balls went apart");
        Loop::Clear();
        state.ResumeTiming();
    }
    state.counters["step_us"] = ours / double(steps) * 1e6;
    state.counters["bare_us"] = bare / double(steps) * 1e6;
    state.counters["ratio"] = ours / bare;
    state.counters["allocations"] = double(allocations) / double(steps);
}
BENCHMARK(PhysicsStep)->Unit(benchmark::kMillisecond);

}  // namespace

