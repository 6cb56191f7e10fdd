#include "Ratio.h"
#include "backend/user/GameConfigurationManager.h"
#include "backend/user/UserManager.h"
#include "engine/core/Loop.h"
#include "engine/data/Files.h"
#include "engine/data/Resources.h"
#include "support/GameContent.h"
#include "support/TemporaryFolder.h"

namespace {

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

// Tells the configuration, and nothing more.
class SilentClient : public BackendClient {
    bool Available() const override { return true; }
    bool Authenticated() const override { return true; }
    void Send(const BackendRequest&, Callback onReply, Callback) override {
        onReply({{{"scriptData", {{"configData", JsonTree::object()}}}}});
    }
};
void RunFrames(benchmark::State& state) {
    Loop::Frames(100);
    for (auto _ : state) Loop::Frames(1);
    Loop::Clear();
}
void FrameWithAccount(benchmark::State& state) {
    TemporaryFolder folder;
    Files::SetDataFolder(folder.Path);
    BackendClient::Use(std::make_shared<SilentClient>());
    SceneObject::Create("user")->Add<UserManager>();
    GameConfigurationManager::UpdateConfigFromServer("default");
    RunFrames(state);
    GameConfigurationManager::Reset();
}
void FrameWithoutAccount(benchmark::State& state) { RunFrames(state); }

RATIO("reading the configuration into records", "parsing its text", 2, ReadConfiguration, ParseConfiguration);
RATIO("a frame with the player's account", "one without", 1.5, FrameWithAccount, FrameWithoutAccount);

}  // namespace
