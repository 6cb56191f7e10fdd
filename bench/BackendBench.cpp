/*
 * Sets three costs against a baseline each: the configuration read into records against a mere
 * parse, idle frames with a signed-in player against empty ones, and the same frames with a local
 * backend against a millisecond of spinning. RunFrames serves all the frame measurements and
 * differs only by the client it is given. Clock, client and configuration are global, so it puts
 * them back at the end for whatever benchmark runs next.
 */
#include "Ratio.h"
#include "backend/user/GameConfigurationManager.h"
#include "backend/user/UserManager.h"
#include "engine/core/Loop.h"
#include "engine/data/Files.h"
#include "engine/data/Resources.h"
#include "services/backend/LocalBackend.h"
#include "support/GameContent.h"
#include "support/TemporaryFolder.h"

namespace {

// The asset is loaded at the first call and its text kept, so later passes work on the same
// string.
const std::string& ConfigurationText() {
    static const std::string text = [] {
        UseGameContent();
        return Resources::Load<TextAsset>("GameConfiguration")->Text;
    }();
    return text;
}

void ReadConfiguration(benchmark::State& state) {
    using Configurations = std::vector<Data::Shared<Data::GameConfiguration>>;
    for (auto _ : state) benchmark::DoNotOptimize(Json::Deserialize<Configurations>(ConfigurationText()));
}
void ParseConfiguration(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(Json::Parse(ConfigurationText()));
}

// Says yes to everything, and does nothing of its own.
class YesClient : public BackendClient {
    bool Available() const override { return true; }
    bool Authenticated() const override { return true; }
    void Send(const BackendRequest&, Callback onReply, Callback) override {
        // One reply fits both the login, which needs a user ID, and the request for configuration,
        // and the callback runs before Send returns.
        onReply({JsonTree::parse(R"({"userId":"p","scriptData":{"data":{},"configData":{"ConfigType":"default"}}})")});
    }
};

// A second of frames on a clock that runs as in play; with a client, for a player who is signed in.
void RunFrames(benchmark::State& state, std::shared_ptr<BackendClient> client) {
    UseGameContent();
    auto clock = std::make_shared<ManualClock>();
    Clock::Replace(clock);
    // Moves the clock by a sixtieth of a second before each frame, so one call covers a second of
    // clock time however long it really takes.
    auto second = [&] {
        for (int frame = 0; frame < 60; ++frame) {
            clock->Advance(1 / 60.0);
            Loop::Frames(1);
        }
    };
    TemporaryFolder folder;
    Files::SetDataFolder(folder.Path);
    if (client) {
        BackendClient::Use(client);
        SceneObject::Create("user")->Add<UserManager>()->GuestLogin();
        second();
        GameConfigurationManager::UpdateConfigFromServer("default");
        second();
        // Without this check a failed login would go unnoticed and the idle frames would look
        // cheaper than they are.
        if (!UserManager::BackendIsAuthenticated() || !GameConfigurationManager::IsInitialized())
            throw std::runtime_error("the player is not signed in");
    }
    for (auto _ : state) second();
    Loop::Clear();
    BackendClient::Use(nullptr);
    GameConfigurationManager::Reset();
    Clock::Replace(nullptr);
}
void FramesWithoutAccount(benchmark::State& state) { RunFrames(state, nullptr); }
void FramesWithAccount(benchmark::State& state) { RunFrames(state, std::make_shared<YesClient>()); }
void FramesWithAccountAndBackend(benchmark::State& state) {
    TemporaryFolder folder;
    RunFrames(state, std::make_shared<LocalBackend>(host::Server::Options{folder.Path + "/backend.db"}, 0.f));
}
void OneMillisecond(benchmark::State& state) {
    using Watch = std::chrono::steady_clock;
    // Spins instead of sleeping, so the millisecond is spent as processor time too. A pass of
    // RunFrames is 60 frames, so at a ratio of 1 each frame has about 17 microseconds.
    for (auto _ : state)
        for (auto end = Watch::now() + std::chrono::milliseconds(1); Watch::now() < end;) {
        }
}

RATIO("reading the configuration into records", "parsing its text", 2, ReadConfiguration, ParseConfiguration);
RATIO("idle frames with the player's account", "empty frames", 1.5, FramesWithAccount, FramesWithoutAccount);
RATIO("idle frames with account and local backend", "a thousandth of their time", 1, FramesWithAccountAndBackend,
      OneMillisecond);

}  // namespace
