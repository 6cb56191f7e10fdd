// A player who does only what he is told and shown gets through all lessons, whatever befalls him at each step.
#include <set>

#include "app/soak/Beginner.h"
#include "backend/user/Currencies.h"
#include "metagame/equipment/EquipmentManager.h"
#include "metagame/lootboxes/LootBoxManager.h"
#include "presentation/windows/PopupBase.h"
#include "screens/main/menu/UILevels.h"
#include "screens/store/chests/UIFanChest.h"
#include "screens/store/chests/UIFanChestItem.h"
#include "screens/store/shop/UIShop.h"
#include "services/StandIn.h"
#include "simulation/run/GameManager.h"
#include "tutorial/Pupil.h"

namespace {

using Data::LootBoxRarity;

// Lets an automatic beginner play through the lessons, once for each Fate. FollowUntil asks
// NextStep what the game wants now and does it, but when a step is first met at a given progress
// it goes to Befall, which applies the mishap of the Fate. Runs are not flown: their result is
// filled in and they are ended at once. The lines heard and the gifts counted on the way are
// checked at the end, and a lesson that leaves no way on shows as a player who is stuck.
enum class Mishap { None, Restart, BackKey, StrayTaps, Detour, GivenUpFlight, DearChest, Failure };

struct Fate {
    const char* Name;
    Mishap AtEachStep;
    std::vector<const char*> Names = {};  // of the requests that fail, or of the controls that he taps first
    float Distance = 40000;               // of each run; this one is worth about a level
};

const Fate Fates[] = {
    {"Smooth", Mishap::None},
    {"FarFlights", Mishap::None, {}, 80000},  // the first brings level 2, before the lessons of the menu are through
    {"Restarts", Mishap::Restart},
    {"BackKey", Mishap::BackKey},
    {"StrayTaps", Mishap::StrayTaps},
    {"EmptySlot",
     Mishap::Detour,
     {"Header/ButtonLevels", "Header/ButtonEquipment", "InventoryMenu/SortingButton", "TorvekSlot/EquipmentCard"}},
    {"OtherPage", Mishap::Detour, {"InventoryMenu/TabLunsa"}},
    {"GivenUpFlights", Mishap::GivenUpFlight},  // they earn him more than a level before the school is done
    {"DearChests", Mishap::DearChest},
    {"Failures",
     Mishap::Failure,
     {"Level_Begin", "Level_End", "User_ChangeName", "User_RequestLevelUp", "User_UpdateStatsAndTutorials",
      "LootBox_StartUnlockLootBox", "LootBox_OpenLootBox", "Equipment_Equip", "Equipment_UpgradeEquipment"}},
    {"NoGift", Mishap::Failure, {"Tutorial_ClaimFreeRez"}},
};

class NoDeadEnd : public Pupil, public testing::WithParamInterface<Fate> {
protected:
    // The handler captures this, while the static event outlives the test.
    ~NoDeadEnd() override { Currencies::OnCurrencyUpdate.Remove(_giftCounter); }

    // What the game wants of him now.
    struct Step {
        std::string Name;
        std::function<void()> Do;  // none: he waits
    };

    Step NextStep() {
        const Beginner::Move move = _beginner.NextMove();
        // With no move from the beginner, a run in play is flown, and otherwise the step has no Do
        // and he just waits.
        if (!move.Do)
            return IsInPlay() ? Step{"Run " + LevelManager::Instance()->CurrentLevelData->Name, [this] { Fly(); }}
                              : Step{move.Name};
        // Copies the move, since the step is done after NextStep has returned. The routine goes on
        // by one part per frame until it is through.
        return {move.Name, [=, this] {
                    while (move.Do.Next()) Frames(1);
                }};
    }

    // A run in no time.
    void Fly() {
        // The lesson in flight is skipped as a whole, without a result.
        if (Tutorials().GameTutorial.IsActive) return Tutorials().SkipGameTutorial();
        Tutorials().GameTutorial.GiveChest();
        if (Tutorials().Level2ReachedTutorial.IsActive)
            EXPECT_EQ(LevelManager::Instance()->CurrentLevelData->Name, "Mild Volcano");
        EndFlight();
    }

    void EndFlight() {
        GameResult& result = *GameModeManager::CurrentResult();
        result.Distance = GetParam().Distance;
        // Distance and time have to fit: 40,000 at 250 a second make 160 seconds, which go into
        // the result and also pass on the clock.
        Skip(result.GameTime = result.Distance / 250);
        LevelManager::Instance()->EndGame(LevelManager::FinishReasons::Quit);
        UIController::Instance()->GameOverMenu->Show();
    }

