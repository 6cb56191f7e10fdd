// The steps of the scene "contacts" against a world of the physics library alone. In both the ball rolls
// over one whole stretch; in the scene it also collects, breaks and builds what lies on its way.
#include "Ratio.h"
#include "devtools/testbench/ContactBench.h"
#include "engine/core/Loop.h"
#include "engine/physics/PhysicsSettings.h"
#include "engine/physics/world/PhysicsWorld.h"
#include "simulation/ball/SoftBody2D.h"

namespace {

constexpr int Steps = 460;
constexpr float LeastWay = 1700;  // units; a ball that got stuck would measure nothing

// Set only while ContactSteps rolls its ball. At null the two hooks below leave the timer alone,
// so the frames that StartScene needs are not timed by them.
benchmark::State* Timed = nullptr;

// Of a frame only the step counts: its hooks, the world, the poses and the events.
const bool isJoined = [] {
    // The high number puts both hooks behind the others of their phase: the clock starts when
    // Input is through and stops when Step is through.
    constexpr int Last = 1'000'000;
    Loop::Join(Loop::Phase::Input, Last, [] {
        if (Timed) Timed->ResumeTiming();
    });
    Loop::Join(Loop::Phase::Step, Last, [] {
        if (Timed) Timed->PauseTiming();
    });
    return true;
}();

// Rolls until there is ground for a whole stretch ahead.
RollingBall& StartScene() {
    Scenes::Load("contacts");
    Loop::Frames(1);
    while (Scenes::FindAll<StretchExit>().size() < 2) Loop::Frames(1);
    Loop::Frames(1);
    return *Scenes::FindFirst<RollingBall>();
}

// The same bodies, shapes and joints, which meet as they do in the scene.
class BareWorld {
public:
    // Copies the running scene in an order that matters: bodies first, since joints and the parts
    // of the ball are looked up by their original body. Speed and push go from units to metres, in
    // which the library counts. Step works on the copied bodies alone, so the scene may be cleared
    // afterwards.
    explicit BareWorld(const RollingBall& rolling)
        : _world(PhysicsWorld::Get().Library().GetGravity()),
          _speed(rolling.Speed / UnitsPerMetre),
          _push(rolling.Push / UnitsPerMetre) {
        for (b2Body* body = PhysicsWorld::Get().Library().GetBodyList(); body; body = body->GetNext())
            _bodies[body] = Copy(*body);
        PhysicsWorld::Get().ForEachJoint([&](const Joint& joint) { Copy(joint.State()); });
        for (Rigidbody* body : rolling.Ball->Node().GetAllInChildren<Rigidbody>())
            _ball.push_back(_bodies[body->State().Body]);
        _core = _bodies[rolling.Ball->Body->State().Body];
        _ring = _bodies[rolling.Company->GetInChildren<Collider>()->State().Body];
    }
    void Step() {
        // Each body of the ball gets the push while the core is slower than the wanted speed: a
        // push of 12 over a step of 1/60 s adds 0.2 m/s.
        if (_core->GetLinearVelocity().x < _speed)
            for (b2Body* body : _ball)
                body->SetLinearVelocity(body->GetLinearVelocity() + b2Vec2(_push * Time::Step(), 0));
        // Moved by hand onto the core before the world steps, so that its contacts are found at
        // the ball's present place.
        _ring->SetTransform(_core->GetPosition(), 0);
        _world.Step(Time::Step(), _settings.VelocityIterations, _settings.PositionIterations);
    }
    float BallX() const { return ToUnits(_core->GetPosition()).x; }

private:
    b2Body* Copy(b2Body& body) {
        b2BodyDef definition;
        definition.type = body.GetType();
        definition.position = body.GetPosition();
        definition.angle = body.GetAngle();
        definition.linearVelocity = body.GetLinearVelocity();
        definition.angularVelocity = body.GetAngularVelocity();
        definition.linearDamping = body.GetLinearDamping();
        definition.bullet = body.IsBullet();
        definition.allowSleep = body.IsSleepingAllowed();
        b2Body* copy = _world.CreateBody(&definition);
        for (b2Fixture* fixture = body.GetFixtureList(); fixture; fixture = fixture->GetNext()) {
            const ShapeState& original = ShapeState::Of(fixture);
            b2FixtureDef shape;
            shape.shape = fixture->GetShape();
            shape.friction = original.Surface().Friction();
            shape.isSensor = fixture->IsSensor() || original.Owner.Get<TouchBreaks>();  // nothing breaks here
            // Only the ball is dynamic: it meets everything but itself.
            if (original.IsDynamic()) shape.filter.groupIndex = -1;
            // An empty mask meets no category, so the fixture stays in the world but touches
            // nothing.
            if (original.Layer == Layers::Find("Magnet")) shape.filter.maskBits = 0;
            copy->CreateFixture(&shape);
        }
        // The fixtures above are made without density and give no mass, so it is taken over whole
        // from the original, after them.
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
        // Length zero with a most length is a rope: free up to the limit, held beyond it. A spring
        // gets stiffness instead and pulls its ends together.
        definition.length = 0;
        if (auto* limit = dynamic_cast<DistanceLimit*>(&joint.Owner))
            definition.maxLength = limit->Distance() / UnitsPerMetre;
        // Stiffness follows from the masses of both bodies, so these must have been copied
        // already. Two bodies of 2 kg count as 1 kg; at 1 Hz that makes about 39.5 N/m.
        if (auto* spring = dynamic_cast<SpringJoint*>(&joint.Owner))
            b2LinearStiffness(definition.stiffness, definition.damping, spring->Frequency(), spring->Damping(),
                              definition.bodyA, definition.bodyB);
        _world.CreateJoint(&definition);
    }

    const PhysicsSettings& _settings = PhysicsSettings::Get();
    b2World _world;
    float _speed, _push;
    std::unordered_map<b2Body*, b2Body*> _bodies;
    std::vector<b2Body*> _ball;
    b2Body *_core, *_ring;
};

void ContactSteps(benchmark::State& state) {
    for (auto _ : state) {
        state.PauseTiming();
        SoftBody2D& ball = *StartScene().Ball;
        float start = ball.Position().x;
        Timed = &state;
        Loop::Frames(Steps);
        Timed = nullptr;
        bool hasRolled = ball.Position().x - start > LeastWay;
        // Clears the scene that ball refers to, so the way has to be measured before.
        Loop::Clear();
        state.ResumeTiming();
        if (!hasRolled) state.SkipWithError("the ball got stuck");
    }
}

void BareSteps(benchmark::State& state) {
    for (auto _ : state) {
        state.PauseTiming();
        BareWorld bare(StartScene());
        Loop::Clear();
        bare.Step();  // finds its contacts
        float start = bare.BallX();
        for (int i = 0; i < Steps; ++i) {
            state.ResumeTiming();
            bare.Step();
            state.PauseTiming();
        }
        state.ResumeTiming();
        if (bare.BallX() - start <= LeastWay) state.SkipWithError("the ball got stuck");
    }
}

}  // namespace

// The scene's step may take up to 1.3 times as long as the bare one: 10 ms for 460 bare steps
// leave it 13 ms.
RATIO("the physics step of the scene contacts", "a bare world's", 1.3, ContactSteps, BareSteps);
