// How quickly progress comes: the fair autopilot lives a first week in the real game, and his diary is printed.
// It takes minutes, so only `./check --balance` runs it.
#include <set>

#include <fmt/ranges.h>

#include "backend/request/LootBoxRequests.h"
#include "backend/request/RewardRequests.h"
#include "backend/request/UserRequests.h"
#include "backend/user/UserManager.h"
#include "devtools/autopilot/Autopilot.h"
#include "level/run/LevelManager.h"
#include "metagame/equipment/EquipmentManager.h"
#include "metagame/lootboxes/DailyRewardManager.h"
#include "metagame/lootboxes/LootBoxManager.h"
#include "metagame/progress/ObjectiveManager.h"
#include "screens/UIController.h"
#include "screens/main/run/UIGameOver.h"
#include "support/StartedGame.h"

namespace {

// Plays the started game through its managers and the autopilot, and keeps the figures for the
// diary. These belong to the fixture and not to the game, so they add up through every restart.
class Pace : public StartedGame {
protected:
    static constexpr int Days = 7, SittingsADay = 2;
    // All in seconds, like the values of RealNow: a sitting is 600 and a day 86400.
    static constexpr double Minute = 60, Sitting = 10 * Minute, Day = 24 * 60 * Minute;

    static Data::User::Server& Me() { return *UserManager::Instance()->User->Server; }
    static LevelManager& Levels() { return *LevelManager::Instance(); }
    static bool IsLesson(const LevelData& level) { return level.Theme == ThemeManager::ThemeType::Tutorial; }

    // The open ones, the newest last.
    static LevelList Worlds() {
        LevelList worlds = Levels().AllLevels();
        // The lessons, levels with an UnlockLevel below 1 and those above the player's level are
        // struck from this local list. Sorting by UnlockLevel then puts the newest at the back,
        // which ChooseWorld relies on.
        std::erase_if(worlds, [](const auto& level) {
            return IsLesson(*level) || level->UnlockLevel < 1 || level->UnlockLevel > Me().Level;
        });
        std::ranges::sort(worlds, {}, &LevelData::UnlockLevel);
        return worlds;
    }

    // He flies the three lessons, but needs nobody to show him the menus.
    void BeginAsNewPlayer() {
        Boot(Player::New);
        Data::Tutorial::Tutorial learnt;
        // A value of -1 sets every bit, so each tutorial section counts as completed. The restart
        // below lets the game begin with that record.
        learnt.CompletedTutorials = Data::Tutorial::TutorialSection(-1);
        Ask(Backend::Request::User::UpdateStatsAndTutorials(Me().Stats, learnt));
        ComeBackAfter(0);
        // The loop walks a copy, so a change to the manager's list during a run cannot disturb it.
        for (const auto& level : LevelList(Levels().AllLevels()))
            if (IsLesson(*level)) Play(*level);
    }

    // The game is closed before the clock jumps, so the time passes as absence and not as play.
    void ComeBackAfter(double seconds) {
        Kill();
        Skip(seconds);
        Boot(Player::New);
        ClosePopups();
    }

    void ClosePopups() {
        // Waits first, because a popup may open some seconds after its cause, and waits again
        // after each Escape. It ends when no popup is visible, so each one has to give way to that
        // key.
        for (Wait(3); UIPopupContainer::Instance()->HasVisiblePopup(); Wait(3)) {
            Input::Feed("key down Escape");
            Input::Feed("key up Escape");
        }
    }

    void Play(const LevelData& level) {
        constexpr double BetweenRuns = 20;
        double start = Time::RealNow();
        // Asked before the run, since the run itself may open the second world. If the sixth run
        // opens it, that run still updates UntilSecondWorld, and the seventh leaves it alone.
        bool hadSecondWorld = Worlds().size() > 1;
        Autopilot::Engage(*Pilot::Find("fair"), ++Runs);
        Levels().StartGame(level.GUID);
        // The start must be seen before the end is awaited, or the second wait would be over at
        // once. A failed assertion leaves Play before Played grows.
        ASSERT_TRUE(Until([] { return Levels().InPlay; }));
        ASSERT_TRUE(Until([] { return !Levels().InPlay; }, 15 * Minute));
        // Each run also costs twenty seconds for the menus, which no frame is spent on.
        Played += Time::RealNow() - start + BetweenRuns;
        Wait(5);
        UIController::Instance()->GameOverMenu->Quit();
        ClosePopups();
        if (!hadSecondWorld) UntilSecondWorld = Played;
    }

