#pragma once
#include "backend/records/Social.h"
#include "engine/Engine.h"
#include "foundation/Engine.h"
#include "level/patterns/ThemeManager.h"
#include "screens/CountdownText.h"

class AnimationUnit;
class CarouselScrollViewItem;
class TranslatedText;
class UILevelsItemDiorama;
struct LevelData;

// One card of the level screen: a level, or the daily or weekly event.
class UILevelsItem : public Component {
public:
    enum class LockState { Locked, Unlockable, Unlocking, Unlocked };
    static constexpr std::string_view UnlockLevelString = "UILevel_UnlockLevel";
    static constexpr std::string_view UnlockVersionString = "UIShop_MustUpdate";
    static constexpr std::string_view TapToUnlockString = "UILootbox_TapToUnlock";

    // All that is seen. It follows the card from outside the row, where it can come to the front without changing
    // the order of the cards.
    Ref<engine::Rectangle> Content;
    Ref<CarouselScrollViewItem> CarouselItem;
    Ref<AnimationUnit> AnimationPressed, AnimationLootboxRewardPressed;
    Ref<Image> ImageEventGlow, ImageEventRace, ImageEventTimed;

    Ref<SceneObject> PanelLocked;
    Ref<TranslatedText> LabelUnlockLevel;
    Color ColorDioramaLocked = White;
    std::string TextLockedTitle;  // a key
    float PanelLockedParalaxRatio = 0;
    Ref<AnimationUnit> AnimationPulseImageLock, AnimationPulseTextUnlockLevel;
    Ref<AnimationUnit> AnimationLockUnlocked, AnimationLockTextFade;
    Ref<ParticleSystem> ParticleStars, ParticleSmallStars;

    Ref<SceneObject> BubbleLootboxReward;
    Ref<Image> ImageLootboxReward;

    Ref<SceneObject> DioramaContainer;
    Ref<AnimationUnit> AnimationDioramaHover;
    Ref<UILevelsItemDiorama> DefaultDioramaTemplate;
    std::vector<Ref<UILevelsItemDiorama>> DioramaTemplates;

    // One of the first two is none.
    std::shared_ptr<::LevelData> LevelData;
    std::shared_ptr<Data::Event::EventData> EventData;
    std::string LevelGUID;
    std::string TimeRemaining;  // of an event, in words

    void Init(std::shared_ptr<::LevelData> level);
    void Init(std::shared_ptr<Data::Event::EventData> eventData);  // also in place of an earlier one

    bool IsEvent() const { return EventData != nullptr; }
    bool IsEventOf(Data::Event::EventType type) const { return EventData && EventData->Type == type; }
    bool IsLevelUnlocked() const { return _lockedState == LockState::Unlocked; }
    bool IsLevelUnlockable() const { return _lockedState == LockState::Unlockable; }
    bool IsValidVersion() const;
    int UnlockLevel() const;
    bool HasRequiredLevel() const;
    // Now, or once it is unlocked.
    bool MayBePlayed() const { return HasRequiredLevel() && IsValidVersion(); }
    std::optional<ThemeManager::ThemeType> Theme() const;  // none: an event in an unknown level

    // ---- what the level screen writes around it ----
    std::string Title() const;
    std::string Subtitle() const;
    std::string TitleEventType() const;
    std::string TicketFontSprites() const;

    void AnimateDiorama();  // a tap
    void AnimateLock(bool playSound);
    void AnimateLootboxReward();

    void OnFrame() override;
    void OnLateFrame() override { FollowCard(); }

private:
    void Init(const std::string& name);
    void LoadDiorama();

    void UpdateLockState();
    void Lock();
    void Unlock();
    void ShowLock(bool isFocused);
    void ShowFocus(bool isFocused);
    void FollowCard();
    void UpdateLootBoxReward();
    void UpdateTimeRemaining();

    Ref<UILevelsItemDiorama> _diorama;
    LockState _lockedState = LockState::Locked;
    double _lastTimeUpdatedLootBoxReward = -1;
    CountdownText _countdown;
};
