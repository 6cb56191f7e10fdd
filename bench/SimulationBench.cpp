/*
 * Measures what the simulation costs in two settings. BusyRun loads the level, loads two balls
 * with effects and keeps extra drops flying; BusyFrame warms it up and then takes processor time,
 * allocations and pool sizes frame by frame. The other pair rolls one soft ball over flat ground,
 * once through the game's own classes and once as the same circles and joints built straight in
 * Box2D, so that their ratio shows what the game's code adds. Both of these read their shape from
 * one template and take the same untimed steps first.
 */
#include "Ratio.h"
#include "engine/core/Loop.h"
#include "engine/core/Worker.h"
#include "engine/physics/PhysicsSettings.h"
#include "engine/physics/world/PhysicsWorld.h"
#include "engine/render/Window.h"
#include "simulation/ball/SoftBody2D.h"
#include "simulation/ball/Vazi.h"
#include "simulation/ball/WaterDrop.h"
#include "simulation/effects/BlockSweatpackUseEffect.h"
#include "simulation/effects/FrozenEffect.h"
#include "simulation/effects/GhostEffect.h"
#include "simulation/effects/Lifetime.h"
#include "simulation/effects/PowerupEffects.h"
#include "simulation/effects/SlowEffect.h"
#include "simulation/effects/SweatSputteringEffect.h"
#include "simulation/input/Player.h"
#include "simulation/run/GameManager.h"
#include "support/Allocations.h"
#include "support/GameContent.h"

namespace {

// ---- a frame of a run without its picture: at most 2 ms, and no memory ----

constexpr float Forever = 1e9f;
constexpr int Drops = 200;

// Two balls in a level. One thrusts to and fro through its first pattern under all effects that
// let it move, the other hangs there under all of them.
class BusyRun {
public:
    // The seed and the worker's mode come before the level is loaded, so that what loading draws
    // from them is the same each time. The start position is read only after the 300 frames, since
    // Frame() measures the way from there.
    BusyRun() {
        UseGameContent();
        if (Window::IsOpen()) Window::Open(Window::Kind::ForPictures);  // left by another benchmark
        Random::Seed(1);
        Worker::MakePredictable();
        Scenes::Load("level");
        Loop::Frames(300);  // the patterns and the countdown
        _ball = GameManager::Instance()->Vazi();
        _start = _ball->Position();
        _ball->Lifetime->CanEnd = false;
        // From here on the ball's commands are those that Frame() writes.
        Destroy(_ball->Get<Player>());
        Vazi* second = Clone(Scenes::Template("vazi"))->Get<Vazi>();
        second->Init(nullptr);
        second->Lifetime->CanEnd = false;
        second->SetStartingPosition(_start + Vector2(0, 150));
        for (Vazi* ball : {_ball.Get(), second}) GiveEffects(ball);
        _ball->ActivateEffect(std::make_shared<FrozenEffect>(nullptr, Forever, EffectType::Frozen));  // only its look
        second->ActivateEffect(std::make_shared<StunLockEffect>(second, Forever, EffectType::Stun));
        // KeepDropsFlying() stops at 200 entries, so this room is never outgrown. A list that grew
        // during the timed frames would count as an allocation of the game.
        _drops.reserve(2 * Drops);
    }
    void Frame() {
        float way = _ball->Position().x - _start.x;
        // Between 200 and 800 the last command stands, which makes the ball swing instead of
        // trembling about one point. It starts at 0 and is sent right; at 801 it is sent left and
        // stays so until it is below 200.
        if (way > 800 || way < 200) _ball->CommandDirection = {way < 200 ? 1 : -1, -0.1f};
        _ball->CommandSweatPack = true;
        KeepDropsFlying();
        Loop::Frames(1);
    }

private:
    // Called once for each ball, so that no effect object is shared between them. Forever is far
    // longer than all the frames of the benchmark, so the load stays the same to the last one.
    static void GiveEffects(Vazi* ball) {
        ball->ActivateEffect(std::make_shared<RuvizazMagnetEffect>(Forever, EffectType::Magnet));
        ball->ActivateEffect(std::make_shared<SweatNovaEffect>(Forever, EffectType::SweatNova));
        ball->ActivateEffect(std::make_shared<FireEffect>(Forever, EffectType::Fire));
        ball->ActivateEffect(std::make_shared<SoftCurrencyMultiplierEffect>(Forever, EffectType::Currency, 2.f));
        ball->ActivateEffect(std::make_shared<GhostEffect>(ball, 0.25f, Forever, EffectType::GhostPowerup));
        ball->ActivateEffect(std::make_shared<SlowEffect>(ball, Forever, 0.1f, EffectType::Slow));
        ball->ActivateEffect(
            std::make_shared<SweatSputteringEffect>(ball, 0.05f, 0.1f, 0.5f, 0.8f, 10.f, Forever, EffectType::Toxic));
    }
    // On top of those that the balls shed.
    void KeepDropsFlying() {
        // Drops that have gone inactive leave the list first, so that the loop below replaces just
        // these. If 30 of 200 are gone, 30 are created.
        std::erase_if(_drops, [](const Ref<WaterDrop>& drop) { return !drop->Node().IsActive(); });
        while (_drops.size() < Drops) {
            WaterDrop* drop =
                PoolManager::Instance()->Create(_ball->WaterDropTemplate, _ball->Position() + Vector2(0, 40));
            drop->SetVelocity(Random::InUnitCircle() * 300.f);
            _drops.push_back(drop);
        }
    }

