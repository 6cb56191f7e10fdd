/*
 * Connects a run to the screens around it: the run asks through RunUi, and each call is passed on
 * to the head-up display, a menu, a popup or a manager. The private helpers at the end find these
 * parts anew for each call and give null for one that is missing, so no pointer is kept from one
 * scene to the next. A missing part makes a request do nothing and a question answer no or
 * nothing.
 */
#include "devtools/inspector/HierarchyNavigatorController.h"
#include "screens/UIController.h"
#include "screens/UIPopupContainer.h"
#include "screens/main/run/UIActionButton.h"
#include "screens/main/run/UIEventSpecification.h"
#include "screens/main/run/UIGameOver.h"
#include "screens/main/run/UIInGame.h"
#include "screens/main/run/UILifetime.h"
#include "screens/main/run/UIMedal.h"
#include "simulation/run/RunUi.h"
#include "startup/boot/SceneLoadingManager.h"
#include "startup/flow/UpdateManager.h"
#include "startup/services/GameServicesManager.h"
#include "tutorial/dialogue/DialogueManager.h"
#include "screens/social/events/PopupEventTickets.h"
#include "tutorial/TutorialManager.h"

namespace {

// The front of the house as a run sees it. A scene that only tries something out may lack any part of it.
class RunScreens : public RunUi {
public:
    TouchControls Controls() const override {
        const UIInGame* hud = Hud();
        // Without a display all the controls stay empty, and the caller has to expect that.
        if (!hud) return {};
        TouchControls controls{.Wheel = hud->Wheel, .Left = hud->LeftButton, .Right = hud->RightButton};
        // The action buttons are a part of their own, so the wheel and the side buttons can be
        // there without them.
        if (hud->ActionButtons) {
            controls.SweatPack = hud->ActionButtons->SweatPackButton;
            controls.Kick = hud->ActionButtons->KickButton;
        }
        return controls;
    }

    void PressPauseButton() override {
        // TakesKeys is true for the front window alone, so at most one of the three can answer.
        // The press is dropped if something else is in front, such as a popup, or if the window
        // has only just come up. Without a controller all three are null, and Windows() is not
        // used.
        for (UIWindow* window : std::initializer_list<UIWindow*>{PauseMenu(), Results(), Hud()})
            if (window && Windows()->TakesKeys(window)) return window->Back();
    }

    bool IsPauseMenuVisible() const override { return PauseMenu() && PauseMenu()->IsVisible(); }
    bool AreResultsVisible() const override { return Results() && Results()->IsVisible(); }

    bool IsInGameMessageVisible() const override {
        // The message is an object on the display and not a window, so it is asked whether it is
        // active.
        return Hud() && Hud()->InGameMessage && Hud()->InGameMessage->IsActive();
    }

    bool IsPopupVisible() const override {
        const UIPopupContainer* popups = UIPopupContainer::Instance();
        return popups && popups->HasVisiblePopup();
    }

    bool IsInspectorVisible() const override { return HierarchyNavigatorController::IsOpen(); }

    void ShowTransition() override {
        if (Transition()) Transition()->Show(nullptr);
    }

    void HideTransition() override {
        if (Transition()) Transition()->Hide();
    }
    // True while it comes in as well as while it goes out, but not while it rests.
    bool IsTransitionMoving() override { return Transition() && Transition()->IsAnimating(); }

    void ShowWait() override {
        // A request that comes while it is already visible is ignored. While it animates out it no
        // longer counts as visible and is shown again.
        if (Wait() && !Wait()->IsVisible()) Wait()->Show();
    }

    void HideWait() override {
        if (Wait()) Wait()->Hide();
    }

    void ShowMessage(const std::string& text) override {
        if (Message()) Message()->Show(text);
    }

    void ShowUpdateMessage(const std::string& text) override {
        if (!Message()) return;
        // The button is asked for before Show, so that the popup has it when it opens with
        // OpenStore as its action.
        Message()->ShowCloseButton = true;
        Message()->Show(text, UpdateManager::OpenStore);
    }

    void ShowTicketsPopup(bool isDaily) override {
        const UIPopupContainer* popups = UIPopupContainer::Instance();
        if (popups && popups->PopupEventTickets) popups->PopupEventTickets->Show(isDaily);
    }

    void AllowControls(bool areAllowed) override {
        if (Hud()) Hud()->CanShowMovementControls = Hud()->ActionButtons->CanShowActionControl = areAllowed;
    }

