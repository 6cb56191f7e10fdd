// What the level screen tells beside its cards: best results, badges, and rewards that wait.
#include "backend/request/RewardRequests.h"
#include "metagame/Meta.h"
#include "metagame/events/CelebrationManager.h"
#include "metagame/events/EventManager.h"
#include "metagame/events/RewardManager.h"
#include "metagame/rules/EventRules.h"
#include "presentation/localization/FontSprites.h"
#include "presentation/localization/TranslatedText.h"
#include "presentation/localization/TranslationSystem.h"
#include "screens/ResultTime.h"
#include "screens/UIController.h"
#include "screens/main/menu/UILevels.h"
#include "screens/main/menu/UILevelsItem.h"
#include "screens/social/events/PopupEventResults.h"
#include "screens/store/chests/UIFanChest.h"
#include "screens/store/chests/UILootBox.h"
#include "simulation/run/GameResult.h"

using Data::Event::EventType;
using Data::Event::Mode;
using Data::User::RewardType;

namespace {

// Zero stands for no result yet and gives dashes. Race results are written as times, those of
// every other mode as distances.
std::string BestResultText(Mode mode, double result) {
    if (result == 0) return "----";
    return mode == Mode::Race ? ResultTimeText(float(result)) : GameResult::GetDisplayDistance(result, true);
}

// The end of the bracket that a rank falls into, in percent of the field; 0 outside of all.
int TopPercent(const RewardManager::Brackets& brackets, int64_t rank, int64_t players) {
    // Whole-number division rounds down: rank 7 of 250 gives 700 / 250 = 2. With no players known
    // it counts as 1, which also avoids dividing by zero.
    const int64_t percentile = players < 1 ? 1 : rank * 100 / players;
    int top = 0;
    // Both ends of a bracket belong to it. Percentile 4 in a bracket from 2 to 5 gives 5, and if
    // brackets overlap the last match wins.
    for (const Data::User::RewardBundle& bracket : brackets)
        if (bracket.FromPercentileRank <= percentile && percentile <= bracket.ToPercentileRank)
            top = bracket.ToPercentileRank;
    return top;
}

// The player may enter it, and has not yet.
bool IsEventNew(EventType type) {
    const Data::User::Server& player = Meta::Player();
    const std::string& lastPlayed = type == EventType::Daily ? player.LastPlayedDailyID : player.LastPlayedWeeklyID;
    // Stays false when no event of this type is running.
    bool isNew = false;
    for (const EventManager::Event& event : EventManager::Instance()->GetCurrentEvents())
        if (event->Type == type) isNew = player.Level >= event->UnlockPlayerLevel && lastPlayed != event->GUID;
    return isNew;
}

std::pair<std::string_view, CurrencyUpdateReason> TextAndReasonOfGift(RewardType type) {
    // Every type without a case of its own gets the default text and reason.
    switch (type) {
        case RewardType::OfferWall: return {"UIOfferWall_Reward", CurrencyUpdateReason::OfferWallReward};
        case RewardType::SupportGift: return {"UIReward_SupportGift", CurrencyUpdateReason::SupportGift};
        default: return {"UIReward_KelvanorGift", CurrencyUpdateReason::KelvanorGift};
    }
}

}  // namespace

// ---- best results ----------------------------------------------------------------------------------

void UILevels::DrawLevelBestScore(const LevelData& level) {
    LabelBestScoreHeader->Text = BestDistanceText;
    // A level never played falls back to an empty score, whose distance of 0 is drawn as dashes.
    LabelBestScore->SetText(BestResultText(level.Mode, Meta::Player().BestScores.ValueOr(level.GUID, {}).Distance));
    ImageScoreType->SetSprite(SpriteScoreTypeSurvival);
}

