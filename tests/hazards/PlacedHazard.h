/*
 * Gives tests a played ball and a way to put single hazards in front of it. A test places a
 * hazard, throws the ball or its rider at it, lets frames pass and reads speed, statistics or the
 * pool. Place runs a hazard's whole initialisation at once, and Remove takes it away again in the
 * order that lets it clean up.
 */
#pragma once
#include "level/objects/ResizableObject.h"
#include "level/patterns/PatternObjectData.h"
#include "simulation/PlayedBall.h"
#include "simulation/rider/LunsaRagdoll.h"
#include "simulation/run/GameResult.h"

// The game's own ball in a run, and hazards made from their templates as a pattern makes them.
class PlacedHazard : public PlayedBall {
protected:
    using Settings = std::initializer_list<std::pair<const char*, float>>;

    void SetUp() override {
        PlayedBall::SetUp();
        Clone(Scenes::Template("powerups/managers/CurrencyManager"));
        ChooseMode();
    }

    template <class T = LevelObject>
    static T* Place(const std::string& kind, Vector2 position, Settings settings = {}, float angle = 0) {
        T* object = Clone(Scenes::Template("hazards/" + kind))->Get<T>();
        object->Node().SetPosition(position);
        object->Node().SetRotation(angle);
        // The settings have to be in place before the routine runs, as initialisation reads them:
        // a pool's "Height" of 400 puts its surface 200 above its middle.
        object->PatternObjectData = std::make_shared<PatternObjectData>();
        for (auto [key, value] : settings) object->PatternObjectData->AdditionalData.Set(key, value);
        // Draining runs the routine to its end here, so the caller gets a finished object without
        // waiting for frames.
        object->InitializeRoutine(true).Drain();
        object->PostInitObjectLinking(true, {});
        return object;
    }
    // As its pattern goes.
    static void Remove(LevelObject* object) {
        // Terminate comes first, while the node still exists, so that the object can hand back
        // what it borrowed from the pool.
        object->Terminate();
        Destroy(&object->Node());
    }

    void Throw(Vector2 from, Vector2 velocity) const {
        Ball->SoftBody->SetPosition(from);
        Ball->SoftBody->SetVelocityToAllBodies(velocity);
    }
    // The rider alone; her ball is out of the way.
    LunsaRagdoll* ThrowRider(Vector2 from, Vector2 velocity) const {
        // The ragdoll arises where the ball dies, so the ball is put there first and sent away
        // after. The frames between let the move and the death take effect.
        Throw(from, {0, 0});
        Loop::Frames(1);
        Ball->Kill();
        Loop::Frames(1);
        LunsaRagdoll* rider = Ball->LastRagdoll;
        Throw({-5000, 5000}, {0, 0});
        rider->SetVelocity(velocity);
        return rider;
    }
    Vector2 Speed() const { return Ball->SoftBody->Velocity(); }
    static int Counted(Data::Statistic::Stat stat) { return int(GameModeManager::CurrentResult()->Stats[int(stat)]); }
    template <class T>
    static int InUse() {
        // Counts below the pool's active root only, so instances waiting for reuse are left out.
        return int(PoolManager::Instance()->ActiveRoot->GetAllInChildren<T>().size());
    }
};
