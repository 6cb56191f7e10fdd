// Every kind of hazard, in the look of every world, against all that can come its way.
#include "engine/data/Resources.h"
#include "hazards/AmongDangers.h"
#include "simulation/ball/WaterDrop.h"
#include "simulation/effects/GhostEffect.h"
#include "simulation/effects/PowerupEffects.h"

// Notes that a collider of a hazard has met a ball or a rider.
class TouchSpy : public Component {
public:
    // Stays true once set, because Note combines with |=, so Meet can read it after the whole
    // flight.
    bool WasTouched = false;

    void OnTriggerEntered(Collider& other) override { Note(other); }
    void OnContactBegan(const Contact& contact) override { Note(*contact.Other); }

private:
    // Triggers and solid contacts both end here, so a hazard counts as touched whichever way its
    // colliders work. Whatever FindVazi does not trace to a ball or rider leaves the flag as it
    // was.
    void Note(const Collider& other) { WasTouched |= VaziExtensions::FindVazi(other, true) != nullptr; }
};
COMPONENT(TouchSpy, Component)

namespace {
// The order matters: Become treats Replay and all after it as replays, and VisitorNames in the
// test is indexed by these values.
enum class Visitor { Ball, Stopwatch, Magnet, Ghost, Nova, Rider, Replay, FallenReplay };
// Ordered from weakest to strongest, and in step with OutcomeNames, which is indexed by the value.
enum class Outcome { Unnoticed, Noticed, Moved, Hurt };
constexpr const char* OutcomeNames[] = {"Unnoticed", "Noticed", "Moved", "Hurt"};

// How a visitor comes in: start, speed, length of the flight, and the vertical gravity during it.
struct Approach {
    Vector2 From, Velocity;
    float Seconds;
    float Gravity = 0;
};
// Undisturbed, Dive covers 400 * 0.9 = 360 units and ends at y = -100, and Pass goes from x = -250
// to 150. Hover stays put for 2.5 seconds, which gives a spawner time to shoot at it.
constexpr Approach Dive{{0, 260}, {0, -400}, 0.9f}, Pass{{-250, 40}, {400, 0}, 1}, Hover{{0, 220}, {0, 0}, 2.5f};
// Rise is Dive from below. Fall starts at rest and is the one way with gravity: it drops about 300
// * 0.5² / 2 = 37 units.
constexpr Approach Rise{{0, -260}, {0, 400}, 0.9f}, Fall{{0, 100}, {0, 0}, 0.5f, -300};

// Stopwatch and magnet change nothing for a hazard, and it never notices a replay.
struct HazardRule {
    // Serves as template name below "hazards/" and as suffix of the test name, so it must be
    // unique and made of letters, digits or underscores.
    std::string Kind;
    Approach Way;
    Outcome OnBall, OnGhost, OnNova, OnRider;

