#pragma once
#include <ctime>

#include "app/SeasonedPlayer.h"
#include "backend/request/BackendClient.h"
#include "backend/user/GameConfigurationManager.h"
#include "engine/core/Loop.h"
#include "engine/core/SceneFile.h"
#include "engine/data/Files.h"
#include "engine/render/DrawList.h"
#include "screens/UIController.h"
#include "services/Services.h"
#include "startup/flow/LoadingFlowManager.h"
#include "support/GameContent.h"
#include "support/TemporaryFolder.h"

inline double SecondsOfThisThread() {
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
}

// In the place of the local backend, whose look into its database once a second is a server's work, not the menu's.
class IdleBackend : public BackendClient {
public:
    int Requests = 0;

    bool Available() const override { return true; }
    bool Authenticated() const override { return true; }
    void Send(const BackendRequest&, Callback, Callback) override { ++Requests; }
};

// The game of a player who has played for some days, started up to its menu.
class SeasonedGame {
public:
    SeasonedGame() {
        UseGameContent();
        Files::SetDataFolder(_folder.Path);
        Clock::Replace(_clock);
        MakeSeasonedPlayer(_clock);
        UseLocalServices();
        Scenes::Load("Loading");
        for (int frame = 0; frame < 30 * 60 && !IsLoaded(); ++frame) {
            _clock->Nanoseconds += Loop::FixedFrame;
            Loop::Frames(1);
        }
    }
    ~SeasonedGame() {
        Loop::Clear();
        SceneFile::Clear();
        BackendClient::Use(nullptr);
        GameConfigurationManager::Reset();
        Clock::Replace(nullptr);
        Files::SetDataFolder(_usualFolder);
        Resources::SetRoots({});
    }
    static bool IsLoaded() {
        return LoadingFlowManager::Instance() && LoadingFlowManager::Instance()->IsLoadingCompleted();
    }

    void AdvanceCalendar(double seconds) { _clock->Advance(seconds); }  // frames leave it where it is

    // Closes what greets him and lets the menu come to rest; from then on the backend is idle, unless it is kept.
    void SettleInMenu(bool keepBackend = false) {
        constexpr int FramesToSettle = 8 * 60;
        Loop::Frames(FramesToSettle);
        const UIController& windows = *UIController::Instance();
        while (windows.UIPopupContainer->HasVisiblePopup()) {
            windows.UIPopupContainer->CloseCurrentPopup();
            Loop::Frames(60);
        }
        if (!keepBackend) BackendClient::Use(Server);
        windows.Get<Canvas>()->InWorld = true;  // such a canvas can be drawn into any list
        for (int i = 0; i < FramesToSettle; ++i) DrawnFrame();
    }

    // A whole frame, up to the finished list of what is drawn.
    void DrawnFrame() {
        Loop::Frames(1);
        DrawList& list = Picture.Start();
        for (Canvas* canvas : Canvas::InFront()) canvas->Draw(list);
    }

    std::shared_ptr<IdleBackend> Server = std::make_shared<IdleBackend>();
    Recording Picture;

private:
    std::string _usualFolder = Files::DataFolder();
    TemporaryFolder _folder;
    std::shared_ptr<ManualClock> _clock = std::make_shared<ManualClock>();
};
