#include "simulation/ghosts/GhostManager.h"

#include "backend/ScriptedClient.h"
#include "simulation/PlayedBall.h"
#include "simulation/ghosts/VaziPlaybackPlayer.h"
#include "simulation/ghosts/VaziPlaybackRecorder.h"
#include "simulation/rider/LunsaRagdoll.h"

using PlaybackData::VaziPlaybackData;

namespace {
class GhostManagerTest : public PlayedBall {
protected:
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
    void Load(const std::string& id, bool onMainVazi, bool forceFetch = false, int version = 160) {
        Ghosts->LoadGhost(id, [this] { ++Loaded; }, [this](const Failure& failure) { Failed.push_back(failure.Code); },
                          forceFetch, onMainVazi, version);
        for (int i = 0; i < 3; ++i) {
            Client->Deliver();
            Loop::Frames(1);
        }
    }
    void Keep(const std::string& id, const std::string& recording, int version = 160) {
        auto ghost = std::make_shared<Data::Level::GhostData>();
        ghost->Ghost = recording;
        ghost->ClientVersion = version;
        Ghosts->UpdateGhost(id, ghost);
    }
    Vazi* Ghost() const {
        return Ghosts->VaziParent->GetInChildren<Vazi>();
    }

    std::shared_ptr<ScriptedClient> Client = std::make_shared<ScriptedClient>();
    GhostManager* Ghosts = nullptr;
    int Loaded = 0;
    std::vector<FailureCodes> Failed;
};
}  // namespace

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

TEST_F(GhostManagerTest, AGhostRepeatsTheRun) {
    Ghosts->StartRecording();
    std::vector<Vector2> way;
    for (int frames = 0; frames < 300; ++frames) {
        Ball->CommandSweatPack = frames / 60 % 2 == 0;
        Ball->Lunsa->SetAngle(float(frames));
        if (frames == 240) Ball->Kill();
        Loop::Frames(1);
        way.push_back(Ball->LastRagdoll ? Ball->LastRagdoll->Node().Position() : Ball->Position());
    }
    Ghosts->StopRecording();
    auto recording = Ghosts->GetLastRecording();
    ASSERT_GT(recording->Snapshots.size(), 5);
    Keep("friend", recording->Write());

    for (int i = 0; i < 2; ++i) Load("friend", false);
    EXPECT_EQ(Loaded, 2);
    EXPECT_EQ(Ghosts->VaziParent->ChildCount(), 1);
    Ball->Recover();
    Ball->LifetimeDepletionRate = Ball->CurrentLifetimeDepletionRate = 0;
    float lifetime = Ball->Lifetime->Current();
    Ghosts->InitGhost();
    Ghosts->PlayGhost();
    auto next = recording->Snapshots.begin() + 1;
    bool hasFallen = false;
    for (int frame = 0; Ghost() && frame < 400; ++frame) {
        Loop::Frames(1);
        if (!Ghost()) break;
        hasFallen |= bool(Ghost()->LastRagdoll);
        if (next == recording->Snapshots.end() || std::lround(next->Time * 60) != frame + 1) continue;
        // Between her last moment on the ball and the first off it nobody knows the way.
        Vector2 now = Ghost()->LastRagdoll ? Ghost()->LastRagdoll->Node().Position() : Ghost()->Position();
        bool isKnown = next->SnapshotType == (next - 1)->SnapshotType;
        EXPECT_LT(glm::distance(now, way[size_t(frame)]), isKnown ? 2 : 1000) << next->Time;
        ++next;
    }
    EXPECT_TRUE(hasFallen);
    EXPECT_FALSE(Ghost()) << "it ends with its recording";
    EXPECT_FALSE(Ball->IsDead());
    EXPECT_EQ(Ball->Lifetime->Current(), lifetime);
}

TEST_F(GhostManagerTest, ARunBesideAGhostStartsWithoutIt) {
    Keep("old", VaziPlaybackData().Write(), 150);
    Keep("broken", "{");
    Client->On("Ghost_Get", {{"error", {{"FAILURE", {{"code", 1202}, {"message", "unknown"}}}}}});
    for (const char* id : {"", "old", "broken", "unknown"}) Load(id, false);
    EXPECT_EQ(Loaded, 4);
    EXPECT_EQ(Ghosts->VaziParent->ChildCount(), 0);
    for (const char* id : {"", "old", "broken", "unknown"}) Load(id, true);
    using enum FailureCodes;
    EXPECT_EQ(Failed, (std::vector{Ghost_FailedToLoad, Ghost_NotCompatible, Ghost_FailedToLoad, Ghost_FailedToLoad}));
}

TEST_F(GhostManagerTest, NothingIsUploadedOrPlayedBeforeARunWasRecorded) {
    Ghosts->UploadGhost(Data::Level::GhostDataType::Challenge, "level", 1, 100, [](const auto&) { FAIL(); },
                        [this](const Failure& failure) { Failed.push_back(failure.Code); });
    EXPECT_EQ(Failed, std::vector{FailureCodes::Ghost_NotFound});
    Ghosts->PlayReplayOnMainVazi();
    EXPECT_FALSE(Ball->IsReplay);
}

TEST(VaziPlaybackPlayer, TurnsTheShorterWay) {
    struct { float From, To, Ratio, Angle; } cases[] = {
        {350, 10, 0.25f, 355 - 360}, {10, 350, 0.25f, 5}, {350, 10, 0.5f, 0}, {10, 350, 0.5f, 0}};
    for (auto [from, to, ratio, angle] : cases)
        EXPECT_NEAR(VaziPlaybackPlayer::InterpolateAnglesDegree(from, to, ratio), angle, 0.001f) << from;
}