    // Stopwatch and Magnet take the default branch and so share the ball's column; both replays
    // give Unnoticed without a column of their own.
    Outcome On(Visitor visitor) const {
        switch (visitor) {
            case Visitor::Ghost: return OnGhost;
            case Visitor::Nova: return OnNova;
            case Visitor::Rider: return OnRider;
            case Visitor::Replay:
            case Visitor::FallenReplay: return Outcome::Unnoticed;
            default: return OnBall;
        }
    }
};
// GoogleTest finds this by its name and prints the kind in messages instead of the bytes of the
// struct.
void PrintTo(const HazardRule& rule, std::ostream* out) { *out << rule.Kind; }

using enum Outcome;
// One row for each kind. A new row is run with all eight visitors and in all looks that Looks
// finds for it.
const HazardRule HazardRules[] = {
    // clang-format off
    //                  ball     as ghost   in a nova  rider
    {"surface",  Dive,  Hurt,    Hurt,      Hurt,      Moved},
    {"burr",     Dive,  Hurt,    Hurt,      Hurt,      Moved},
    {"boulder",  Dive,  Hurt,    Hurt,      Hurt,      Moved},
    {"drop",     Rise,  Hurt,    Hurt,      Hurt,      Moved},
    {"wire",     Dive,  Hurt,    Hurt,      Hurt,      Moved},
    {"laser",    Dive,  Hurt,    Hurt,      Hurt,      Moved},
    {"ice",      Dive,  Hurt,    Moved,     Hurt,      Moved},
    {"slime",    Dive,  Hurt,    Moved,     Hurt,      Moved},
    {"embers",   Dive,  Hurt,    Moved,     Hurt,      Moved},
    {"fence",    Dive,  Hurt,    Moved,     Hurt,      Moved},
    {"grill",    Dive,  Hurt,    Moved,     Moved,     Moved},
    {"fireball", Dive,  Hurt,    Noticed,   Noticed,   Noticed},
    {"shot",     Hover, Hurt,    Hurt,      Moved,     Moved},
    {"spray",    Hover, Hurt,    Hurt,      Moved,     Moved},
    {"lob",      Hover, Hurt,    Hurt,      Moved,     Moved},
    {"trap",     Hover, Hurt,    Hurt,      Moved,     Moved},
    {"turret",   Hover, Hurt,    Hurt,      Moved,     Moved},
    {"nest",     Hover, Hurt,    Hurt,      Moved,     Moved},
    {"bumper",   Dive,  Moved,   Moved,     Moved,     Moved},
    {"spring",   Dive,  Moved,   Moved,     Moved,     Moved},
    {"cannon",   Pass,  Moved,   Moved,     Moved,     Moved},
    {"wind",     Pass,  Moved,   Moved,     Moved,     Moved},
    {"lift",     Fall,  Moved,   Moved,     Moved,     Moved},
    {"cloud",    Pass,  Moved,   Moved,     Moved,     Moved},
    {"glue",     Dive,  Moved,   Moved,     Moved,     Moved},
    {"belt",     Dive,  Moved,   Moved,     Moved,     Moved},
    {"chain",    Pass,  Moved,   Moved,     Moved,     Moved},
    {"pool",     Dive,  Moved,   Moved,     Moved,     Moved},
    {"barrier",  Pass,  Moved,   Unnoticed, Moved,     Moved},
    {"stack",    Pass,  Moved,   Unnoticed, Moved,     Moved},
    {"bubbles",  Pass,  Moved,   Unnoticed, Moved,     Moved},
    {"crowd",    Pass,  Moved,   Unnoticed, Moved,     Moved},
    {"reed",     Pass,  Noticed, Noticed,   Noticed,   Noticed},
    {"tassel",   Pass,  Noticed, Noticed,   Noticed,   Noticed},
    // clang-format on
};

class EveryHazard : public AmongDangers, public testing::WithParamInterface<HazardRule> {
protected:
    // Its common template, and those of the worlds that take it over.
    static std::vector<std::string> Looks() {
        std::string common = "hazards/" + GetParam().Kind;
        std::vector<std::string> looks{common};
        // A world's file counts when its text holds "from": "hazards/wire", for example. The
        // closing quote keeps a kind from matching a longer name that begins with it, and the
        // single space after the colon has to be there in the file too.
        for (const std::string& file : Resources::List(typeid(TextAsset), "templates/worlds"))
            if (Resources::ReadFile(file + ".json").find(fmt::format("\"from\": \"{}\"", common)) != std::string::npos)
                looks.push_back(file.substr(file.find('/') + 1));
        // The common template is always first, so the list is never empty.
        return looks;
    }