    void ShowEventBanner(const Data::Event::EventData& event) override {
        if (Banner()) Banner()->Show(event);
    }

    void HideEventBanner() override {
        // The question also covers a missing banner, so Banner() can't be null here.
        if (IsEventBannerVisible()) Banner()->Hide();
    }

    bool IsEventBannerVisible() const override { return Banner() && Banner()->IsVisible(); }

    void ShowMedal(Data::Level::CheckpointGrade grade) override {
        if (Hud() && Hud()->Medal) Hud()->Medal->Reached(grade);
    }

    std::optional<Vector2> EndGaugePosition() const override {
        // No position is different from a position at zero: the caller can tell that there is no
        // gauge.
        if (!Hud() || !Hud()->LifetimeGauge) return {};
        return Hud()->LifetimeGauge->EndGaugePosition();
    }

    void ShowResults() override {
        if (Results()) Results()->Show();
    }

    void RefreshResultInfo() override {
        // This is null too when the results are shown by a window of another class; ShowResults
        // still works then, as it needs only a UIWindow.
        if (GameOver()) GameOver()->RefreshResultInfo(true);
    }

    void PresetRank(int64_t rank) override {
        if (GameOver()) GameOver()->PresetRank(rank);
    }

    void SetNewBestRank(int64_t rank) override {
        if (GameOver()) GameOver()->SetNewBestRank(rank);
    }

    void SendLeaderboardScore(const std::string& board, int64_t score) override {
        if (auto* services = GameServicesManager::Instance()) services->SendLeaderboardScore(board, score);
    }

    std::string FirstTutorialLevel() const override {
        // The levels are kept in pairs, and the second part of the first pair is the level asked
        // for.
        return School() && !School()->TutorialLevels().empty() ? School()->TutorialLevels().begin()->second : "";
    }

    bool WillTutorialRestart() const override { return School() && School()->WillRestart(); }

    void CompleteTutorial(const std::string& levelGUID) override {
        if (School()) School()->CompleteTutorial(levelGUID);
    }

    void PlayFlavorVO(std::string_view soundID, float odds, bool byPassDelay) override {
        if (auto* dialogue = DialogueManager::Instance()) dialogue->PlayFlavorVO(soundID, odds, byPassDelay);
    }

    void ReturnToPatternEditor() override {
        SceneLoadingManager* scenes = SceneLoadingManager::Instance();
        // The call goes through only while the object of these options is active, so a run started
        // elsewhere can ask without effect.
        if (scenes && scenes->ReturnToPatternEditorOptions->Node().IsActive()) scenes->OnReturnToPatternEditor();
    }

private:
    static UIController* Windows() { return UIController::Instance(); }
    // The cast picks the reference's conversion to a pointer, which checks the class and gives
    // null for an empty one. It also gives both branches the same type.
    static UIInGame* Hud() { return Windows() ? static_cast<UIInGame*>(Windows()->InGameMenu) : nullptr; }
    static UIEventSpecification* Banner() { return Hud() ? Hud()->EventSpecification.Get() : nullptr; }
    // A dynamic cast of null is null, so a missing window needs no test of its own.
    static UIGameOver* GameOver() { return dynamic_cast<UIGameOver*>(Results()); }
    static UIGameplayTransition* Transition() { return Windows() ? Windows()->UIGameplayTransition.Get() : nullptr; }
    static UIWaitForServer* Wait() { return Windows() ? Windows()->UIWaitForServer.Get() : nullptr; }
    static PopupMessage* Message() {
        return UIPopupContainer::Instance() ? UIPopupContainer::Instance()->PopupMessage.Get() : nullptr;
    }
    static GameTutorial* School() {
        // The tutorial is a member of its manager, so this pointer is good only as long as the
        // manager lives.
        return TutorialManager::Instance() ? &TutorialManager::Instance()->GameTutorial : nullptr;
    }
    static UIWindow* PauseMenu() { return Windows() ? Windows()->PauseMenu.Get() : nullptr; }
    // Kept as a plain UIWindow; GameOver() is for what only UIGameOver can do.
    static UIWindow* Results() { return Windows() ? Windows()->GameOverMenu.Get() : nullptr; }
};

// The class is used nowhere by name except here, where initialising the constant opens it.
const bool isRunUiOpen = RunUi::Open<RunScreens>();

}  // namespace
