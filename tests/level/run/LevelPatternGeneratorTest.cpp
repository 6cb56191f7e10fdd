/*
 * Tests how the road is drawn from the pattern database, how it grows ahead of the ball and is
 * taken away behind it, and how distance is measured along it. Most tests skip the flying and push
 * the road on with MoveOn; the last ones fly the ball over real exits. GeneratedPatterns, the ids
 * in the order they were placed, serves as the record of what was chosen. Expected positions are
 * sums of pattern lengths, beginning with the 1500 of "start".
 */
#include "level/run/BareRoad.h"
#include "simulation/rider/LunsaRagdoll.h"
#include "level/run/CheckpointManager.h"
#include "level/terrain/GameTerrain.h"
#include "simulation/run/GameModeManager.h"

using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;
using testing::Not;

class RoadTest : public BareRoad {
protected:
    // The patterns that exist at the moment are the children of the generator's node.
    int Alive() const { return Road->Node().ChildCount(); }
    std::string CurrentId() const { return Road->Current()->Data->Id; }
    // A race has a fixed distance, after which the road closes with EndPattern.
    void MakeRace(float distance) {
        Data->Mode = Data::Event::Mode::Race;
        Data->AdditionnalData.Set("RaceTotalDistance", distance);
    }
};

TEST_F(RoadTest, KeepsTwoPatternsAheadAndTwoBehind) {
    AddRegularPatterns();
    ASSERT_TRUE(Start());
    std::vector<int> alive{Alive()};
    for (int i = 0; i < 4; ++i) {
        // Asked before the move: the start is gone after three moves, when it would be the third
        // pattern behind. From then on each new pattern costs an old one, so the count stays at 5.
        EXPECT_EQ(Road->IsStartingPatternDeleted(), i == 3);
        MoveOn();
        alive.push_back(Alive());
    }
    EXPECT_THAT(alive, ElementsAre(3, 4, 5, 5, 5));
    EXPECT_EQ(Road->TotalGeneratedLength(), 1500 + 6 * 1000);

    // Just one call, unlike in MoveOn, so the building is still going on. Leaving for the menu
    // must stop it, or patterns would be added to an empty road.
    Road->SetCurrentPattern(Road->Current()->LinkedExitPatterns.front());
    Loop::Frames(2);
    ASSERT_TRUE(Road->IsBuilding());
    LevelManager::Instance()->ReturnToMainMenu();
    Loop::Frames(2);
    EXPECT_EQ(Alive(), 0);
}

TEST_F(RoadTest, GroundStaysUntilItsPatternIsAboutToGo) {
    AddRegularPatterns();
    Start();
    // The reference turns false when the ground is destroyed, so it can be asked after the pattern
    // has gone.
    Ref ground = SceneObject::Create("Ground", &Road->Current()->Node())->Add<GameTerrain>();
    MoveOn(2);
    EXPECT_TRUE(ground) << "two patterns behind the ball";
    MoveOn();
    EXPECT_FALSE(ground);
}

TEST_F(RoadTest, TheSameSeedGivesTheSameRoad) {
    AddRegularPatterns(12);
    Data->PatternSpawnChance.push_back({int(Difficulty::Hard), {{0, 0, 0, 0}, {5000, 10, 10, 0}}});
    auto roadOf = [&](int seed) {
        Data->PatternsSeed = seed;
        Start();
        std::string difficulties;
        // Twenty patterns are visited, each giving the first letter of its difficulty. With the
        // two that lie ahead, the road names 22 patterns after the start.
        for (int i = 0; i < 20; ++i, MoveOn()) difficulties += NameOf(Road->Current()->Difficulty).front();
        return Road->GeneratedPatterns + " " + difficulties;
    };
    std::string road = roadOf(7);
    EXPECT_NE(roadOf(8), road);
    // The choice must depend on the seed and not on the order in which the patterns are stored.
    std::ranges::reverse(PatternDatabase::Instance()->CurrentVersion->PatternData);
    EXPECT_EQ(roadOf(7), road);
    // Stored ghosts and events rely on this very road.
    EXPECT_EQ(road, "start,i,d,k,l,j,h,a,b,e,c,g,i,l,k,f,d,b,h,a,c,e,j EEEEEEEEEEHHHEHEEEEE");
}

