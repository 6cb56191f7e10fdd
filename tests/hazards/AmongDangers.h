/*
 * Gives tests of dangers a ball whose bar changes only by what happens to it, plus helpers that
 * place hazards the way a level would. SetUp parks the ball at FarAway with no gravity; a test
 * then places a danger, throws the ball at it and reads Lost. Projectiles are looked up under the
 * pool's active root.
 */
#pragma once
#include "hazards/PlacedHazard.h"
#include "hazards/projectiles/Projectile.h"
#include "level/objects/AwakeTrigger.h"
#include "simulation/powerups/PowerupManager.h"

// The game's ball with a bar that does not drain, and the game's own dangers around it.
class AmongDangers : public PlacedHazard {
protected:
    // A hit takes a tenth of the bar. Lost relies on the bar starting at FullBar.
    static constexpr float FullBar = 30, Hit = 3;
    static constexpr Vector2 FarAway{-9000, 0};

    void SetUp() override {
        PlacedHazard::SetUp();
        // A fixed seed makes random choices repeat from run to run.
        Random::Seed(1);
        Add<PowerupManager>();
        Ball->LifetimeDepletionRate = Ball->CurrentLifetimeDepletionRate = 0;
        Ball->SetGravityScale(0);
        Throw(FarAway, {0, 0});
        Loop::Frames(1);  // the rider follows
    }

    struct Placing {
        Vector2 At{0, 0};
        float Angle = 0;
        std::string Settings = "{}";
        AwakeTrigger* Trigger = nullptr;
    };
    // With any settings and an awake trigger. `prepare` changes the template's values first.
    template <class T = LevelObject>
    static T* Place(const std::string& kind, const Placing& placing, std::function<void(T&)> prepare = {}) {
        return PlaceTemplate<T>("hazards/" + kind, placing, prepare);
    }
    template <class T = LevelObject>
    static T* PlaceTemplate(const std::string& path, const Placing& placing, std::function<void(T&)> prepare = {}) {
        T* object = Clone(Scenes::Template(path))->Get<T>();
        object->Node().SetPosition(placing.At);
        object->Node().SetRotation(placing.Angle);
        // Settings must be a JSON object, as its text is pasted in: {"Width": 300} becomes
        // {"AdditionalData": {"Width": 300}}.
        object->PatternObjectData = std::make_shared<PatternObjectData>(
            Json::Deserialize<PatternObjectData>(R"({"AdditionalData": )" + placing.Settings + "}"));
        object->AwakeTrigger = placing.Trigger;
        // Runs after the record and trigger are set but before Initialize, so it can still
        // override either.
        if (prepare) prepare(*object);
        object->Initialize(true);
        object->PostInitObjectLinking(true, {});
        return object;
    }
    static AwakeTrigger* PlaceTrigger(Vector2 position) {
        SceneObject* node = SceneObject::Create("Trigger");
        node->SetPosition(position);
        node->SetLayer(Layers::Find("AwakeTrigger"));
        node->Add<OnCollision>()->StringParameter = "awake";
        auto* box = node->Add<BoxCollider>([](BoxCollider& made) { made.SetTrigger(true); });
        auto* trigger = node->Add<AwakeTrigger>([&](AwakeTrigger& made) { made.Trigger = box; });
        trigger->Initialize(true);
        return trigger;
    }

    float Lost() const { return FullBar - Ball->Lifetime->Current(); }

    // Of those that have left their spawners.
    template <class T = Projectile>
    static std::vector<T*> InFlight() {
        return PoolManager::Instance()->ActiveRoot->GetAllInChildren<T>();
    }
    template <class T = Projectile>
    static T* NextShot() {
        // Returns at once if a shot is already flying, otherwise waits up to 5 seconds. Callers
        // must expect null.
        WaitUntil([] { return !InFlight<T>().empty(); }, 5);
        return InFlight<T>().empty() ? nullptr : InFlight<T>().front();
    }
};
