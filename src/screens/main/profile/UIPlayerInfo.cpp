/*
 * Fills the profile page and keeps it current while it is open. OnShow redraws the three sections
 * and subscribes to user data, achievements and language; OnHide drops those subscriptions. Rows
 * for stats and achievements are cloned once, kept in maps by their number and then only refilled
 * and reordered. OnFrame runs the reward badges even while the page is hidden, and the tabs and
 * the rename button only while it is visible.
 */
#include "screens/main/profile/UIPlayerInfo.h"

#include "backend/user/Currencies.h"
#include "backend/user/UserManager.h"
#include "foundation/TimeHelper.h"
#include "metagame/Meta.h"
#include "metagame/equipment/EquipmentGenerator.h"
#include "metagame/equipment/EquipmentManager.h"
#include "metagame/progress/PlayerStatsManager.h"
#include "metagame/shop/SkinsManager.h"
#include "presentation/localization/TranslationSystem.h"
#include "presentation/widgets/ActionButtonVisual.h"
#include "presentation/widgets/UIAutoScrollRect.h"
#include "screens/PlayerLevel.h"
#include "screens/Share.h"
#include "screens/UIController.h"
#include "screens/main/menu/UILevels.h"
#include "screens/main/profile/PopupChangeName.h"
#include "screens/store/equipment/UIEquipmentStat.h"
#include "screens/store/skins/UISkins.h"
#include "simulation/powerups/PowerupManager.h"
#include "simulation/run/GameManager.h"

COMPONENT(UIPlayerInfo, UIWindow, PlayerName, LevelText, ChangeNameButtonText, TorvekSkinImage, LunsaSkinImage,
          ChangeNameButton, ProfilePanel, ProfileScrollOffset, TimePlayed, BestDistance, BestDailyRank, BestWeeklyRank,
          FavouriteTorvekSkinName, FavouriteLunsaSkinName, FavouriteTorvekImage, FavouriteLunsaImage, StatsPanel,
          StatsScrollOffset, StatTemplate, TorvekStatsPanel, LunsaStatsPanel, AchievementsPanel,
          AchievementScrollOffset, AchievementTemplate, ClaimAllButton, UIAutoScrollRect, NotificationAchievements,
          (NotificationProfile, OptionalReference), TabProfile, TabStats, TabAchievements, ClaimAll, ChangeName,
          ScrollToPlayerProfile, ScrollToStatsPanel, ScrollToAchievementsPanel)

namespace {

constexpr int ChangeNameLevel = 2;
constexpr double NotificationInterval = 1;  // seconds

std::string BestRankText(int rank) {
    // Ranks count from 1, so anything lower is shown as no rank.
    if (rank < 1) return "---";
    return fmt::format("{} {}", TranslationSystem::Instance().GetString("Common_Rank"), rank);
}

void ShowSkin(Image& image, const SkinsManager::Definition& skin) {
    // Without a skin or a preview the image keeps its present sprite.
    if (auto preview = skin ? UISkins::GetPreviewSprite(*skin) : nullptr) image.SetSprite(preview);
}

// From the number that a run computes with to the one that says something to a player.
float AsShown(Data::Equipment::Stats stat, float value, float base) {
    using enum Data::Equipment::Stats;
    const PowerupManager& powerups = *PowerupManager::Instance();
    switch (stat) {
        case MaxSpeed:
        case MaxLifetimeFactor:
        case CheckpointLifetimeBonusFactor:
        case MagnetTimeFactor:
        case TimeOrbMultiplierTimeFactor:
        case TimeOrbMultiplierPowerFactor:
        case GhostTimeFactor:
        // These are shown relative to their base value.
        case SweatNovaTimeFactor: return SafeShare(value, base);
        case MagnetChanceFactor:
        case TimeOrbMultiplierChanceFactor:
        case GhostChanceFactor:
        // The chance is split evenly over the powerups: a value of 1.2 with 4 powerups shows as
        // 0.3.
        case SweatNovaChanceFactor: return value / float(powerups.Powerups.size());
        case TimeOrbBreakableFactor:
        case ExpFactor:
        case RuvizazFactor:
        case ResistDamage:
        // Only what is gained over the base counts: a value of 1.25 over a base of 1 shows as
        // 0.25.
        case ResistSlows: return value - base;
        // With a value of 1.5, a base of 1 and a SpeedPercent of 0.5 this shows 1.5 * 1.5 = 2.25.
        case GhostPowerFactor: return value * (base + powerups.PowerGhost.SpeedPercent);
        default: return value;
    }
}

}  // namespace

// ---- the window ----

