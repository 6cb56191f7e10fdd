/*
 * Checks when a crate is due, which kind it holds and what the ball gets from it. GrowingLevel
 * replaces the search for the end of the level with a value the tests set, so distance, difficulty
 * and the next checkpoint are theirs to choose. CheckpointsData gives the number of crates by
 * difficulty, and InitializeRandom fixes the seed. What the player has already learnt is kept in
 * the user's PowerupsTutorials and affects which kind comes next.
 */
#include "simulation/powerups/PowerupManager.h"

#include "backend/ScriptedClient.h"
#include "backend/user/UserManager.h"
#include "level/patterns/PatternObjectData.h"
#include "level/run/LevelManager.h"
#include "simulation/PlayedBall.h"
#include "simulation/powerups/BreakableCrate.h"

namespace {
// The level grows as the test wants.
class GrowingLevel : public PowerupManager {
public:
    LevelEnd End{0, 0, 1, 300};

protected:
    LevelEnd FindLevelEnd() const override { return End; }
};
}  // namespace
COMPONENT(GrowingLevel, PowerupManager)

namespace {
class PowerupManagerTest : public PlayedBall {
protected:
    void SetUp() override {
        PlayedBall::SetUp();
        BackendClient::Use(std::make_shared<ScriptedClient>());
        Levels = SceneObject::Create("LevelManager")->Add<LevelManager>();
        Users = SceneObject::Create("UserManager")->Add<UserManager>();
        Users->User = std::make_shared<Data::User::User>();
        Manager = SceneObject::Create("PowerupManager")->Add<GrowingLevel>();
        // No crates for difficulty 0 and two for difficulty 1.
        Manager->CheckpointsData = {{0}, {2}};
        Manager->InitializeRandom(7, nullptr);
    }
    void TearDown() override {
        PlayedBall::TearDown();
        BackendClient::Use(nullptr);
    }
    // Activates the effect directly, without a crate, which still counts towards the tutorial of
    // that kind.
    void Collect(EffectType type, int times) {
        for (int i = 0; i < times; ++i) Manager->ActivatePowerUp(type, *Ball);
    }
    // What the next 400 crates hold.
    std::vector<EffectType> Draw(const std::vector<EffectType>& kinds) {
        std::vector<EffectType> drawn;
        for (int i = 0; i < 400; ++i) drawn.push_back(Manager->SelectPowerUp(kinds));
        return drawn;
    }

    LevelManager* Levels = nullptr;
    UserManager* Users = nullptr;
    GrowingLevel* Manager = nullptr;
};
}  // namespace

TEST_F(PowerupManagerTest, CratesAreSpreadBetweenCheckpoints) {
    std::vector<float> places;
    auto build = [&](float to) {
        // The level grows in steps of 10, and each crate is reported back through AddCrateSpawned;
        // without that the same crate would stay due.
        for (; Manager->End.Distance < to; Manager->End.Distance += 10)
            if (Manager->ShouldSpawnPowerup(false)) {
                places.push_back(Manager->End.Distance);
                Manager->AddCrateSpawned();
            }
    };
    build(400);
    Manager->OnCheckpointCreated();
    Manager->End.NextCheckpoint = 900;
    build(1000);
    // Two crates split the way to a checkpoint into three. Up to 300 they are due past 100 and
    // 200, so at the next steps, 110 and 210. From 300 to 900 the parts are 200 long, which gives
    // 510 and 710.
    EXPECT_EQ(places, (std::vector<float>{110, 210, 510, 710}));
}

TEST_F(PowerupManagerTest, AnyDifficultyFindsItsNumberOfCrates) {
    Manager->End.Distance = 250;
    struct {
        int Difficulty;
        bool IsDue;
    } cases[] = {{-1, false}, {0, false}, {1, true}, {9, true}};
    // Difficulties outside the list are allowed: -1 gives no crate, like 0, and 9 uses the last
    // entry. At 250 the first place at 100 is long passed, so a crate is due as soon as there are
    // any to give.
    for (auto [difficulty, isDue] : cases) {
        Manager->End.Difficulty = difficulty;
        EXPECT_EQ(Manager->ShouldSpawnPowerup(false), isDue) << difficulty;
    }
    Manager->End.LastPatternLength = 200;
    // With the last pattern's 200 taken off, 250 becomes 50, which is short of the first place.
    EXPECT_FALSE(Manager->ShouldSpawnPowerup(true));
    Manager->CheckpointsData.clear();
    // An empty list means no crates rather than an access out of range.
    EXPECT_FALSE(Manager->ShouldSpawnPowerup(false));
}