    // Where a chest waits, or else in the newest world.
    static std::shared_ptr<LevelData> ChooseWorld(bool seeksChest) {
        LevelList worlds = Worlds();
        auto hasChest = [](const auto& level) { return LootBoxManager::Instance()->HasMissionsForLevel(level->GUID); };
        // The search goes from the oldest world to the newest, so of several chests the one in the
        // oldest world is taken.
        auto withChest = std::ranges::find_if(worlds, hasChest);
        return seeksChest && withChest != worlds.end() ? *withChest : worlds.back();
    }

    // All that is free: he watches no video and spends no Rez.
    void Collect() {
        LootBoxManager& chests = *LootBoxManager::Instance();
        if (DailyRewardManager::Instance()->CanClaim()) DailyRewardManager::Instance()->ClaimReward({}, {});
        // Boxes that are ready are opened before the next is unlocked, because one unlocking in
        // progress blocks another. A box with TimeStarted at 0 has not been started and is left
        // alone.
        for (const auto& [slot, box] : chests.LootBoxes())
            if (box->TimeStarted > 0 && chests.TimeRemaining(box) == 0) chests.OpenLootBox(box, false, {}, {});
        for (const auto& [id, chest] : chests.FanChests())
            if (float(chest->Progress) >= chests.Config().FanChestTotal) chests.OpenFanChest(chest, {}, {});
        ObjectiveManager& objectives = *ObjectiveManager::Instance();
        for (const auto& [slot, objective] : objectives.Objectives().DailyObjectives)
            if (objectives.IsObjectiveDone(objective)) objectives.ClaimReward(slot, false, {}, {});
        // The replies need this second to arrive. Without it an opened box could still seem to be
        // unlocking, and the next would not be started.
        Wait(1);
        if (!chests.LootBoxes().empty() && !chests.HasCurrentlyOpeningLootBox())
            chests.StartUnlockingLootBox(chests.LootBoxes().begin()->second, {}, {});
        ClosePopups();
    }

    // What he has now and had not when this was last asked.
    std::vector<std::string> News() {
        std::vector<std::string> news;
        // The insertion succeeds only for a thing not yet in _known, so each is reported once in
        // the whole week.
        auto note = [&](std::string thing) {
            if (_known.insert(thing).second) news.push_back(std::move(thing));
        };
        for (const auto& world : Worlds()) note(world->Name);
        for (const auto& [id, skin] : Me().Skins.Inventory)
            if (skin->Unlocked) note(fmt::format("skin {}", id));
        for (const auto& [id, item] : Me().Equipment) note(fmt::format("item {}", id));
        return news;
    }

    int Runs = 0;
    double Played = 0, UntilSecondWorld = 0;  // seconds

private:
    std::set<std::string> _known;
};

}  // namespace

// GoogleTest skips names that begin with DISABLED_ unless it is told to run them.
TEST_F(Pace, DISABLED_TheSecondWorldOpensSoonAndEveryDayBringsSomethingNew) {
    BeginAsNewPlayer();
    // The result is dropped on purpose: it marks what the player has after the lessons as known,
    // so day 1 lists only what came later.
    News();
    for (int day = 1; day <= Days; ++day) {
        for (int sitting = 0; sitting < SittingsADay; ++sitting) {
            // A sitting lasts until ten more minutes have been played, and odd values of Runs seek
            // a chest. HasFailure is needed because a failed Play adds nothing to Played, and the
            // loop would not end.
            for (double end = Played + Sitting; Played < end && !HasFailure(); Play(*ChooseWorld(Runs % 2))) Collect();
            Collect();
            // Two absences of twelve hours make up each day, on top of the time spent playing.
            ComeBackAfter(Day / SittingsADay);
        }
        std::vector<std::string> news = News();
        fmt::print("Day {}: {} runs, {:.0f} minutes, level {}, {} Ruvizaz, {} Rez, {} worlds; new: {}\n", day, Runs,
                   Played / Minute, Me().Level, Me().Currencies.Ruvizaz, Me().Currencies.Rez, Worlds().size(),
                   fmt::join(news, ", "));
        EXPECT_FALSE(news.empty()) << "on day " << day;
    }
    fmt::print("The second world opened within {:.0f} minutes.\n", UntilSecondWorld / Minute);
    // The figure includes the lessons and the twenty seconds after each run.
    EXPECT_LT(UntilSecondWorld, 15 * Minute);
}