    // ---- mishaps ----

    void Befall(const Step& step) {
        // Several mishaps take the place of the step and leave it undone. The game then asks for
        // it again, and as FollowUntil has noted it in _met, it is done plainly that time.
        switch (GetParam().AtEachStep) {
            case Mishap::None: return step.Do();
            // The player is kept in the data folder, so he comes back with the progress he had.
            case Mishap::Restart: Kill(); return Boot(Player::Pupil);
            case Mishap::BackKey: return Press("Escape");
            case Mishap::StrayTaps: return TapAnywhere();
            case Mishap::Detour: return LookAround();
            // Ends even the lesson in flight with a full result, where Fly would skip it.
            case Mishap::GivenUpFlight: return IsInPlay() ? EndFlight() : step.Do();
            case Mishap::DearChest: return DoWithDearChests(step);
            case Mishap::Failure: return DoWhileRequestsFail(step);
        }
    }

    void TapAnywhere() {
        for (int tap = 0; tap < 3; ++tap) {
            // Shares of the window, from a fixed seed, so that a failure can be repeated with the
            // same taps.
            const Vector2 place(_dice.Range(0.f, 1.f), _dice.Range(0.f, 1.f));
            for (const char* way : {"down", "up"}) {
                Input::Feed(fmt::format("touch 0 {} {} {}", way, place.x, place.y));
                Frames(3);
            }
        }
    }

    void LookAround() {
        for (const char* control : GetParam().Names) {
            // The same list is tried at each step, so controls that aren't on the screen are
            // passed over.
            if (IsShown(control)) Tap(control);
            Wait(0.5f);
        }
    }

    // He can't pay for opening them at once.
    static void DoWithDearChests(const Step& step) {
        // Set anew right before the step, so that chests won since the last one are covered too.
        for (const auto& [slot, box] : LootBoxManager::Instance()->LootBoxes()) box->Rarity = LootBoxRarity::Silver;
        step.Do();
    }

    void DoWhileRequestsFail(const Step& step) {
        for (std::string request : GetParam().Names) StandIn::Set("Backend." + request, {.Fail = "unlucky"});
        step.Do();
        // Requests that the step sends a little later fail as well, before the failures are
        // lifted.
        Wait(0.5f);
        for (std::string request : GetParam().Names) StandIn::Set("Backend." + request, {});
    }

    // Each step meets its mishap once.
    void FollowUntil(const std::function<bool()>& isThrough) {
        // A fatal failure only leaves the function in which it happens, so a caller may come here
        // after one.
        if (HasFatalFailure()) return;
        std::string trail;
        for (int action = 0; action < 400 && !HasFatalFailure(); ++action) {
            // The goal alone isn't enough: a lesson that is still playing in the menu has to end
            // first.
            if (isThrough() && !Tutorials().IsMenuTutorialPlaying()) return;
            // Levels must not rise before the lessons of the school are done, however far he has
            // flown.
            if (!Tutorials().HasCompletedAllGameTutorials()) ASSERT_EQ(Record().Level, 1) << "in the school";
            const Step step = NextStep();
            if (auto line = Speech().GetNextMenuDialogue()) _lines.insert(line);
            // Repeats of a step in a row are written once, to keep the message of a failure short.
            if (!trail.ends_with(step.Name)) trail += "\n" + step.Name;
            const auto progress = int64_t(Record().Tutorials.CompletedTutorials);
            // The same step at another progress counts as new and meets the mishap again. Steps
            // without a name are spared.
            if (step.Do && !step.Name.empty() && _met.emplace(step.Name, progress).second)
                Befall(step);
            else if (step.Do)
                step.Do();
            Wait(0.5f);
        }
        // After 400 actions, about 200 seconds of waiting alone, he is taken to be in a dead end.
        FAIL() << "He is stuck, at level " << Record().Level << ", after" << trail;
    }

    void ExpectEachLineOnce() {
        std::map<std::string, int> times;
        // The set holds each dialogue object once however often it is seen, so a count of 2 means
        // that two objects carried the same message.
        for (const auto& line : _lines) ++times[line->Message];
        for (const auto& [line, count] : times) EXPECT_EQ(count, 1) << line;
        if (GetParam().AtEachStep == Mishap::None) EXPECT_TRUE(times.contains("TutorialMenu_MenuB1_L"));
    }