void UILevels::UpdateEventScore() {
    const UILevelsItem* card = SelectedItem();
    if (!card || !card->IsEvent()) return;
    const Data::Event::EventData& event = *card->EventData;
    DressRewardsButton(event.Celebration);
    PanelRank->SetActive(card->IsLevelUnlocked());
    LabelBestScoreHeader->Text = event.Mode == Mode::Race ? BestScoreText : BestDistanceText;

    // Stands in for the player's row in an event that has none, so the code below needs no null
    // checks.
    static const EventManager::EventPlayerInfo unranked;
    const EventManager::EventPlayerInfo* row = EventManager::Instance()->EventPlayerInfos().Find(event.GUID);
    const EventManager::EventPlayerInfo& mine = row ? *row : unranked;

    // Two events may have the same numbers, but not the same mode and brackets.
    const bool isNewCard = card != _lastSelectedItem;
    if (isNewCard || mine.Score != _lastEventBestScore) {
        // Stored before drawing, because DrawEventBestScore reads the score from this field and
        // not from a parameter.
        _lastEventBestScore = mine.Score;
        DrawEventBestScore(event.Mode);
    }
    // The size of the field counts too: the same rank among more players can fall into another
    // bracket.
    if (isNewCard || mine.Rank != _lastEventBestRank || mine.TotalPlayer != _totalEventPlayer) {
        _lastEventBestRank = mine.Rank;
        _totalEventPlayer = mine.TotalPlayer;
        DrawEventRank(event);
    }
}

// Out of season it looks like its neighbours.
void UILevels::DressRewardsButton(Data::CelebrationType celebration) {
    const CelebrationManager& seasons = *CelebrationManager::Instance();
    // Starts from the everyday look and replaces it as a whole, so nothing of an earlier season
    // stays on the button when another event is selected.
    ButtonLook look = _everydayRewardsButton;
    if (CelebrationManager::IsValidCelebration(celebration)) {
        look = {.Ground = seasons.GetButtonSprite(celebration),
                .States = {},
                .Style = seasons.GetFontMaterial(celebration),
                .Ink = seasons.GetFontColor(celebration)};
    }
    ButtonRewards->SetSprite(look.Ground);
    ButtonRewards->Get<Button>()->Sprites = look.States;
    ButtonRewardsLabel->SetStyle(look.Style);
    ButtonRewardsLabel->SetColor(look.Ink);
}

void UILevels::DrawEventBestScore(Mode mode) {
    LabelBestScore->SetText(BestResultText(mode, _lastEventBestScore));
    if (mode == Mode::Survival)
        ImageScoreType->SetSprite(SpriteScoreTypeSurvival);
    else
        ImageScoreType->SetSprite(mode == Mode::Race ? SpriteScoreTypeRace : SpriteScoreTypeTimed);
}

void UILevels::DrawEventRank(const Data::Event::EventData& event) {
    constexpr int64_t LastOnPodium = 3;
    const int64_t rank = _lastEventBestRank;
    // The bare rank is shown at once; the bracket is added when the reply comes.
    LabelRank->SetText(EventManager::GetRankString(rank));
    // Ranks 1 to 3 stand without a percentage, and so does any value below 1.
    if (rank <= LastOnPodium) return;

    // Keeps the card and rank of the moment of asking, to compare with those current when the
    // reply arrives.
    auto addBracket = [this, rank, card = Ref(SelectedItem())](const RewardManager::Brackets& brackets) {
        if (card != SelectedItem() || rank != _lastEventBestRank) return;  // the reply is late
        // The rank is the one asked for, but the number of players is read when the reply comes.
        // Rank 40 of 1000 is percentile 4, so a bracket from 2 to 5 adds a 5 to the label.
        const int top = TopPercent(brackets, rank, _totalEventPlayer);
        LabelRank->SetText(EventManager::GetRankString(rank) + " - " +
                           TranslationSystem::Instance().FormatString("UIEventRewards_RankTop", {top}));
    };
    RewardManager::Instance()->GetRewardBracket(Rules::RewardTypeOf(event), {this, addBracket});
}