void UIPlayerInfo::OnShow() {
    Redraw();
    // Each notice added here needs its RemoveAll in OnHide, or a hidden page would go on redrawing
    // and a second OnShow would subscribe it twice.
    UserManager::Instance()->OnUserDataCloudLoad.Add(this, &UIPlayerInfo::OnUserUpdated);
    PlayerStatsManager::Instance()->OnAchievementsUpdated.Add(this, &UIPlayerInfo::UpdateAchievements);
    TranslationSystem::Instance().OnLanguageChanged.Add(this, &UIPlayerInfo::Redraw);  // the settings open over it
    StartTask(ScrollToWaitingReward());
}

void UIPlayerInfo::OnHide() {
    UserManager::Instance()->OnUserDataCloudLoad.RemoveAll(this);
    PlayerStatsManager::Instance()->OnAchievementsUpdated.RemoveAll(this);
    TranslationSystem::Instance().OnLanguageChanged.RemoveAll(this);
}

void UIPlayerInfo::Back() { UIController::Instance()->LevelsMenu->ScrollToFirstLootBoxLevel(); }

void UIPlayerInfo::OnFrame() {
    // Stands before the visibility check because NotificationProfile is seen from outside this
    // page. Polling once per interval also catches rewards that no notice announced.
    if (Time::RealNow() - _lastAchievementNotificationTime > NotificationInterval) UpdateNotification();
    if (!IsVisible()) return;
    UpdateTabs();
    // Rez can change while the page is open, so the balance is compared anew, with the price that
    // UpdatePlayerProfile stored.
    ChangeNameButton->Interactable = Currencies::Rez() >= _changeNamePrice;
}

void UIPlayerInfo::Redraw() {
    UpdatePlayerProfile();
    UpdatePlayerEquipmentStats();
    OnUserUpdated();
}

void UIPlayerInfo::OnUserUpdated() { UpdateAchievements(PlayerStatsManager::Instance()->Achievements()); }

// ---- scrolling ----

Task UIPlayerInfo::ScrollToWaitingReward() {
    co_await NextFrame();
    // The Redraw in OnShow has already set this badge through UpdateNotification, so it tells
    // whether a reward waits.
    if (NotificationAchievements->IsActive()) ScrollToAchievementsPanel();
}

void UIPlayerInfo::ScrollTo(SceneObject& panel, Vector2 offset) {
    // Ends what movement the list still has, so it doesn't work against the new target.
    UIAutoScrollRect->ScrollRect().StopMovement();
    // Half the viewport's height is added to the target: in a viewport 800 high that is 400 units,
    // plus the panel's own offset.
    const Vector2 fromMiddleToTop(0, UIAutoScrollRect->Viewport().Height() / 2);
    UIAutoScrollRect->ScrollTo(panel.Parent(), fromMiddleToTop + offset);
}

// The open tab is that of the last section whose head has reached the upper part of the list.
void UIPlayerInfo::UpdateTabs() {
    constexpr float UpperPart = 140;  // units, however high the list is
    // Content y grows as the list scrolls down, while sections lie at negative y, hence the minus
    // sign below. A section at -500 counts as reached once the content has moved beyond 360, since
    // 360 + 140 = 500.
    const float readingLine = UIAutoScrollRect->Content().AnchoredPosition().y + UpperPart;
    auto isReached = [=](const SceneObject& panel) { return -panel.Parent()->LocalPosition().y < readingLine; };
    // As long as the stats lie above the achievements, exactly one of the three tabs is pressed.
    TabAchievements->OverrideIsPressedDown = isReached(*AchievementsPanel);
    TabStats->OverrideIsPressedDown = isReached(*StatsPanel) && !isReached(*AchievementsPanel);
    TabProfile->OverrideIsPressedDown = !isReached(*StatsPanel);
}

// ---- who he is ----

void UIPlayerInfo::UpdatePlayerProfile() {
    const TranslationSystem& texts = TranslationSystem::Instance();
    const Data::User::Server& player = Meta::Player();
    PlayerName->SetText(player.DisplayName);
    const auto [levelKey, level] = PlayerLevelText(player.Level, player.ParagonLevel);
    LevelText->SetText(texts.FormatString(levelKey, {level}));

    // Kept for OnFrame, so button and label go by the same price until the next redraw.
    _changeNamePrice = Meta::Config().Player.NameChangeRezPrice;
    ChangeNameButton->Interactable = Currencies::Rez() >= _changeNamePrice;
    ChangeNameButtonText->SetText(PopupChangeName::TextWithPrice("UIPlayerStats_ChangeName", _changeNamePrice));

    ShowCurrentSkins();
    ShowRecords();
    ShowFavouriteSkins();
}

