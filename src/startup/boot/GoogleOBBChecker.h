#pragma once
#include <optional>
#include <string>

#include "engine/core/Component.h"
#include "foundation/Engine.h"

// Asks the platform for the expansion file, where the content comes apart from the program.
class GoogleOBBDownloader : public Component {
public:
    void TryGetOBB();

private:
    void GetPaths();
    void LoadOBB();

    std::string _obbPath;                 // empty while the file is missing
    std::optional<std::string> _expPath;  // its folder
};

// Holds the game in its first scene until the expansion file is there, and then goes on to the loading screen.
class GoogleOBBChecker : public Component {
public:
    Ref<GoogleOBBDownloader> OBBDownloader;

    static constexpr bool LogEnabled = false;
    static bool OBBDownloadNeeded();
    void GetOBB() { OBBDownloader->TryGetOBB(); }
    void Retry() { GetOBB(); }

    void OnWake() override;
    void OnStart() override { GetOBB(); }
    void OnFrame() override;

private:
    void LoadScene();
    Task ReloadSceneRoutine();
    static void Log(const std::string& message);

    bool _isLoadingScene = false;
    bool _neededDownload = false;  // the file was missing at some time
};

// Tells the player whether the expansion file is still missing.
class UIObbDownloader : public Component {
public:
    Ref<SceneObject> PanelLoading, PanelError;
    Ref<GoogleOBBChecker> OBBChecker;

    void Retry() { OBBChecker->Retry(); }

    void OnFrame() override;
};
