/*
 * Records the ball's run, turns the recording into text and plays it back, either as a ghost under
 * VaziParent or on the player's own ball. Keep hands a recording to the manager under an id, and
 * Load asks for that id, while a ScriptedClient stands in for the backend when a fetch is forced
 * or nothing was kept. The outcomes gather in Loaded and Failed, which the tests compare with what
 * they expect. A replay needs its load first, then InitGhost and PlayGhost for a ghost, or
 * PlayReplayOnMainVazi for the ball itself.
 */
#include "simulation/ghosts/GhostManager.h"

#include "backend/ScriptedClient.h"
#include "backend/request/Contract.h"
#include "simulation/PlayedBall.h"
#include "simulation/ghosts/VaziPlaybackDataConverter.h"
#include "simulation/ghosts/VaziPlaybackPlayer.h"
#include "simulation/ghosts/VaziPlaybackRecorder.h"
#include "simulation/rider/LunsaRagdoll.h"

namespace {
class GhostManagerTest : public PlayedBall {
protected:
    // With no gravity and a lifetime that cannot end, the ball moves just as a test commands it,
    // and long recordings are not cut short by the end of the run.
    void SetUp() override {
        PlayedBall::SetUp();
        BackendClient::Use(Client);
        Physics::SetGravity({0, 0});
        Ball->Lifetime->CanEnd = false;
        Ghosts = Clone(Scenes::Template("ghosts"))->Get<GhostManager>();
    }
    void TearDown() override {
        PlayedBall::TearDown();
        BackendClient::Use(nullptr);
    }
    // Callbacks may come some frames after the request, so three rounds of delivery and one frame
    // each pass before the tests look at Loaded and Failed. Mind the order of the flags: LoadGhost
    // takes forceFetch before onMainVazi, this helper the other way round.
    void Load(const std::string& id, bool onMainVazi, bool forceFetch = false, int version = Backend::ClientVersion) {
        Ghosts->LoadGhost(
            id, [this] { ++Loaded; }, [this](const Failure& failure) { Failed.push_back(failure.Code); }, forceFetch,
            onMainVazi, version);
        for (int i = 0; i < 3; ++i) {
            Client->Deliver();
            Loop::Frames(1);
        }
    }
    void Keep(const std::string& id, const std::string& recording, int version = Backend::ClientVersion) {
        auto ghost = std::make_shared<Data::Level::GhostData>();
        ghost->Ghost = recording;
        ghost->ClientVersion = version;
        Ghosts->UpdateGhost(id, ghost);
    }
    // Null when no ghost is there, which is how the tests notice that a replay has ended or that a
    // bad recording left nothing behind.
    Vazi* Ghost() const { return Ghosts->VaziParent->GetInChildren<Vazi>(); }
    // Position and velocity agree at 100 units a second, so the way between two moments is a
    // straight line: {0, 1, 2} ends at x = 200. The times are written as given, which lets a test
    // make a recording that runs backwards.
    static std::string Flight(std::initializer_list<float> times) {
        PlaybackData::VaziPlaybackData flight;
        for (float time : times)
            flight.Snapshots.push_back({.Time = time, .Position = {100 * time, 0}, .Velocity = {100, 0}});
        return VaziPlaybackDataConverter::WriteJson(flight);
    }

    std::shared_ptr<ScriptedClient> Client = std::make_shared<ScriptedClient>();
    GhostManager* Ghosts = nullptr;
    int Loaded = 0;
    std::vector<FailureCodes> Failed;
};
}  // namespace

// Without drag, gravity or a turn, the first and last moments are enough to work out all that lies
// between them, so ten seconds shrink to two snapshots. The half second before StartRecording
// keeps the beginning of the motion out of it.
TEST_F(GhostManagerTest, ASteadyFlightTakesTwoMoments) {
    Ball->SoftBody->Body->SetDrag(0);
    Ball->SoftBody->SetVelocityToAllBodies({100, 0});
    Ball->Lunsa->SetAngle(30);
    Wait(0.5f);
    Ghosts->StartRecording();
    Wait(10);
    Ghosts->StopRecording();
    EXPECT_EQ(Ghosts->GetLastRecording()->Snapshots.size(), 2);
}

