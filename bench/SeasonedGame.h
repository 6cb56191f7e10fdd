#pragma once
#include "app/SeasonedPlayer.h"
#include "backend/request/BackendClient.h"
#include "backend/user/GameConfigurationManager.h"
#include "engine/core/Loop.h"
#include "engine/core/SceneFile.h"
#include "engine/data/Files.h"
#include "services/Services.h"
#include "startup/flow/LoadingFlowManager.h"
#include "support/GameContent.h"
#include "support/TemporaryFolder.h"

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

private:
    std::string _usualFolder = Files::DataFolder();
    TemporaryFolder _folder;
    std::shared_ptr<ManualClock> _clock = std::make_shared<ManualClock>();
};