    // Turns the one ball of the test into the wanted visitor, far from where hazards are placed.
    // It is called before each flight, with or without a hazard, so that both flights start from
    // the same state.
    void Become(Visitor visitor) const {
        // Seconds; longer than the longest way, Hover with 2.5, so no effect runs out during a
        // flight.
        constexpr float Lasting = 10;
        // True for Replay and FallenReplay, which rests on the order of the enum. It is set before
        // Init, so Init already runs with it.
        Ball->IsGhostReplay = visitor >= Visitor::Replay;
        Ball->Init(nullptr);
        Ball->CurrentLifetimeDepletionRate = 0;
        Throw(FarAway, {0, 0});
        if (visitor == Visitor::Stopwatch)
            Ball->ActivateEffect(std::make_shared<SoftCurrencyMultiplierEffect>(Lasting, EffectType::Currency, 2.f));
        if (visitor == Visitor::Magnet)
            Ball->ActivateEffect(std::make_shared<RuvizazMagnetEffect>(Lasting, EffectType::Magnet));
        if (visitor == Visitor::Ghost)
            Ball->ActivateEffect(std::make_shared<GhostEffect>(Ball, 0.f, Lasting, EffectType::GhostPowerup));
        if (visitor == Visitor::Nova)
            Ball->ActivateEffect(std::make_shared<SweatNovaEffect>(Lasting, EffectType::SweatNova));
        Loop::Frames(2);
        // Killing the ball is what brings the ragdoll into being; Fly then finds it as
        // LastRagdoll. The frames before and after let the ball settle in its new state and the
        // ragdoll appear.
        if (visitor == Visitor::Rider || visitor == Visitor::FallenReplay) Ball->Kill();
        Loop::Frames(2);
    }

    // Where the visitor is in the end.
    Vector2 Fly(const Approach& way) const {
        Physics::SetGravity({0, way.Gravity});
        LunsaRagdoll* rider = Ball->LastRagdoll;
        // With a ragdoll present it is the rider who flies; otherwise it is the ball.
        if (rider) {
            rider->Node().SetPosition(way.From);
            rider->SetVelocity(way.Velocity);
        }
        // A fallen replay sends both ball and rider along the way, since neither may be noticed.
        // For a living game's rider the ball stays far away, so that it can't set off the hazard
        // in her place.
        if (!rider || Ball->IsGhostReplay) Throw(way.From, way.Velocity);
        // Sixty frames make a second: Dive with its 0.9 seconds takes 54.
        for (int frame = 0; float(frame) < way.Seconds * 60; ++frame) {
            Loop::Frames(1);
            // A stray drop of sweat could put a fire out before the ball is there.
            for (WaterDrop* drop : InFlight<WaterDrop>()) PoolManager::Instance()->Recycle(drop);
        }
        // Back to none, so that the gravity of Fall does not act on the next visitor while it is
        // prepared.
        Physics::SetGravity({0, 0});
        return rider ? rider->BodyTorso->Position() : Ball->Position();
    }

    // Repeats the flight that led to freeEnd, now with a hazard in the way, and names the
    // strongest thing that happened. All it placed or launched is gone again when it returns.
    Outcome Meet(const std::string& look, Visitor visitor, Vector2 freeEnd) const {
        // Units by which the end may differ from the free flight and still count as unmoved.
        constexpr float Slack = 8;
        Become(visitor);
        // The visitor is ready before the hazard exists, so the preparation can't touch it.
        // Without a lateral force, what is lobbed goes up to the hovering visitor rather than past
        // it.
        LevelObject* hazard = PlaceTemplate(look, {.Settings = R"({"LateralForce": 0})"});
        for (Collider* collider : hazard->Node().GetAllInChildren<Collider>()) collider->Node().Add<TouchSpy>();
        bool isHurt = false;
        // The listener refers to a local variable, so it has to be removed before this method
        // returns.
        int listener = Ball->Lifetime->OnDamage.AddForever([&](LevelObjectType) { isHurt = true; });

        // The flight happens inside this expression; isHurt and the spies mean nothing before it.
        bool isMoved = glm::distance(Fly(GetParam().Way), freeEnd) > Slack;
        // Inactive parts are searched too, because a hazard may switch off the very part that was
        // touched.
        bool isNoticed =
            std::ranges::any_of(hazard->Node().GetAllInChildren<TouchSpy>(Inactive::Include), &TouchSpy::WasTouched);

        Ball->Lifetime->OnDamage.Remove(listener);
        Remove(hazard);
        // Shots and effects from the pool would otherwise still be around for the next look or
        // visitor.
        PoolManager::Instance()->RecycleAll();
        // The strongest outcome wins: a ball that is hurt and also thrown back counts as Hurt, and
        // a touch is reported only if it had no other result.
        if (isHurt) return Hurt;
        if (isMoved) return Moved;
        return isNoticed ? Noticed : Unnoticed;
    }
};
}  // namespace
INSTANTIATE_TEST_SUITE_P(Kinds, EveryHazard, testing::ValuesIn(HazardRules),
                         [](auto& info) { return info.param.Kind; });