// Recording is switched on while the countdown still holds the run paused. Over two seconds of
// countdown and one of play must give a last time near 1, so paused time may not count.
TEST_F(GhostManagerTest, ARecordingLeavesTheCountdownOut) {
    Run->Countdown.StartGame();
    Ghosts->StartRecording();
    float countdown = WaitUntil([&] { return !Run->IsPaused(); }, 9);
    EXPECT_GT(countdown, 2);
    Wait(1);
    Ghosts->StopRecording();
    EXPECT_NEAR(Ghosts->GetLastRecording()->Snapshots.back().Time, 1, 0.5f);
}

// Flight, a fall, all kicks, a revival and flight again.
TEST_F(GhostManagerTest, AGhostRepeatsTheRunAndLeavesThePlayerAlone) {
    PlayEvent({});
    Ghosts->StartRecording();
    std::vector<Vector2> way;
    // While the rider is off the ball it is the ragdoll that is followed, in the run as in the
    // replay; comparing the balls would miss the fall.
    auto placeOf = [](const Vazi& ball) {
        return ball.LastRagdoll ? ball.LastRagdoll->Node().Position() : ball.Position();
    };
    // 720 frames are 12 seconds at 60 a second: thrust changes each second, the fall comes at 4 s,
    // the kicks follow while the rider is off, and the revival comes after 9.3 s.
    for (int frame = 0; frame < 720; ++frame) {
        Ball->CommandSweatPack = frame / 60 % 2 == 0;
        Ball->CommandDirection = Rotated({1, 0}, float(frame));
        Ball->CommandKick = frame == 320 || frame == 400 || frame == 440;
        if (frame == 240) Ball->Kill();
        if (frame == 560) Ball->Recover();
        Loop::Frames(1);
        way.push_back(placeOf(*Ball));
    }
    Ghosts->StopRecording();
    auto recording = Ghosts->GetLastRecording();
    Keep("friend", VaziPlaybackDataConverter::WriteJson(*recording));

    // The second load must not put another ghost beside the first, hence two successes but one
    // child.
    for (int i = 0; i < 2; ++i) Load("friend", false);
    EXPECT_EQ(Loaded, 2);
    EXPECT_EQ(Ghosts->VaziParent->ChildCount(), 1);
    // The player starts afresh with a full life that does not run down, so a change found after
    // the replay could come only from the ghost.
    Ball->Init(nullptr);
    Ball->CurrentLifetimeDepletionRate = 0;
    const GameResult& result = *ChooseMode()->Result;
    auto values = Game->CurrentGameplayValues.Values;
    Ghosts->InitGhost();
    Ghosts->PlayGhost();
    // Starts at the second snapshot because the loop looks back at the one before it.
    auto next = recording->Snapshots.begin() + 1;
    int fewestKicks = 3;
    bool isRiding = false;
    const auto sources = Clone(Scenes::Template("sounds"))->GetAllInChildren<AudioSource>();
    // The comma runs a frame before the condition is tested, so Ghost() is not null in the body.
    // The limit of 800 lies beyond the 720 recorded frames and leaves the ghost time to end by
    // itself.
    for (int frame = 0; Loop::Frames(1), Ghost() && frame < 800; ++frame) {
        EXPECT_TRUE(std::ranges::none_of(sources, &AudioSource::IsPlaying)) << "only the player is heard";
        if (Ghost()->LastRagdoll) fewestKicks = Ghost()->LastRagdoll->KickCountLeft();
        isRiding = Ghost()->Lunsa->Node().IsActive();
        // way[frame] was stored after frame + 1 frames, hence the shift by one: a snapshot at 2 s
        // is due when frame is 119 and is compared with way[119].
        if (next == recording->Snapshots.end() || std::lround(next->Time * 60) != frame + 1) continue;
        // Between a moment on the ball and one off it nobody knows the way.
        if (next->SnapshotType == (next - 1)->SnapshotType) {
            EXPECT_LT(glm::distance(placeOf(*Ghost()), way[size_t(frame)]), 2) << next->Time;
        }
        ++next;
    }
    // The last snapshot may fall on the frame in which the ghost disappears, so it may stay
    // uncompared.
    EXPECT_GE(next, recording->Snapshots.end() - 1);
    EXPECT_EQ(fewestKicks, 0);
    EXPECT_TRUE(isRiding);
    EXPECT_FALSE(Ghost()) << "it ends with its recording";
    EXPECT_EQ(Ball->Lifetime->Current(), 30);
    EXPECT_EQ(result.Stats.size(), 1) << "only that it has started";
    EXPECT_EQ(Game->CurrentGameplayValues.Values, values);
}

