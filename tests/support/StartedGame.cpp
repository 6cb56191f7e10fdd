#include "support/StartedGame.h"

#include <sstream>

#include "app/SeasonedPlayer.h"
#include "backend/request/BackendClient.h"
#include "backend/user/GameConfigurationManager.h"
#include "engine/core/Loop.h"
#include "engine/core/SceneFile.h"
#include "engine/core/Worker.h"
#include "engine/data/Files.h"
#include "engine/render/Window.h"
#include "engine/ui/RichTextLabel.h"
#include "presentation/localization/TranslationSystem.h"
#include "foundation/EnumInfo.h"
#include "services/Services.h"
#include "services/StandIn.h"
#include "startup/flow/LoadingFlowManager.h"
#include "support/GameContent.h"
#include "tutorial/TutorialManager.h"

namespace {

// Searches depth first and skips hidden branches. Each part of the path may lie any number of
// levels below the one before: "PanelError/Button" also finds PanelError, Body, Button. The first
// match in the order of the children wins.
SceneObject* FindShownIn(SceneObject& node, std::string_view path) {
    if (!node.IsActive()) return nullptr;
    size_t slash = path.find('/');
    if (node.Name() == path.substr(0, slash)) {
        if (slash == path.npos) return &node;
        path.remove_prefix(slash + 1);
    }
    for (SceneObject* child : node.Children())
        if (SceneObject* found = FindShownIn(*child, path)) return found;
    return nullptr;
}

// In each frame of the loading, which fetches his record more than once.
void SpareLessons() {
    if (!TutorialManager::Instance()) return;
    for (auto lesson : EnumInfo<TutorialManager::Section>::Values()) TutorialBase::MarkDone(lesson);
}

}  // namespace

StartedGame::StartedGame() : _usualFolder(Files::DataFolder()) {
    UseGameContent();
    TranslationSystem::Instance().SetLanguage(LanguageCode::nul);  // English anew: other tests have other texts
    Files::SetDataFolder(_folder.Path);
    Clock::Replace(_clock);
    Worker::MakePredictable();
    Random::Seed(1);
    StandIn::Reset();
    GameConfigurationManager::Reset();
}

StartedGame::~StartedGame() {
    Kill();
    SceneFile::Clear();
    // The usual folder comes back before the members are destroyed, since _folder then deletes the
    // temporary one.
    Files::SetDataFolder(_usualFolder);
}

// ---- the program ----

void StartedGame::Launch(Player player, std::string_view scene) {
    // New and Pupil start with whatever the data folder holds. After a Kill they therefore go on
    // as the same player.
    if (player == Player::Seasoned) MakeSeasonedPlayer(_clock);
    UseLocalServices();
    Scenes::Load(scene);
    Frames(2);
}

void StartedGame::Boot(Player player) {
    Launch(player);
    // Where the panel doesn't appear, nothing is tapped, so Boot also serves for a later start of
    // the same player.
    if (FindShown("PanelRecover")) {
        Tap("PanelRecover/Button");
        AnswerConsent("PanelConsent", true);
    }
    ASSERT_TRUE(Until([player] {
        // A Pupil differs from New only here: he keeps his lessons.
        if (player == Player::New) SpareLessons();
        return IsLoaded();
    }));
}

void StartedGame::AnswerConsent(const std::string& form, bool isGiven) {
    ASSERT_TRUE(Until([&] { return FindShown(form) != nullptr; }));
    Wait(0.5f);  // it springs up
    Tap(form + "/CheckboxAge");
    Tap(form + (isGiven ? "/CheckboxYes" : "/CheckboxNo"));
    Tap(form + "/ButtonOk");
}

bool StartedGame::IsLoaded() {
    // The manager may not exist yet in the first frames.
    return LoadingFlowManager::Instance() && LoadingFlowManager::Instance()->IsLoadingCompleted();
}

void StartedGame::Kill() {
    // The objects of the scene go first, while the backend client is still there.
    Loop::Clear();
    StandIn::Reset();
    BackendClient::Use(nullptr);
    GameConfigurationManager::Reset();
}

// ---- time ----

void StartedGame::Frames(int count) {
    while (count-- > 0) {
        // The clock moves before the frame, so that the game reads a time that includes it.
        _clock->Nanoseconds += Loop::FixedFrame;
        Loop::Frame(Loop::FixedFrame);
    }
}

bool StartedGame::Until(const std::function<bool()>& condition, float mostSeconds) {
    for (int frame = 0; frame < int(mostSeconds * 60) && !condition(); ++frame) Frames(1);
    // Asked once more after the loop, so a condition must not use up what it looks for.
    return condition();
}

void StartedGame::Skip(double seconds) {
    // Only the clock jumps. The engine gets one ordinary frame in which to notice.
    _clock->Advance(seconds);
    Frames(1);
}

// ---- the screen ----

SceneObject* StartedGame::FindShown(std::string_view path) {
    for (Canvas* canvas : Canvas::InFront())
        if (SceneObject* found = FindShownIn(canvas->Node(), path)) return found;
    return nullptr;
}

std::string StartedGame::TextOf(std::string_view path) {
    SceneObject* node = FindShown(path);
    return node && node->Get<RichTextLabel>() ? node->Get<RichTextLabel>()->Text() : "";
}

void StartedGame::Tap(std::string_view path) {
    // A Ref, because the element may be destroyed in the frames that pass below.
    Ref<SceneObject> element = FindShown(path);
    ASSERT_TRUE(element) << path << " is not shown";
    auto place = [&] { return Camera::Main()->ToScreen(element->ToWorld(element->Rectangle()->Local().Center())); };
    // What springs up or slides in is touched once it stands.
    Vector2 before;
    for (int frame = 0; frame < 60 && element; ++frame) {
        before = place();
        Frames(1);
        // Two frames in the same place mean that it stands. After 60 frames it is touched wherever
        // it is.
        if (element && place() == before) break;
    }
    // Touches are given as shares of the window: pixel 640, 360 of 1280 x 720 becomes 0.5, 0.5.
    Vector2 share = before / Window::PixelSize();
    for (const char* what : {"down", "up"}) {
        Input::Feed(fmt::format("touch 0 {} {} {}", what, share.x, share.y));
        Frames(1);
    }
}

// ---- behind the scenes ----

std::vector<JsonTree> StartedGame::AnalyticsLines() {
    std::vector<JsonTree> lines;
    // Without a file there are simply no lines yet.
    std::istringstream file(Files::Read("analytics.jsonl").value_or(""));
    for (std::string line; std::getline(file, line);) lines.push_back(Json::Parse(line));
    return lines;
}