// What he has just picked in the wardrobe may not have reached the backend yet.
void UIPlayerInfo::ShowCurrentSkins() {
    const UISkins& wardrobe = *UIController::Instance()->UISkins;
    auto show = [](Image& image, const UISkinItem* picked, const SkinsManager::Definition& saved) {
        // The picked item wins over the saved skin, and its sprite is taken straight from the
        // wardrobe's preview.
        if (picked)
            image.SetSprite(picked->ImagePreview->Sprite());
        else
            ShowSkin(image, saved);
    };
    show(*TorvekSkinImage, wardrobe.CurrentTorvekSkinItem(), SkinsManager::Instance()->CurrentTorvekSkinConfig());
    show(*LunsaSkinImage, wardrobe.CurrentLunsaSkinItem(), SkinsManager::Instance()->CurrentLunsaSkinConfig());
}

void UIPlayerInfo::ShowRecords() {
    const PlayerStatsManager& stats = *PlayerStatsManager::Instance();
    // An empty score list has no best distance to ask for.
    BestDistance->SetText(stats.BestScores().empty() ? "---" : stats.GetBestDistance());
    TimePlayed->SetText(TimeHelper::FormatTimeSeconds(stats.GetTimePlayed()));
    BestDailyRank->SetText(BestRankText(Meta::Player().BestDailyRank));
    BestWeeklyRank->SetText(BestRankText(Meta::Player().BestWeeklyRank));
}

void UIPlayerInfo::ShowFavouriteSkins() {
    auto show = [](RichTextLabel& name, Image& image, int id) {
        name.SetText(SkinsManager::Instance()->GetSkinCuteName(id));
        ShowSkin(image, SkinsManager::Instance()->GetSkinConfigFromID(id));
    };
    show(*FavouriteTorvekSkinName, *FavouriteTorvekImage, PlayerStatsManager::Instance()->GetFavouriteTorvekSkin());
    show(*FavouriteLunsaSkinName, *FavouriteLunsaImage, PlayerStatsManager::Instance()->GetFavouriteLunsaSkin());
}

void UIPlayerInfo::ChangeName() {
    UIPopupContainer& popups = *UIPopupContainer::Instance();
    // A player at level 1 gets the message with the needed level 2 instead of the popup.
    if (Meta::Player().Level < ChangeNameLevel) {
        popups.PopupMessage->Show(TranslationSystem::Instance().FormatString("UILevel_UnlockLevel", {ChangeNameLevel}));
        return;
    }
    // The popup keeps this action and runs it whenever it hides, renamed or not, so it reads the
    // current DisplayName then. It holds only the label, not the page, and checks that the label
    // still exists.
    popups.PopupChangeName->Show([name = PlayerName] {
        if (name) name->SetText(Meta::Player().DisplayName);
    });
}

// ---- what his equipment does ----

void UIPlayerInfo::UpdatePlayerEquipmentStats() {
    using enum Data::Equipment::StatCategory;
    const EquipmentManager& equipment = *EquipmentManager::Instance();
    const auto& config = EquipmentManager::Config();
    const float modifier = Equipment::GetMaximumPossibleModifier();
    // Equipment is applied before the loop reads CurrentGameplayValues; keep this order.
    equipment.ApplyEquipments();

    // The index doubles as the number of the stat. StatUIConfigs, BaseGameplayValues and
    // ApplicationTypePerStat therefore have to follow the order of the Stats enum, or a row would
    // mix the values of different stats.
    for (size_t index = 0; index < equipment.StatUIConfigs.size(); ++index) {
        const Data::Equipment::StatCategory category = equipment.StatUIConfigs[index].Category;
        // Substats get no row on this page.
        if (category == Substat) continue;

        const auto stat = Data::Equipment::Stats(index);
        const float base = config.BaseGameplayValues.at(index);
        // The bonus comes on top of the base: a base of 10 with a total of 0.5 gives a best of 15.
        const float best = base * (EquipmentGenerator::TotalStatValue(stat, modifier) + 1);
        const float value = GameManager::Instance()->CurrentGameplayValues[stat];
        const StatApplication application = EquipmentGenerator::Instance()->ApplicationTypePerStat.at(index);

        UIEquipmentStat& row = StatRow(stat, category == Stat ? *TorvekStatsPanel : *LunsaStatsPanel);
        // Value and best go through the same conversion, so the row can compare them.
        row.SetValues(stat, AsShown(stat, value, base), AsShown(stat, best, base), application);
        row.SetPreviewValues(stat, 0, application);
    }
    // Sorting waits until the loop has filled the rows, because the order depends on each row's
    // stat and icon.
    OrderStats(*TorvekStatsPanel);
    OrderStats(*LunsaStatsPanel);
}