// A quarter of a fixed frame is 1/240 s, in which 100 units a second make about 0.42 units. A
// ghost drawn only at its fixed steps would stand still for three frames and then leap about 1.67.
TEST_F(GhostManagerTest, AGhostIsDrawnBetweenTheSteps) {
    Keep("friend", Flight({0, 5, 10}));
    Load("friend", false);
    Ghosts->InitGhost();
    Ghosts->PlayGhost();
    Wait(1);
    for (int frame = 0; frame < 12; ++frame) {
        float before = Ghost()->Mesh->Node().DrawnMatrix()[3].x;
        Loop::Frame(Loop::FixedFrame / 4);
        EXPECT_NEAR(Ghost()->Mesh->Node().DrawnMatrix()[3].x - before, 100 / 240.f, 0.05f);
    }
}

// The ground reaches from -200 to -100. The killed ghost's ball comes to rest on it near -78; once
// recovered, it must sink past the lower edge at -200.
TEST_F(GhostManagerTest, AGhostsBallMeetsTheGroundOnlyWhileItsRiderIsOff) {
    Physics::SetGravity({0, -300});
    AddGround({0, -150}, {4000, 100});
    Vazi* ghost = Clone(Scenes::Template("vazi"))->Get<Vazi>();
    ghost->IsGhostReplay = true;
    ghost->Init(nullptr);
    ghost->Kill();
    Wait(3);
    EXPECT_NEAR(ghost->Position().y, -78, 10);
    ghost->Recover();
    Wait(2);
    EXPECT_LT(ghost->Position().y, -200);
}

