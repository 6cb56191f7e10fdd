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
    virtual TouchControls Controls() const = 0;
    virtual void PressPauseButton() = 0;  // the pad's: the way back of the window in front

    // ---- what covers the run ----
    virtual bool IsPauseMenuVisible() const = 0;
    virtual bool AreResultsVisible() const = 0;
    virtual bool IsInGameMessageVisible() const = 0;
    virtual bool IsPopupVisible() const = 0;
    virtual bool IsInspectorVisible() const = 0;

    // ---- on the way into a run ----
    virtual void ShowTransition() = 0;
    virtual void HideTransition() = 0;
    virtual bool IsTransitionMoving() = 0;
    virtual void ShowWait() = 0;  // unless it shows already
    virtual void HideWait() = 0;
    virtual void ShowMessage(const std::string& text) = 0;
    virtual void ShowUpdateMessage(const std::string& text) = 0;  // can be closed; OK opens the store
    virtual void ShowTicketsPopup(bool isDaily) = 0;

    // ---- the HUD ----
    virtual void AllowControls(bool areAllowed) = 0;  // for steering, thrust and kick
    // The countdown has begun, and stands still as long as the banner shows.
    virtual void ShowEventBanner(const Data::Event::EventData& event) = 0;
    virtual void HideEventBanner() = 0;
    virtual bool IsEventBannerVisible() const = 0;
    virtual void ShowMedal(Data::Level::CheckpointGrade grade) = 0;
    virtual std::optional<engine::Vector2> EndGaugePosition() const = 0;  // in the world: where orbs land

    // ---- the results ----
    virtual void ShowResults() = 0;
    virtual void RefreshResultInfo() = 0;       // the backend's reply has completed the result
    virtual void PresetRank(int64_t rank) = 0;  // in the event, before the run; 0: none
    virtual void SetNewBestRank(int64_t rank) = 0;
    virtual void SendLeaderboardScore(const std::string& board, int64_t score) = 0;  // to the platform

    // ---- tutorials ----
    virtual std::string FirstTutorialLevel() const = 0;               // its GUID
    virtual bool WillTutorialRestart() const = 0;                     // the run has failed, and begins anew
    virtual void CompleteTutorial(const std::string& levelGUID) = 0;  // if that level is one
    virtual void PlayFlavorVO(std::string_view soundID, float odds, bool byPassDelay) = 0;
    virtual void ReturnToPatternEditor() = 0;  // if a pattern is being tried out
};