// ---- badges ----------------------------------------------------------------------------------------

void UILevels::UpdateLevelsBadge() {
    const UIController& windows = *UIController::Instance();
    NotificationLevels->SetActive(windows.LootBoxMenu->HasChestToOpen() || windows.UIFanChest->FanChestItem->CanOpen());
}

void UILevels::UpdateEventBadges() {
    const UILevelsItem* card = _lastSelectedItem;
    const bool isOnEvent = card && card->IsEvent();
    const bool isAnyNew = IsEventNew(EventType::Daily) || IsEventNew(EventType::Weekly);
    // On an event card this badge is off, since the player is already there; the play button
    // carries the mark for that card's own event instead.
    NotificationEvents->SetActive(!isOnEvent && (isAnyNew || RewardManager::Instance()->HasEventRewardsToClaim()));
    // The test for an event card comes first and guards the reads through card, which may be null.
    PlayButtonNotification->SetActive(isOnEvent && IsEventNew(card->EventData->Type));
}

// ---- rewards that wait -----------------------------------------------------------------------------

void UILevels::ShowEventResults() {
    RewardManager& rewards = *RewardManager::Instance();
    const UIPopupContainer& popups = *UIPopupContainer::Instance();
    const bool isOnEvent = _lastSelectedItem && _lastSelectedItem->IsEvent();
    // All conditions are checked before a reward is popped, so none is taken while another popup
    // is up.
    if (!isOnEvent || !rewards.HasEventRewardsToClaim() || !popups.IsIdle()) return;
    // The pop may still give nothing, and then no popup opens.
    if (RewardManager::Reward reward = rewards.PopAvailableEventReward()) popups.PopupEventResults->Show(reward);
}

void UILevels::ShowInstantReward() {
    RewardManager& rewards = *RewardManager::Instance();
    UIPopupContainer& popups = *UIPopupContainer::Instance();
    if (!rewards.HasInstantRewardsToClaim() || !popups.IsIdle()) return;
    const RewardManager::Reward gift = rewards.PopAvailableInstantReward();
    // An empty reward must stop here, as its fields are read right below.
    if (!gift) return;

    const auto [text, reason] = TextAndReasonOfGift(gift->Type);
    const std::string amount = fmt::format("{} {}", gift->Reward.Rez, FontSprites::Rez);
    popups.PopupMessage->Show(TranslationSystem::Instance().FormatString(text, {amount}));
    // This changes only the button's caption; the claim itself hangs on the popup stack below.
    popups.PopupMessage->SetOkButtonText(Meta::Translate("UIDailyRewards_Claim"));
    // However he closes it.
    popups.AddPopupToDisplayStack([this, gift, reason] { ClaimInstantReward(gift->RewardID, reason); });
}

void UILevels::ClaimInstantReward(const std::string& rewardID, CurrencyUpdateReason reason) {
    // Covers the screen until the server answers. Both replies below must hide it again, or the
    // player would be stuck behind it.
    UIController::Instance()->UIWaitForServer->Show();
    auto pay = [reason](const RewardManager::ClaimRewardsResponse& reply) {
        UIController::Instance()->UIWaitForServer->Hide();
        // Hands on the total from the reply instead of adding the gift's amount here. A reply
        // without a result leaves the balance as it was.
        if (reply.RewardResult) Currencies::UpdateCurrency(CurrencyType::Rez, reply.RewardResult->RezTotal, reason);
    };
    auto explain = [](const Failure& failure) {
        UIController::Instance()->UIWaitForServer->Hide();
        // One error text serves all kinds of gift, with the failure code filled in.
        const std::string message = TranslationSystem::Instance().FormatString("UIOfferWall_Error", {failure.Code});
        UIPopupContainer::Instance()->PopupMessage->Show(message);
    };
    RewardManager::Instance()->ClaimReward(rewardID, {this, pay}, {this, explain});
}