UIEquipmentStat& UIPlayerInfo::StatRow(Data::Equipment::Stats stat, SceneObject& panel) {
    // The map creates an empty entry on first access, and the reference lets the clone be stored
    // in it. The panel matters only for that first call; later ones return the row where it is.
    Ref<UIEquipmentStat>& row = _stats[int(stat)];
    if (!row) {
        row = Clone(StatTemplate, &panel);
        row->ShowPlus = false;
    }
    return *row;
}

void UIPlayerInfo::OrderStats(SceneObject& panel) {
    // Inactive rows are sorted too, so they are in the right place if they are turned on.
    std::vector<UIEquipmentStat*> rows = panel.GetAllInChildren<UIEquipmentStat>(Inactive::Include);
    std::ranges::stable_sort(rows, {}, [](const UIEquipmentStat* row) {
        const auto& icon = row->StatIcon->Sprite();
        // Rows with an equal order number are grouped by the name of their icon, and a missing
        // icon counts as an empty name.
        return std::pair(EquipmentManager::Instance()->GetStatOrder(row->StatType), icon ? icon->Name() : "");
    });
    // Moving each row to the end in sorted order leaves them all in that order, behind any other
    // children of the panel.
    for (UIEquipmentStat* row : rows) row->Node().MoveToLast();
}

// ---- what he has achieved ----

void UIPlayerInfo::UpdateAchievements(const AchievementMap& achievements) {
    for (const auto& [stat, record] : achievements) {
        // A statistic without a record or a configuration gets no new row, so the rows in the map
        // always hold a record.
        if (!record || !PlayerStatsManager::Instance()->Configs().contains(stat)) continue;
        Ref<UIAchievement>& row = _achievementUIs[stat];
        if (!row) row = Clone(AchievementTemplate, AchievementsPanel.Get());
        row->SetData(record);
    }
    // Comes after all SetData calls, because the order rests on the progress they compute.
    OrderAchievements();
    // Goes over all rows, not only the updated ones, since a change in the level record can switch
    // the paragon row on or off.
    for (const auto& [stat, row] : _achievementUIs) row->Node().SetActive(ShouldShowAchievementUI(row->Data()));
    UpdateNotification();
}

// The nearest goals first, the finished ones last.
void UIPlayerInfo::OrderAchievements() {
    std::vector<UIAchievement*> rows;
    for (const auto& [stat, row] : _achievementUIs) rows.push_back(row);
    // False sorts before true, and the minus puts the fullest bar first. Rows at 0.9 and 0.2
    // become (false, -0.9) and (false, -0.2), in that order, and a finished row follows both. A
    // waiting reward counts as 1 and so comes ahead of them.
    std::ranges::stable_sort(
        rows, {}, [](const UIAchievement* row) { return std::pair(row->IsFinished(), -row->GetProgressPercentage()); });
    // Index 0 is left to the head line of the panel.
    int place = 1;
    for (UIAchievement* row : rows) row->Node().SetSiblingIndex(place++);
}

// The row of the paragon levels takes over from that of the levels.
bool UIPlayerInfo::ShouldShowAchievementUI(const UIAchievement::Record& record) const {
    using enum Data::Statistic::Stat;
    if (!record) return false;
    if (record->StatType != Level && record->StatType != ParagonLevel) return true;

    const PlayerStatsManager& stats = *PlayerStatsManager::Instance();
    const UIAchievement::Record levels = stats.GetAchievement(Level);
    const bool areLevelsDone = levels && !levels->HasUnclaimedReward && stats.IsAtMaxMilestone(Level);
    // Exactly one of the two rows passes. Once the levels are done, true == true shows the paragon
    // row and true == false hides the level row; before that it is the other way round.
    return areLevelsDone == (record->StatType == ParagonLevel);
}

// The rows hear of the reply through the manager's notice.
void UIPlayerInfo::ClaimAll() {
    // Blocks single claims while the joint one is under way. A row's button is set anew when
    // SetData gives it a record.
    for (const auto& [stat, row] : _achievementUIs)
        if (row->Data()->HasUnclaimedReward) row->ClaimButton->Interactable = false;
    PlayerStatsManager::Instance()->ClaimAllRewards({}, {});
}

void UIPlayerInfo::UpdateNotification() {
    // Each call restarts the interval, also one from UpdateAchievements, so the poll in OnFrame
    // doesn't repeat it right away.
    _lastAchievementNotificationTime = Time::RealNow();
    const bool isRewardWaiting =
        std::ranges::any_of(PlayerStatsManager::Instance()->Achievements(),
                            [](const auto& entry) { return entry.second && entry.second->HasUnclaimedReward; });
    NotificationAchievements->SetActive(isRewardWaiting);
    ClaimAllButton->SetActive(isRewardWaiting);
    // This badge is an optional reference, so the page also works without it.
    if (NotificationProfile) NotificationProfile->SetActive(isRewardWaiting);
}
