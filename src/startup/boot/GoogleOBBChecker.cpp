/*
 * Holds the first scene until the expansion file is found, then moves on to the loading scene. The
 * downloader asks the platform to fetch a missing file, the checker looks for it frame by frame,
 * and the screen picks its panel by the same test. A retry goes from the screen through the
 * checker to the downloader.
 */
#include "startup/boot/GoogleOBBChecker.h"

#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "platform/ExpansionFile.h"
#include "startup/flow/SceneNames.h"

COMPONENT(GoogleOBBDownloader, Component)
COMPONENT(GoogleOBBChecker, Component, OBBDownloader)
COMPONENT(UIObbDownloader, Component, PanelLoading, PanelError, OBBChecker, Retry)

// ---- fetching ----

void GoogleOBBDownloader::TryGetOBB() {
    if (!ExpansionFile::Current().IsNeeded()) return;
    // Must come first, since LoadOBB decides by the path found here.
    GetPaths();
    LoadOBB();
}

void GoogleOBBDownloader::GetPaths() {
    _expPath = ExpansionFile::Current().Folder();
    if (!_expPath) Log::Error("External storage is not available!");
    _obbPath = ExpansionFile::Current().MainFile(_expPath);
}

void GoogleOBBDownloader::LoadOBB() {
    if (_obbPath.empty()) ExpansionFile::Current().StartDownload();
}

// ---- waiting ----

bool GoogleOBBChecker::OBBDownloadNeeded() {
    const ExpansionFile& file = ExpansionFile::Current();
    return file.MainFile(file.Folder()).empty();
}

void GoogleOBBChecker::OnWake() {
    // ReloadSceneRoutine has to go on running while the Downloader scene is unloaded.
    Scenes::SurviveLoads(&Node());
    _neededDownload = OBBDownloadNeeded();
    Log(fmt::format("OBB: Start Needed Download: {}", _neededDownload));
}

void GoogleOBBChecker::Log(const std::string& message) {
    if (LogEnabled) engine::Log::Info("{}", message);
}

void GoogleOBBChecker::OnFrame() {
    if (_isLoadingScene) return;
    if (OBBDownloadNeeded())
        _neededDownload = true;
    else
        LoadScene();
}

void GoogleOBBChecker::LoadScene() {
    // Never set back, so OnFrame starts the change of scene only once.
    _isLoadingScene = true;
    // A file that was there from the beginning takes the plain load below.
    if (std::exchange(_neededDownload, false))
        StartTask(ReloadSceneRoutine());
    else
        Scenes::Load(SceneNames::Loading);
}

Task GoogleOBBChecker::ReloadSceneRoutine() {
    // Asked for together, so that the loading flow never finds this scene's camera.
    Scenes::LoadAsync(SceneNames::Loading, LoadMode::Beside);
    auto unload = Scenes::UnloadAsync(SceneNames::Downloader);
    while (!unload->IsDone()) co_await NextFrame();
    // The node survives the unloading, so it is switched off explicitly.
    Node().SetActive(false);
}

// ---- the screen ----

void UIObbDownloader::OnFrame() {
    bool isMissing = GoogleOBBChecker::OBBDownloadNeeded();
    PanelError->SetActive(isMissing);
    PanelLoading->SetActive(!isMissing);
}
