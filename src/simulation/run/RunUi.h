#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "engine/core/Math.h"
#include "foundation/Door.h"

namespace Data::Event {
struct EventData;
}
namespace Data::Level {
enum class CheckpointGrade;
}
class ActionButton;
class ButtonExtension;
class InputWheel;
class UIWindow;

// What a run asks of screens, tutorials and developer tools.
class RunUi : public Door<RunUi> {
public:
    // Each is none where the screen lacks it.
    struct TouchControls {
        InputWheel* Wheel = nullptr;
        ActionButton *Left = nullptr, *Right = nullptr;
        ButtonExtension *SweatPack = nullptr, *Kick = nullptr;
    };
    virtual TouchControls Controls() const { return {}; }
    virtual void PressPauseButton() {}  // the pad's: the way back of the window in front

    // ---- what covers the run ----
    virtual bool IsPauseMenuVisible() const { return false; }
    virtual bool AreResultsVisible() const { return false; }
    virtual bool IsInGameMessageVisible() const { return false; }
    virtual bool IsPopupVisible() const { return false; }
    virtual bool IsInspectorVisible() const { return false; }

    // ---- on the way into a run ----
    virtual void ShowTransition() {}
    virtual void HideTransition() {}
    virtual bool IsTransitionMoving() { return false; }
    virtual void ShowWait() {}  // unless it shows already
    virtual void HideWait() {}
    virtual void ShowMessage(const std::string& text) {}
    virtual void ShowUpdateMessage(const std::string& text) {}  // can be closed; OK opens the store
    virtual void ShowTicketsPopup(bool isDaily) {}

    // ---- the HUD ----
    virtual void AllowControls(bool areAllowed) {}  // for steering, thrust and kick
    // The countdown has begun, and stands still as long as the banner shows.
    virtual void ShowEventBanner(const Data::Event::EventData& event) {}
    virtual void HideEventBanner() {}
    virtual bool IsEventBannerVisible() const { return false; }
    virtual void ShowMedal(Data::Level::CheckpointGrade grade) {}
    virtual std::optional<engine::Vector2> EndGaugePosition() const { return {}; }  // in the world: where orbs land

    // ---- the results ----
    virtual void ShowResults() {}
    virtual void RefreshResultInfo() {}       // the backend's reply has completed the result
    virtual void PresetRank(int64_t rank) {}  // in the event, before the run; 0: none
    virtual void SetNewBestRank(int64_t rank) {}
    virtual void SendLeaderboardScore(const std::string& board, int64_t score) {}  // to the platform

    // ---- tutorials ----
    virtual std::string FirstTutorialLevel() const { return {}; }   // its GUID
    virtual bool WillTutorialRestart() const { return false; }      // the run has failed, and begins anew
    virtual void CompleteTutorial(const std::string& levelGUID) {}  // if that level is one
    virtual void PlayFlavorVO(std::string_view soundID, float odds, bool byPassDelay) {}
    virtual void ReturnToPatternEditor() {}  // if a pattern is being tried out
};