    Ref<Vazi> _ball;
    Vector2 _start;
    std::vector<Ref<WaterDrop>> _drops;
};

// The number of iterations is fixed below, so each measurement covers the same 1200 frames after
// the same warm-up.
void BusyFrame(benchmark::State& state) {
    BusyRun run;
    for (int frame = 0; frame < 3600; ++frame) run.Frame();  // until the pools are full

    const PoolManager& pools = *PoolManager::Instance();
    // Both roots are added up: an object that merely moves from one to the other leaves the sum
    // alone, and only a new one raises it.
    auto pooled = [&] { return pools.ActiveRoot->ChildCount() + pools.InactiveRoot->ChildCount(); };
    double allocations = 0, inUse = 0, pooledAtFirst = pooled();
    // This clock counts the processor time of the whole process, worker threads included, and not
    // the time spent waiting.
    std::clock_t start = std::clock();
    for (auto _ : state) {
        int64_t allocationsBefore = CountAllocations();
        int pooledBefore = pooled();
        run.Frame();
        // Now and then there are more drops than ever before. Those are counted by themselves.
        if (pooled() == pooledBefore) allocations += double(CountAllocations() - allocationsBefore);
        inUse += pools.ActiveRoot->ChildCount();
    }
    double frames = double(state.iterations()), seconds = double(std::clock() - start) / CLOCKS_PER_SEC;
    state.counters["allocations"] = allocations / frames;
    state.counters["pooled_in_use"] = inUse / frames;
    state.counters["pools_grew_by"] = pooled() - pooledAtFirst;
    // The average decides, not the worst frame: 1200 frames may use 2.4 s together.
    if (seconds / frames > 0.002) state.SkipWithError("takes more than 2 ms");
    Loop::Clear();
}
BENCHMARK(BusyFrame)->Unit(benchmark::kMillisecond)->Iterations(1200);

// ---- a step of the soft body as it rolls ----

constexpr float RollingSpeed = 300, GroundLength = 100'000, GroundTop = -23;
constexpr int StepsToRoll = 60;

// The content is set up on the first call, whichever benchmark makes it, and never again. What
// comes back is the template itself: clone it before changing or moving it.
SoftBody2D& BallTemplate() {
    [[maybe_unused]] static const bool hasContent = (UseGameContent(), true);
    return *Scenes::Template("vazi")->Get<SoftBody2D>();
}

// The ground's box is 100 high with its centre at -73, so its top lies at -23. It reaches 50,000
// to the right, enough for about 166 s at a speed of 300.
void SoftBodyStep(benchmark::State& state) {
    SoftBody2D& ball = *Clone(&BallTemplate());
    ball.SetPhysicMaterialToAllBodies(ball.Get<Vazi>()->VaziMaterial);
    SceneObject* ground = SceneObject::Create("Ground");
    ground->SetLayer(Layers::Find("Terrain"));
    ground->SetPosition(Vector2(0, GroundTop - 50));
    ground->Add<BoxCollider>()->SetSize({GroundLength, 100});
    // The speed along the ground is set anew in each step, so friction cannot slow the ball, while
    // the vertical speed is left to gravity and contacts. The ball's own step is called by hand
    // before the world's, with no frame of the loop around them.
    auto step = [&] {
        ball.Body->SetVelocity({RollingSpeed, ball.Velocity().y});
        ball.OnPhysicsStep();
        PhysicsWorld::Get().Step();
    };
    for (int i = 0; i < StepsToRoll; ++i) step();
    for (auto _ : state) step();
    Loop::Clear();
}

void BareBodiesStep(benchmark::State& state) {
    const SoftBody2D::ContourSettings& ring = BallTemplate().Contour;
    b2World world(ToMetres(Physics::Gravity()));
    b2BodyDef still;
    b2PolygonShape ground;
    // Box2D takes half the width and half the height, so this is the same ground as in
    // SoftBodyStep.
    ground.SetAsBox(GroundLength / 2 / UnitsPerMetre, 50 / UnitsPerMetre, ToMetres(Vector2(0, GroundTop - 50)), 0);
    world.CreateBody(&still)->CreateFixture(&ground, 0);

    auto addCircle = [&](Vector2 place, float radius, float density, bool canTurn) {
        b2BodyDef definition;
        definition.type = b2_dynamicBody;
        definition.position = ToMetres(place);
        definition.bullet = true;
        definition.allowSleep = false;
        definition.fixedRotation = !canTurn;
        b2CircleShape circle;
        circle.m_radius = radius / UnitsPerMetre;
        b2FixtureDef fixture;
        fixture.shape = &circle;
        // Lengths are divided by UnitsPerMetre, so density is multiplied by its square and the
        // mass keeps its number: for the core, 0.3 times the area of a circle of radius 8 is about
        // 60 either way.
        fixture.density = density * UnitsPerMetre * UnitsPerMetre;
        fixture.friction = 0.6f;
        fixture.filter.groupIndex = -1;  // the ball's parts pass each other
        b2Body* body = world.CreateBody(&definition);
        body->CreateFixture(&fixture);
        return body;
    };
    b2Body* core = addCircle({0, 0}, 8, 0.3f, true);
    // Three joints tie each circle to the core, all made from one definition that is changed
    // between the calls. The first, without stiffness, is a rope between the centres. The second
    // is a rope to the circle's resting place on the core, which turns with it. The third is a
    // spring of length 0 that pulls it back to that place.
    for (int i = 0; i < ring.Count; ++i) {
        Vector2 place = Rotated({ring.Distance, 0}, 360.f * float(i) / float(ring.Count));
        b2DistanceJointDef joint;
        joint.bodyA = addCircle(place, ring.Radius, ring.Density, false);
        joint.bodyB = core;
        joint.maxLength = (ring.Distance + ring.Extend) / UnitsPerMetre;
        world.CreateJoint(&joint);
        joint.localAnchorB = ToMetres(place);
        joint.maxLength = ring.Stretch / UnitsPerMetre;
        world.CreateJoint(&joint);
        joint.length = 0;
        joint.maxLength = FLT_MAX;
        // The stiffness is worked out from the masses of both bodies, so their fixtures must exist
        // by now.
        b2LinearStiffness(joint.stiffness, joint.damping, ring.Frequency, ring.Damping, joint.bodyA, joint.bodyB);
        world.CreateJoint(&joint);
    }
    const PhysicsSettings& settings = PhysicsSettings::Get();
    // The same speed and the engine's own step length and iterations, or the two times could not
    // be compared.
    auto step = [&] {
        core->SetLinearVelocity({RollingSpeed / UnitsPerMetre, core->GetLinearVelocity().y});
        world.Step(Time::Step(), settings.VelocityIterations, settings.PositionIterations);
    };
    for (int i = 0; i < StepsToRoll; ++i) step();
    for (auto _ : state) step();
}
RATIO("a soft body's step", "that of its bare bodies and joints", 1.5, SoftBodyStep, BareBodiesStep);

}  // namespace
