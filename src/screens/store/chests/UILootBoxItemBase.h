#pragma once
#include "backend/records/LootBox.h"
#include "engine/Engine.h"
#include "foundation/Engine.h"

class AnimationPulsePosition;

// A place for a chest in the main menu: empty, with a chest that is not ready, or with one to open. It keeps no state
// of its own but looks at the manager twice a second.
class UILootBoxItemBase : public Component {
public:
    Ref<SceneObject> EmptyLayout, UnlockingLayout, OpenLayout;
    Ref<SceneObject> TutorialHighlight;
    Ref<SceneObject> AdNotification;  // a video would shorten the wait
    Ref<Image> ImageLootBox;
    Ref<SceneObject> LootBox;  // holds the picture
    Ref<Image> PanelContainer;
    Ref<RichTextLabel> LabelTime;
    Color ColorLabelUnlocking = White, ColorLabelNotUnlocking = White;
    std::shared_ptr<TextStyle> MaterialLabelUnlocking, MaterialLabelNotUnlocking;
    Ref<AnimationPulsePosition> AnimationLootboxToOpen;

    virtual void OnOpenLootBox() = 0;  // a tap
    virtual Data::LootBoxRarity Rarity() const = 0;
    virtual bool HasData() const = 0;
    virtual bool HasStartedUnlocking() const = 0;
    virtual bool CanOpen() const = 0;
    virtual int TimeRemaining() const = 0;  // milliseconds

    void OnWake() override;
    void OnEnabled() override { RefreshAtOnce(); }
    void OnFrame() override { FrameUpdate(); }

protected:
    virtual void FrameUpdate();
    virtual void UpdateLayout();
    virtual void UpdateTimeText() {}  // the time label has changed
    void RefreshAtOnce();             // in the next frame, the time label too
    static bool IsLoadingCompleted();

    int _cachedTimeRemaining = 0;

private:
    void UpdateReadyToOpen(bool isReady);
    void UpdateTime();

    int64_t _oldTimeSeconds = -1;
    float _nextUpdate = 0;   // seconds
    bool _wasReady = false;  // as far as the player has heard
};
