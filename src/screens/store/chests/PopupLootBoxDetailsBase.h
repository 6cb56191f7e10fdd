/*
 * Sets the frame for popups about a single chest. The public part holds the scene's references and
 * the player's actions; the pure virtual methods are the questions a derived class answers about
 * its own record. The base class decides when to ask them, on a redraw or as the time runs.
 */
#pragma once
#include "backend/records/GameConfiguration.h"
#include "backend/records/LootBox.h"
#include "presentation/windows/PopupBase.h"

class TranslatedText;
class UILootBoxRewardSpawner;

// A closer look at a chest: what it holds, how long it takes, and a video that helps it on.
class PopupLootBoxDetailsBase : public PopupBase {
public:
    Ref<SceneObject> CommonUnlockGroup;
    Ref<SceneObject> OpenUnlockedGroup;
    Ref<RichTextLabel> TitleText;
    Ref<Image> ChestImage;
    Ref<RichTextLabel> TimeText;
    Ref<UILootBoxRewardSpawner> RewardSpawner;
    Ref<TranslatedText> LabelAdTimer;
    Ref<Button> AdButton;
    Ref<SceneObject> AdNotification;
    Color HighlightColor = White;  // of values in a sentence

    static const Data::GameConfiguration::LootBoxConfig& Config();

    void Show() override;
    virtual void OnOpenUnlocked() = 0;
    void OnUseAd();
    void Submit() override {
        if (CanOpen()) OnOpenUnlocked();
    }

    void OnFrame() override { FrameUpdate(); }

protected:
    virtual Data::LootBoxRarity Rarity() const = 0;
    virtual bool HasData() const = 0;
    // When false, RefreshUI stops before it asks for the rarity, so Rarity() may count on a
    // record.
    virtual bool CanShowDetails() const = 0;
    virtual bool CanOpen() const = 0;
    virtual int TimeRemaining() const = 0;    // milliseconds
    virtual int AdTimeRemaining() const = 0;  // until a video is offered
    virtual std::string AdPromise() const = 0;
    // Writes TimeText; UpdateTime then overwrites it if the chest can be opened.
    virtual void OnUpdateTimeText() = 0;
    virtual void OnAdVideoRewarded() = 0;

    virtual void FrameUpdate();
    virtual void RefreshUI();
    virtual void UpdateAdButton();
    void SampleTimes();
    std::string TimeRemainingText() const;

    // Milliseconds as of the last SampleTimes, with negative values raised to 0.
    int _cachedTimeRemaining = 0, _cachedAdTimeRemaining = 0;

private:
    void UpdateTime();
    void UpdateNextAdTimer(bool force);
    void OnUpdateAdTimeText();

    // Seconds last written to the labels, compared to skip needless updates.
    int _oldTimeSeconds = 0, _oldAdTimeSeconds = 0;
};