TEST_F(PowerupManagerTest, APlayerLearnsOneKindAfterTheOther) {
    for (EffectType type :
         {EffectType::Currency, EffectType::Magnet, EffectType::GhostPowerup, EffectType::SweatNova}) {
        // The same seed for each kind, so the change from one to the next comes from the tutorial
        // and not from chance.
        Manager->InitializeRandom(7, nullptr);
        EXPECT_FALSE(Manager->HasCompletedPowerupTutorial(type));
        // The kind stays the same until it has been collected three times; then it counts as
        // learnt and the next one has its turn.
        for (int i = 0; i < 3; ++i) {
            Manager->GenerateNextPowerup();
            EXPECT_EQ(Manager->NextSpawnedPowerup, type);
            Collect(type, 1);
        }
        EXPECT_TRUE(Manager->HasCompletedPowerupTutorial(type));
    }
    EXPECT_EQ(Users->User->Server->Tutorials.PowerupsTutorials.size(), 4);
}

TEST_F(PowerupManagerTest, KindsAreDrawnByTheirChancesAndTheSeed) {
    std::vector<EffectType> all{EffectType::Currency, EffectType::Magnet, EffectType::GhostPowerup,
                                EffectType::SweatNova};
    Game->CurrentGameplayValues.SetMagnetChanceFactor(0);
    auto drawn = Draw(all);
    EXPECT_EQ(std::ranges::count(drawn, EffectType::Magnet), 0);
    // With the magnet out, three kinds share 400 draws, about 133 each; 35 leaves room for chance.
    EXPECT_NEAR(std::ranges::count(drawn, EffectType::Currency), 133, 35);
    // Starting again from the same seed must repeat the whole sequence, not just the shares.
    Manager->InitializeRandom(7, nullptr);
    EXPECT_EQ(Draw(all), drawn);
}

TEST_F(PowerupManagerTest, AnEventsMagnetRunsAllTheTimeAndLiesInNoCrate) {
    Levels->PlayMode = LevelManager::PlayModes::Event;
    Data::Event::EventData event;
    event.Mutators = {Data::Event::Mutators::MagneticPersonality};
    Manager->InitializeRandom(7, &event);
    EXPECT_GT(Ball->GetActiveEffect(EffectType::Magnet)->DurationLeft, 1e30f);
    std::vector<EffectType> own{EffectType::Magnet, EffectType::SweatNova};
    EXPECT_EQ(std::ranges::count(Draw(own), EffectType::Magnet), 0);
    // With the magnet taken out nothing is left to choose from, and the answer is None instead of
    // another kind.
    EXPECT_EQ(Manager->SelectPowerUp({EffectType::Magnet}), EffectType::None);
    EXPECT_TRUE(Users->User->Server->Tutorials.PowerupsTutorials.size() == 1) << "events teach nothing";
}

TEST_F(PowerupManagerTest, ACrateGivesWhatItHoldsOnce) {
    // The settings have to be in place before Initialize, which decides by them what the crate
    // holds.
    auto place = [&](std::string_view file, std::string_view settings) {
        SceneObject* object = Clone(Scenes::Template(file));
        object->SetPosition(Vector2(500, 0));
        auto* crate = object->Get<BreakableCrate>();
        crate->PatternObjectData = std::make_shared<PatternObjectData>(Json::Deserialize<PatternObjectData>(settings));
        crate->PatternObjectData->X = 500;
        crate->Initialize(true);
        return crate;
    };
    EXPECT_FALSE(place("powerups/crate", "{}")->PowerUpSpawner.VisualContent->IsActive()) << "none is due";
    // Asks for a list of its own but brings none, so the four usual kinds remain. AlwaysSpawn
    // fills the crate although none is due.
    auto* withoutList =
        place("powerups/crate", R"({"AdditionalData": {"AlwaysSpawn": true, "OverrideDefaultPowerUpsList": true}})");
    EXPECT_EQ(withoutList->PowerUpSpawner.PowerUps.size(), 4);
    EXPECT_TRUE(withoutList->PowerUpSpawner.VisualContent->IsActive());
    // It stands where the next crate is placed, and the ball would break it as well.
    Destroy(&withoutList->Node());

    auto* crate = place("powerups/crate/Magnet", "{}");
    crate->Save();
    // The kind came from the template; Save has to write it into the crate's data, where it was
    // missing.
    EXPECT_EQ(*crate->PatternObjectData->AdditionalData.Shared<std::vector<EffectType>>("PowerUps"),
              std::vector<EffectType>{EffectType::Magnet});
    Ball->SoftBody->SetPosition({500, 0});
    Wait(0.2f);
    EXPECT_FALSE(crate->PowerUpSpawner.VisualContent->IsActive());
    EXPECT_TRUE(Ball->HasEffect(EffectType::Magnet));
    // Several parts of the ball reach the crate, yet the collection is counted once.
    EXPECT_EQ(Users->User->Server->Tutorials.PowerupsTutorials.ValueOr(int(EffectType::Magnet), 0), 1);
}
