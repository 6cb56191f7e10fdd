/*
 * Answers each question of a run to its screens with nothing, no or empty, and ignores each
 * request to show something. A run can thus be simulated without UIController or any window. A
 * test derives from it and overrides just the calls it cares about, for instance to record a
 * message or to report a visible popup.
 */
#pragma once
#include "simulation/run/RunUi.h"

// A run without any screen. A test says what it wants to see of one.
struct NoScreens : RunUi {
    TouchControls Controls() const override { return {}; }
    void PressPauseButton() override {}
    bool IsPauseMenuVisible() const override { return false; }
    bool AreResultsVisible() const override { return false; }
    bool IsInGameMessageVisible() const override { return false; }
    bool IsPopupVisible() const override { return false; }
    bool IsInspectorVisible() const override { return false; }
    void ShowTransition() override {}
    void HideTransition() override {}
    // False lets a caller that waits for the end of a transition go on at once.
    bool IsTransitionMoving() override { return false; }
    void ShowWait() override {}
    void HideWait() override {}
    void ShowMessage(const std::string&) override {}
    void ShowUpdateMessage(const std::string&) override {}
    void ShowTicketsPopup(bool) override {}
    void AllowControls(bool) override {}
    void ShowEventBanner(const Data::Event::EventData&) override {}
    void HideEventBanner() override {}
    bool IsEventBannerVisible() const override { return false; }
    void ShowMedal(Data::Level::CheckpointGrade) override {}
    // No position at all, which a caller must tell apart from a gauge at zero.
    std::optional<engine::Vector2> EndGaugePosition() const override { return {}; }
    void ShowResults() override {}
    void RefreshResultInfo() override {}
    void PresetRank(int64_t) override {}
    void SetNewBestRank(int64_t) override {}
    void SendLeaderboardScore(const std::string&, int64_t) override {}
    std::string FirstTutorialLevel() const override { return {}; }
    bool WillTutorialRestart() const override { return false; }
    void CompleteTutorial(const std::string&) override {}
    void PlayFlavorVO(std::string_view, float, bool) override {}
    void ReturnToPatternEditor() override {}
};