TEST_F(GhostManagerTest, ABadGhostFailsAReplayAndLetsARunStartWithoutIt) {
    using enum FailureCodes;
    std::string good = Flight({0, 1, 2});
    Keep("good", good);
    // The texts are, in turn, of an older version, cut in half, written backwards, with falling
    // times, too long though only spaces were added, nested very deep, and proper JSON of another
    // kind.
    struct {
        std::string Text;
        int Version;
        FailureCodes Code;
    } cases[] = {
        {good, Backend::ClientVersion - 1, Ghost_NotCompatible},
        {good.substr(0, good.size() / 2), Backend::ClientVersion, Ghost_FailedToLoad},
        {std::string(good.rbegin(), good.rend()), Backend::ClientVersion, Ghost_FailedToLoad},
        {Flight({2, 1, 0}), Backend::ClientVersion, Ghost_FailedToLoad},
        {good + std::string(VaziPlaybackDataConverter::LongestText, ' '), Backend::ClientVersion, Ghost_FailedToLoad},
        {std::string(400'000, '[') + std::string(400'000, ']'), Backend::ClientVersion, Ghost_FailedToLoad},
        {R"({"name":"somebody","score":7})", Backend::ClientVersion, Ghost_FailedToLoad},
    };
    for (const auto& [text, version, code] : cases)
        for (bool isFetched : {false, true}) {
            SCOPED_TRACE(text.substr(0, 40));
            // A good ghost is loaded first, so the count of children also proves that a failed
            // load takes the former ghost away.
            Load("good", false);
            Loaded = 0;
            Failed.clear();
            Data::Level::GhostData record;
            record.Ghost = text;
            record.ClientVersion = version;
            // The kept "bad" entry is still there from the round before, so only the forced fetch
            // brings the scripted answer into play.
            if (isFetched)
                Client->On("Ghost_Get", {{"scriptData", {{"GhostData", Json::Parse(Json::Serialize(record), "")}}}});
            else
                Keep("bad", text, version);
            // For a ghost beside the player the load still reports success, so the run can start;
            // for a replay on the player's ball it reports the failure. That makes one of each.
            for (bool onMainVazi : {false, true}) Load("bad", onMainVazi, isFetched);
            EXPECT_EQ(Loaded, 1);
            EXPECT_EQ(Failed, std::vector{code});
            EXPECT_EQ(Ghosts->VaziParent->ChildCount(), 0);
        }

    Failed.clear();
    Client->On("Ghost_Get", {{"error", {{"FAILURE", {{"code", 1202}, {"message", "unknown"}}}}}});
    for (const char* id : {"", "unknown"})
        for (bool onMainVazi : {false, true}) Load(id, onMainVazi);
    // Loaded goes on from the 1 left by the last case: the empty and the unknown id add one
    // success each as ghosts, and one failure each as replays.
    EXPECT_EQ(Loaded, 3);
    EXPECT_EQ(Failed, (std::vector{Ghost_FailedToLoad, Ghost_FailedToLoad}));
}

// The playback waits for the countdown: 3 seconds of it and 2 of recording make 5 until the
// results appear, with the ball at 100 * 2 = 200.
TEST_F(GhostManagerTest, AReplayThatEndsBeforeItsRunShowsTheResults) {
    Add<LevelManager>()->PlayMode = LevelManager::PlayModes::ReplayEvent;
    UIWindow* results = AddWindows()->GameOverMenu.Get();
    ChooseMode();
    Keep("mine", Flight({0, 1, 2}));
    Load("mine", true);
    Run->Countdown.StartGame();
    Ghosts->PlayReplayOnMainVazi();
    EXPECT_NEAR(WaitUntil([&] { return results->IsVisible(); }, 9), 3 + 2, 0.05f);
    EXPECT_NEAR(Ball->Position().x, 200, 5);
}

// The failure comes within the call itself, as no answer is delivered here, and the ball must not
// be marked as a replay.
TEST_F(GhostManagerTest, NothingIsUploadedOrPlayedBeforeARunWasRecorded) {
    Ghosts->UploadGhost(
        Data::Level::GhostDataType::Challenge, "level", 1, 100, [](const auto&) { FAIL(); },
        [this](const Failure& failure) { Failed.push_back(failure.Code); });
    EXPECT_EQ(Failed, std::vector{FailureCodes::Ghost_NotFound});
    Ghosts->PlayReplayOnMainVazi();
    EXPECT_FALSE(Ball->IsReplay);
}

// From 350 to 10 is 20 degrees across zero, not 340 back. A quarter of it is 5, which gives 355,
// expected here as -5; halfway must be 0 rather than 360.
TEST(VaziPlaybackPlayer, TurnsTheShorterWay) {
    struct {
        float From, To, Ratio, Angle;
    } cases[] = {{350, 10, 0.25f, 355 - 360}, {10, 350, 0.25f, 5}, {350, 10, 0.5f, 0}, {10, 350, 0.5f, 0}};
    for (auto [from, to, ratio, angle] : cases)
        EXPECT_NEAR(VaziPlaybackPlayer::InterpolateAnglesDegree(from, to, ratio), angle, 0.001f) << from;
}
