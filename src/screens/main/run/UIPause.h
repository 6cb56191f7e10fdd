#pragma once
#include "presentation/windows/UIWindow.h"

class GameResult;

// Holds the run, shows what it has brought so far, and lets the player give it up.
class UIPause : public UIWindow {
public:
    Ref<SceneObject> ButtonQuit, ButtonObjectives;
    Ref<SceneObject> PanelProgressDetails, PanelFanChest;
    Ref<RichTextLabel> LabelFanProgress, LabelFanProgressGain;
    Ref<Slider> SliderFanProgress, SliderFanProgressGain;  // siblings: before this run, and with it
    Ref<SceneObject> MedalBronze, MedalSilver, MedalGold;
    Ref<RichTextLabel> LabelMedalEmpty, LabelMedalBronze, LabelMedalSilver, LabelMedalGold;
    Ref<SceneObject> PanelChest, ChestEmpty;
    Ref<Image> ChestAcquired;
    Ref<RichTextLabel> LabelChestAcquired;
    Ref<SceneObject> BubbleChestAcquired;

    void UpdateProgress();
    void Resume() { Hide(); }
    void ShowDailyObjectives();
    void ShowSettings();
    void Quit();  // asks first
    void ConfirmQuit();
    static bool MayGiveUp();  // not before the first lesson is learned

    void Back() override { Hide(); }
    void Submit() override { Resume(); }

protected:
    void OnShow() override;

private:
    void UpdateFanChest(const GameResult& result);
    void UpdateMedals();
    void UpdateChest(const GameResult& result);
};