    void ExpectWholeMenu() {
        for (const char* button :
             {"ButtonPlay", "ButtonEvents", "ButtonEquipment", "ButtonSkins", "ButtonFriends", "ButtonDailyObjectives"})
            EXPECT_TRUE(IsShown(button)) << button;
        // No control may still be lit by a lesson that is over.
        EXPECT_FALSE(Beginner::Lit());
    }

    void ComeBackToLevelScreen() {
        // Also carries on with a lesson that a visit has started, since FollowUntil does not
        // return while one plays.
        FollowUntil(
            [] { return !GameManager::Instance()->IsInGame() && !UIPopupContainer::Instance()->HasVisiblePopup(); });
        UIController::Instance()->LevelsMenu->ScrollToFirstLevel(false);
        Wait(1);
    }

    int _gifts = 0;
    int _giftCounter = Currencies::OnCurrencyUpdate.AddForever([this](CurrencyType, int, CurrencyUpdateReason reason) {
        // The comparison adds 1 for a gift and 0 for any other change of the wallet.
        _gifts += reason == CurrencyUpdateReason::TutorialGift;
    });
    SeededRandom _dice{7};
    Beginner _beginner;
    std::set<std::pair<std::string, int64_t>> _met;
    std::set<std::shared_ptr<const MenuDialogue>> _lines;  // that he has heard
};

TEST_P(NoDeadEnd, FromTheFirstStartToTheFirstEvent) {
    Boot(Player::Pupil);
    // First the progress has to be reached, then the place where the beginner considers himself
    // arrived.
    FollowUntil([] { return Record().Level >= 4 && Tutorials().HasCompletedTutorial(Section::MenuB); });
    FollowUntil(Beginner::HasArrived);
    // Without this the checks below would run on a player who got stuck, and hide the real
    // message.
    if (HasFatalFailure()) return;
    ComeBackToLevelScreen();

    ExpectWholeMenu();
    if (GetParam().AtEachStep != Mishap::Restart) ExpectEachLineOnce();
    // No mishap may bring the gift twice. Failing requests may cost him it, so exactly one is
    // asked for only without a mishap.
    EXPECT_LE(_gifts, 1);
    EXPECT_EQ(Record().DisplayName, "Wobbler7");
    // Who gains two levels at once hears only of the last.
    if (GetParam().AtEachStep != Mishap::GivenUpFlight)
        for (Section lesson : {Section::Level2Reached, Section::Level3Reached, Section::Event})
            EXPECT_TRUE(Tutorials().HasCompletedTutorial(lesson)) << NameOf(lesson);
    if (GetParam().AtEachStep != Mishap::None) return;
    EXPECT_EQ(_gifts, 1);
    EXPECT_FALSE(EquipmentManager::Instance()->CurrentEquipment.empty());
}

TEST_P(NoDeadEnd, OnFirstVisits) {
    const std::pair<Section, std::function<void()>> visits[] = {
        {Section::Friends, [] { UIController::Instance()->FriendsMenu.Get()->Show(); }},
        {Section::Shop, [] { UIController::Instance()->ShopMenu->ScrollToVariableSection(); }},
        {Section::FanChest, [] { UIController::Instance()->UIFanChest->FanChestItem->OnOpenLootBox(); }},
        {Section::EquipmentUpgrade, ShowGearThatWasNeverUpgraded},
    };
    // The seasoned player is used, and each lesson is then forgotten by itself, so that only the
    // one under test can start.
    Boot();
    Wait(1);  // the menu opens the level screen
    for (const auto& [lesson, visit] : visits) {
        Forget(lesson);
        // Up to four visits: a mishap may break off the lesson, which must then start anew on the
        // next visit.
        for (int time = 0; time < 4 && !Tutorials().HasCompletedTutorial(lesson); ++time) {
            visit();
            Frames(2);
            ASSERT_TRUE(Tutorials().IsMenuTutorialPlaying()) << NameOf(lesson);
            Wait(0.5f);
            ComeBackToLevelScreen();  // by a mishap perhaps before the end of the lesson
        }
        EXPECT_TRUE(Tutorials().HasCompletedTutorial(lesson)) << NameOf(lesson);
        ExpectWholeMenu();
    }
}

// The name of the Fate becomes part of the test's name, so it must be unique and made of letters
// and digits.
INSTANTIATE_TEST_SUITE_P(Fates, NoDeadEnd, testing::ValuesIn(Fates), [](const auto& fate) { return fate.param.Name; });

}  // namespace