TEST_P(EveryHazard, TreatsEachVisitorByItsRule) {
    // Same order as Visitor, since the loop casts the index to it.
    constexpr const char* VisitorNames[] = {"ball", "stopwatch", "magnet", "ghost",
                                            "nova", "rider",     "replay", "fallen replay"};
    Physics::SetGravity({0, 0});
    std::vector<std::string> looks = Looks();
    for (size_t i = 0; i < std::size(VisitorNames); ++i) {
        Visitor visitor = Visitor(i);
        Become(visitor);
        // The flight without a hazard is measured once for each visitor and is the yardstick for
        // all looks.
        Vector2 freeEnd = Fly(GetParam().Way);
        for (const std::string& look : looks)
            EXPECT_STREQ(OutcomeNames[int(Meet(look, visitor, freeEnd))], OutcomeNames[int(GetParam().On(visitor))])
                << look << " on " << VisitorNames[i];
    }
}

// The ball lies on the ground before it, and does not steer. What hurts may throw it back.
TEST_P(EveryHazard, HoldsNobodyWhoOnlyPushesOn) {
    constexpr float Patience = 4;
    struct Push {
        // Slope is that of the ground; BelowLevel is how far the push points under the horizon.
        float Slope, BelowLevel;  // degrees; the way goes up
    };
    // Along flat ground, 20 degrees down into it, and up a slope of 20 degrees while pushing 10
    // below level.
    constexpr Push Pushes[] = {{0, 0}, {0, 20}, {20, 10}};
    AddGround({0, -100}, {4000, 200});
    bool isHurt = false;
    int listener = Ball->Lifetime->OnDamage.AddForever([&](LevelObjectType) { isHurt = true; });
    for (const std::string& look : Looks()) {
        // Templates with a "Solid" part are tried with all three pushes, the others only with the
        // first, level one.
        bool standsInTheWay = Scenes::Template(look)->Find("Solid") != nullptr;
        for (Push push : std::span(Pushes).first(standsInTheWay ? std::size(Pushes) : 1)) {
            Become(Visitor::Ball);
            // Cleared for each trial, or one hit would let all later trials pass.
            isHurt = false;
            LevelObject* hazard = PlaceTemplate(look, {});
            // For a slope of 20, gravity becomes about (-103, -282), which pulls the ball back as
            // a hill would.
            Physics::SetGravity(Rotated({0, -300}, -push.Slope));  // as on a slope, though the ground lies still
            Throw({-200, 30}, {0, 0});
            // Measured from the ground, level lies as far down as the ground rises, so the last
            // push points 20 + 10 = 30 degrees below the x axis.
            Ball->CommandDirection = Rotated({1, 0}, -push.Slope - push.BelowLevel);
            Ball->CommandSweatPack = true;
            // Being hurt ends the trial as well as getting past x = 150, 350 units from the start.
            auto isThrough = [&] { return isHurt || Ball->Position().x > 150; };
            WaitUntil(isThrough, Patience);
            // Asked again because WaitUntil also returns when its patience is over.
            EXPECT_TRUE(isThrough()) << look << " holds it at " << Ball->Position().x << ", pushing " << push.BelowLevel
                                     << " below level up a slope of " << push.Slope;
            // Commands and gravity outlast a trial, so both are reset before the next ball is
            // prepared.
            Ball->CommandSweatPack = false;
            Physics::SetGravity({0, 0});
            Remove(hazard);
            PoolManager::Instance()->RecycleAll();
        }
    }
    Ball->Lifetime->OnDamage.Remove(listener);
}