TEST_F(RoadTest, GatesComeAtGrowingDistances) {
    // The exit lies at 1100 while Length says 1000. The positions expected below add up only with
    // 1100, so the road goes by the exits.
    for (char id = 'a'; id < 'i'; ++id) AddPattern({id}, 1100).Length = 1000;  // with the gap before them
    AddPattern("gate", 900).IsCheckpoint = true;
    PatternData& rare = AddPattern("rare gate", 900);
    rare.IsCheckpoint = rare.UseOnce = true;
    Start();
    std::vector<std::pair<std::string, float>> gates;
    for (; gates.size() < 4 && Road->TotalGeneratedLength() < 30'000; MoveOn())
        if (Road->Last()->Data->IsCheckpoint)
            gates.emplace_back(Road->Last()->Data->Id, Road->TotalGeneratedLength() - 900);
    using testing::Pair;
    // Between the gates lie 2, 4, 5 and 7 regular patterns: 1500 + 2 * 1100 = 3700, then 3700 +
    // 900 + 4 * 1100 = 9000, and so on. The rare gate can be used once and comes first.
    EXPECT_THAT(gates,
                ElementsAre(Pair("rare gate", 3700), Pair("gate", 9000), Pair("gate", 15'400), Pair("gate", 24'000)));
}

TEST_F(RoadTest, ChoosesAmongThoseThatFit) {
    AddRegularPatterns(6);
    // The exits stand at 90 degrees. An entry that is 45 off is not joined, one that is 44 off
    // still is.
    AddPattern("kinked", 1000, 135);
    AddPattern("bent", 1000, 134);
    AddPattern("once", 1000).UseOnce = true;
    AddPattern("long", 2400);
    // This run has only Easy, so a pattern for Hard alone cannot be drawn, nor can one with weight
    // 0 for the theme.
    AddPattern("hard", 1000).SupportedDifficultyPerTheme.assign(11, Difficulty::Hard);
    AddPattern("foreign", 1000).ThemeWeights[size_t(Data->Theme)] = 0;
    PatternData& gate = AddPattern("last gate", 1000);
    gate.IsCheckpoint = gate.UseOnce = true;
    Start();
    MoveOn(8);
    // A position in the text, not a number of patterns. By now the one gate has been used up.
    size_t afterTheGate = Road->GeneratedPatterns.size();
    MoveOn(60);

    const std::string& road = Road->GeneratedPatterns;
    for (const char* never : {"kinked", "hard", "foreign"}) EXPECT_THAT(road, Not(HasSubstr(never)));
    EXPECT_THAT(road, HasSubstr("bent"));
    EXPECT_THAT(road.substr(afterTheGate), HasSubstr("long"));  // though no gate is left to come
    EXPECT_NE(road.find("once"), road.npos);
    // The first and the last place where it is found are the same, so it was used exactly once in
    // 68 moves.
    EXPECT_EQ(road.find("once"), road.rfind("once"));
}

TEST_F(RoadTest, GoesOnWithItsLastPatternAndOnEitherBranch) {
    // The only regular pattern may be used once, but a road without an end would be worse, so it
    // is taken again.
    AddPattern("only", 1000).UseOnce = true;
    // A second exit, far above the first, makes the start fork. Both branches must get a pattern
    // of their own.
    Place(*PatternDatabase::Instance()->CurrentVersion->PatternData.front(), "Other_ConnectionExit", 1500, 90).Y = 9000;
    Start();
    ASSERT_EQ(Road->Current()->LinkedExitPatterns.size(), 2u);
    MoveOn();
    EXPECT_EQ(Road->Current()->LinkedExitPatterns.size(), 1u);
}

TEST_F(RoadTest, ALevelThatCannotBeBuiltLeavesNoRun) {
    EXPECT_FALSE(Start());  // no regular pattern
    AddRegularPatterns();
    Data->StartingPatterns = {"unknown"};
    EXPECT_FALSE(Start());
    // An unknown starting pattern does no harm as long as another one is known. An unknown end
    // does, because a race cannot do without it.
    Data->StartingPatterns = {"unknown", "start"};
    EXPECT_TRUE(Start());
    MakeRace(3000);
    Data->EndPattern = "unknown";
    EXPECT_FALSE(Start());
    // The run before this one had begun, so the failed start has to clear that away as well.
    EXPECT_FALSE(LevelManager::Instance()->InPlay);
    EXPECT_FALSE(GameManager::Instance()->IsInGame());
    EXPECT_EQ(Alive(), 0);
}

TEST_F(RoadTest, TheDistanceRunsOnOverExitsAndBack) {
    AddRegularPatterns();
    // A slow and a fast crossing of the exit at 1500, there and back. As the patterns lie in one
    // line from 0, the distance done must equal the ball's x in both directions.
    for (float speed : {100.f, 800.f}) {
        Start();
        Ball->SetStartingPosition({1400, 0});
        Fly(speed, 1600);
        EXPECT_EQ(Road->Current(), Road->First()->LinkedExitPatterns.front().Get());
        EXPECT_NEAR(Level::Instance()->VaziDistanceDone(), Ball->Position().x, 1);
        Fly(-speed, 1400);
        EXPECT_EQ(CurrentId(), "start");
        EXPECT_NEAR(Level::Instance()->VaziDistanceDone(), Ball->Position().x, 1);
        EXPECT_NEAR(GameModeManager::CurrentResult()->Distance, 1600, 30) << "the result keeps the farthest";
    }
    Ball->Kill();
    Ball->LastRagdoll->Node().SetPosition(Vector2(700, 0));
    EXPECT_NEAR(Level::Instance()->VaziDistanceDone(), 700, 1) << "it follows the fallen rider";
    Start();
    Ball->SetStartingPosition({-50, 0});
    // Behind the start the distance stays at 0 and does not become negative.
    EXPECT_EQ(Level::Instance()->VaziDistanceDone(), 0);
}

TEST_F(RoadTest, NobodyGetsBackToWhatIsGoneNorBeyondTheEnd) {
    AddRegularPatterns();
    MakeRace(4000);
    Start();
    // The start and four patterns of 1000 make 5500, so at 5700 the ball is in the end pattern.
    Fly(900, 5700);
    EXPECT_EQ(CurrentId(), "end");
    EXPECT_THAT(Road->GeneratedPatterns, EndsWith(",end"));

    float oldestExit = Road->First()->GetExitPoints().front()->Node().Position().x;
    // Flies back almost to the exit of the oldest pattern left, behind which there is no road.
    // Then the ball is let go, and it must be driven forward again at more than 300.
    Fly(-900, oldestExit + 100);
    Loop::Frames(20);
    EXPECT_GT(Ball->SoftBody->Velocity().x, 300);
}
