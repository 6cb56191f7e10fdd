#pragma once
#include "metagame/events/EventManager.h"
#include "metagame/events/RewardManager.h"
#include "presentation/windows/PopupBase.h"

class EventHeader;
class TranslatedText;
class UIRewardedItemsSpawner;

// How an event has ended for the player. It claims his reward while he is still reading; its button only unwraps it.
class PopupEventResults : public PopupBase {
public:
    Ref<Button> ButtonClaim;
    Ref<SceneObject> ButtonLeaderboards;
    Ref<RichTextLabel> LabelEventType, LabelRank, LabelTier, LabelScore;
    Ref<TranslatedText> LabelScoreType;
    Ref<UIRewardedItemsSpawner> RewardsSpawner;
    Ref<GridLayout> RewardLayout;
    Ref<SceneObject> PanelScore;
    Ref<Image> Lootbox;
    Ref<EventHeader> PanelLevelInfo;

    using PopupBase::Show;
    void Show(RewardManager::Reward rewardData);
    static std::string GetTierString(const Data::User::RewardData& rewardData);

    void OnClaimRewardButtonClicked();
    void OpenLeaderboard();
    void Submit() override {
        if (ButtonClaim->Interactable) OnClaimRewardButtonClicked();
    }

private:
    std::string GetEventTypeString() const;
    std::string GetScoreTypeString() const;
    std::string GetScoreString() const;
    double FinalScore() const;
    void ShowChest();
    void Claim();

    RewardManager::Reward _currentRewardData;
    std::optional<Data::User::RewardResult> _rewardResponse;  // once the claim has succeeded
    EventManager::Event _eventData;                           // none when it is long past
};
