// A player's first week, through the managers: after every step they show what the backend has.
#include "backend/request/EventRequests.h"
#include "backend/request/LootBoxRequests.h"
#include "backend/request/RewardRequests.h"
#include "backend/request/SocialRequests.h"
#include "backend/request/UserRequests.h"
#include "metagame/Progression.h"

namespace {

// Each step acts through the managers and then goes through ExpectAsStored, which asks the backend
// for the record afresh and compares the two. Some steps may be refused on a given day, so Done
// keeps count by name and the test demands at its end that the named ones worked at least once.
class FirstWeek : public Progression {
protected:
    using Operation = std::function<void(Answer<>, FailureAnswer)>;

    void ExpectAsStored(const std::string& after);
    bool Does(const std::string& what, const Operation& operation);
    void Claims(const std::string& what, const Operation& operation);  // something that can be had once
    void Play(Data::Level::StartLevelData start, float distance);

    void PlayLevels(float distance);
    void PlayEvents();
    void OpenBoxes();
    void Dress();
    void GoShopping();
    void MeetPeople();
    void AnswerChallenges();
    void ClaimObjectives();
    void ClaimAchievements();

    // The keys are the names passed to Does and Claims. Looking up an unknown name yields 0, so a
    // step renamed in one place fails the final check instead of slipping by.
    std::map<std::string, int> Done;  // how often each thing succeeded
};

// Of a player's record, what the managers keep up to date between two reloads.
JsonTree Mirrored(const Data::User::Server& player) {
    // Both sides are built by this one function, so a difference is one of values and not of form.
    // A field left out here is not compared.
    JsonTree record = {{"wallet", Json::ToTree(player.Currencies)},
                       {"progress", {player.Level, player.XP, player.DailyRewardCount, player.LastDailyReward}},
                       {"items", Json::ToTree(player.Equipment)},
                       {"skins", Json::ToTree(player.Skins)},
                       {"missions", Json::ToTree(player.LootBoxMissions)},
                       {"objectives", Json::ToTree(player.Objectives)}};
    using enum Data::Statistic::Stat;
    // A statistic without an entry counts as 0, so that absent and zero agree.
    for (auto stat : {ChestOpened, FanChest, LoginRewards, Level, EquipmentPurchases, FriendChallenges, DailyObjectives,
                      ItemEquipped, FansHit})
        record[NameOf(stat)] = player.Stats.AllStats.ValueOr(int(stat), 0);
    return record;
}

// Brings the game to rest first, then compares record, items, chests and messages with fresh
// answers from the backend.
void FirstWeek::ExpectAsStored(const std::string& after) {
    SCOPED_TRACE("after " + after);
    // Runs the frames at least once, and again while another level can be reached. Comparing in
    // the middle of a climb would show a level or a wallet that is still about to change.
    do Frames(130);  // tickets come back, levels are reached
    while (UserManager::Instance()->CanLevelUp());
    auto stored = Ask(Backend::Request::User::Load()).ServerData;
    // A JSON diff of equal trees is the empty patch "[]"; otherwise the failure prints the paths
    // that differ.
    EXPECT_EQ(nlohmann::json::diff(Mirrored(Shown()), Mirrored(*stored)).dump(), "[]");
    // The count finds an item that only the backend has, and at() below throws for one that only
    // the game has.
    EXPECT_EQ(Items().AllEquipment.size(), stored->Equipment.size());
    for (const auto& item : Items().AllEquipment) {
        const auto& record = *stored->Equipment.at(item->Id());
        bool isWorn = Items().GetEquipped(item->Category()) == item;
        EXPECT_EQ(std::tuple(item->Level(), item->Quantity(), isWorn),
                  std::tuple(record.Level, record.Quantity, record.Equipped));
    }

    auto chests = Ask(Backend::Request::LootBox::GetLootBoxes()).UserLootBoxes;
    EXPECT_EQ(Boxes().LootBoxes().size(), chests->LootBoxes.size());
    // The backend's chests are keyed by id and the shelf by slot, hence the lookup by the box's
    // own slot. A slot that is empty in the game gives nullptr and does not match.
    for (const auto& [id, box] : chests->LootBoxes)
        EXPECT_EQ(Json::Serialize(Boxes().LootBoxes().ValueOr(box->Slot, nullptr)), Json::Serialize(box));
    EXPECT_EQ(Json::Serialize(Boxes().FanChests()), Json::Serialize(chests->FanChests));
    // The exchange empties the list, so a message is blamed on the step that caused it and not on
    // later ones too.
    EXPECT_THAT(std::exchange(Screens->Messages, {}), testing::IsEmpty());
}

// A refusal is not an error here: it returns false, counts nothing and compares nothing. Callers
// that need success wrap the call in EXPECT_TRUE.
bool FirstWeek::Does(const std::string& what, const Operation& operation) {
    if (!Succeeds(operation)) return false;
    ExpectAsStored(what);
    ++Done[what];
    return true;
}

// Runs the same operation twice. The second try has to be refused, and the comparison after it
// shows whether the refused try changed anything on one side only.
void FirstWeek::Claims(const std::string& what, const Operation& operation) {
    EXPECT_TRUE(Does(what, operation)) << what << ": " << NameOf(LastFailure.Code);
    EXPECT_FALSE(Succeeds(operation)) << what << " again";
    ExpectAsStored(what + " again");
}

// The run has to be finished first, because TheRun's recording and kind are read from it
// afterwards.
void FirstWeek::Play(Data::Level::StartLevelData start, float distance) {
    bool offersVideo = PlayRun(start, distance).OfferAd;
    if (TheRun->IsNormal)  // the players who come with the game make their ghosts of these
        Ask(Backend::Request::Ghost::SaveGhost({Data::Level::GhostDataType::Analytic, start.LevelID, 7,
                                                Config().Level.DistanceModifier * distance, Backend::ClientVersion,
                                                TheRun->Recording}));
    if (offersVideo) {
        // This request goes to the backend past the managers, so the new total is written into the
        // wallet by hand; without that the comparison below would find the old one.
        auto boost = Backend::Request::AdBoost::ApplyAdBoostSessionResultRequest();
        Currencies::UpdateCurrency(CurrencyType::Ruvizaz, Ask(boost).NewRuvizazTotal,
                                   CurrencyUpdateReason::SessionResultAdBoost);
        // The same run may not be boosted twice.
        EXPECT_TRUE(Try(boost).IsFailure());
    }
    ExpectAsStored("a run");
}

void FirstWeek::PlayLevels(float distance) {
    for (size_t i = FirstLevel; i < Levels.size(); ++i) {
        int64_t unlockLevel = Json::Integer(Levels[i], "UnlockLevel");
        // The player's level is read anew for each road, since a run can raise it. With an
        // UnlockLevel of 3 a player of level 3 gets in and one of level 2 does not; 0 or less is
        // never open.
        bool isOpen = unlockLevel >= 1 && unlockLevel <= Shown().Level;
        if (isOpen) Play({.LevelID = LevelID(i)}, distance);
        EXPECT_TRUE(isOpen || !Boxes().HasMissionsForLevel(LevelID(i))) << "a chest that cannot be reached";
    }
}

void FirstWeek::PlayEvents() {
    // Goes through a copy, so the manager may replace its list while the runs are played.
    for (const EventManager::Event& event : std::vector(Events().GetCurrentEvents())) {
        if (Shown().Level < event->UnlockPlayerLevel) continue;
        Play({.LevelID = event->LevelGUID, .EventID = event->GUID}, 9000);
        EXPECT_GT(Events().EventPlayerInfos().at(event->GUID).Rank, 0);
        // Claims insists on success, so a refill is tried only for daily events and with enough
        // Rez to pay for it.
        if (event->Type != Data::Event::EventType::Daily || Currencies::Rez() < Config().Events.TicketRefillRezCost)
            continue;
        Claims("refill",
               [](auto done, auto failed) { UserManager::Instance()->RefillDailyTickets().Match(done, failed).Run(); });
    }
    // Popping takes the reward out of the manager, and an empty one ends the loop.
    while (RewardManager::Reward reward = Rewards().PopAvailableEventReward())
        Claims("event's reward",
               [&](auto done, auto failed) { Rewards().ClaimReward(reward->RewardID, done, failed); });
}

void FirstWeek::OpenBoxes() {
    // The shelf is copied because opening a box changes the manager's own.
    for (auto shelf = Boxes().LootBoxes(); const auto& [slot, box] : shelf) {
        // Unlocking and the video may both be refused; the box must open all the same once its
        // time is over.
        Does("unlocking", [&](auto done, auto failed) { Boxes().StartUnlockingLootBox(box, done, failed); });
        Does("chest's video", [&](auto done, auto failed) { Boxes().ApplyAdBoostLootBox(done, failed); });
        // Fetched again by slot, since the two steps above may have changed the time that remains.
        LootBoxManager::Box boosted = Boxes().LootBoxes().at(slot);
        // Milliseconds become seconds: 3,600,000 remaining skips 3600.
        Skip(LootBoxManager::TimeRemaining(boosted) / 1000.0);
        EXPECT_TRUE(Does("box", [&](auto done, auto failed) { Boxes().OpenLootBox(boosted, false, done, failed); }));
    }
    for (auto chests = Boxes().FanChests(); const auto& [id, chest] : chests)
        Does("fan chest", [&](auto done, auto failed) { Boxes().OpenFanChest(chest, done, failed); });
}

void FirstWeek::Dress() {
    // Only unseen items are tried on, and looking marks them as seen, so an item has its turn once
    // and not every day.
    for (const EquipmentManager::Item& item : std::vector(Items().AllEquipment))
        if (!item->Seen()) {
            Does("look", [&](auto done, auto) { Items().SetEquipmentSeen(item, done); });
            Does("equip", [&](auto done, auto failed) { Items().Equip(item, done, failed); });
        }
    // Null means that nothing can be upgraded today. An item that the manager calls ready must
    // really be upgradable.
    if (auto item = Items().GetReadyToUpgradeEquipment()) {
        EXPECT_TRUE(Does("upgrade", [&](auto done, auto failed) { Items().UpgradeEquipment(item, done, failed); }));
    }
}

void FirstWeek::GoShopping() {
    if (!Shop().IsShopUnlocked()) return;
    // Stops at the first pack that is bought, so there is at most one such purchase a day.
    for (const ShopManager::Item& pack : std::vector(Shop().RezPacks()))
        if (Does("purchase", [&](auto done, auto failed) { Shop().BuyShopItem(pack, done, failed); })) break;
    for (auto offers = Shop().UserData(); const auto& [index, offer] : offers->ShopEquipment) {
        int before = offer->LeftInShop;
        auto rarity = Equipment::FindDefinition(offer->EquipmentID)->Rarity;
        bool isBought = Succeeds([&](auto done, auto failed) { Shop().BuyEquipment(index, 1, rarity, done, failed); });
        // The bool counts as 0 or 1: of 3 left, 2 remain after a purchase and 3 after a refusal.
        EXPECT_EQ(offer->LeftInShop, before - isBought);
        Done["offered item"] += isBought;
    }
    ExpectAsStored("the offered items");
}

void FirstWeek::MeetPeople() {
    Friends().RefreshRequests();  // as the screen does when it opens
    Frames(3);
    for (const auto& request : Friends().IncomingRequests())
        Does("friend", [&](auto done, auto failed) { Friends().AcceptFriendRequest(request->FriendID, done, failed); });
    // Accepting may fail quietly in the loop, but a request left over is noticed here.
    EXPECT_FALSE(Friends().HasPendingRequests());
    Friends().GetRandomPlayers(
        [](const auto& players) {
            for (const auto& player : players) Friends().SendFriendRequest(player->FriendCode, {}, {});
        },
        {});
    Friends().UpdateFriendsFromServer();
    Frames(10);

    // One friend is challenged; the others have a hand free for a challenge of their own.
    if (Friends().Friends().empty()) return;
    // Flown before the challenge is sent, so that there is a fresh run to challenge with.
    Play({.LevelID = LevelID(FirstLevel)}, 3000);
    std::string rival = Friends().FriendIDs().front();
    Does("challenge sent", [&](auto done, auto failed) { Challenges().ChallengePlayer(rival, done, failed); });
}

// What these two pay, the caller writes into the wallet.
void FirstWeek::AnswerChallenges() {
    using Data::Challenge::ChallengeState;
    // Loops over a copy, as accepting and claiming may change the manager's collection.
    for (auto known = Challenges().GetChallenges(); const auto& [id, challenge] : known) {
        if (challenge->State == ChallengeState::Pending && challenge->ToID == Shown().BackendPlayerID) {
            Claims("challenge accepted", [&](auto done, auto failed) {
                auto pay = [=](const ChallengeManager::AcceptChallengeResponse& accepted) {
                    // The wallet has to be written before done(), because the comparison with the
                    // backend follows once the operation has succeeded.
                    Currencies::UpdateCurrency(CurrencyType::Rez, accepted.RezTotal, {});
                    done();
                };
                Challenges().AcceptChallenge(id, pay, failed);
            });
            Play({.LevelID = challenge->LevelGUID, .ChallengeID = id}, 5000);
        }
        // Looked up again, because the run above may have moved the challenge on to Done.
        if (Challenges().FindChallenge(id)->State != ChallengeState::Done) continue;
        // Adds 1 for a challenge this player had sent and 0 for one received.
        Done["challenge answered"] += challenge->FromID == Shown().BackendPlayerID;
        Does("challenge's reward", [&](auto done, auto failed) {
            auto pay = [=](const ChallengeManager::ChallengeRewardResponse& reward) {
                Currencies::UpdateCurrency(CurrencyType::Ruvizaz, reward.RuvizazTotal, {});
                done();
            };
            Challenges().ClaimReward(id, pay, failed);
        });
    }
    EXPECT_FALSE(Challenges().HasPendingReward());
}

void FirstWeek::ClaimObjectives() {
    for (auto slots = Objectives().Objectives().DailyObjectives; const auto& [slot, objective] : slots)
        if (Objectives().IsObjectiveDone(objective))
            Claims("objective", [&](auto done, auto failed) { Objectives().ClaimReward(slot, false, done, failed); });
}

void FirstWeek::ClaimAchievements() {
    int before = Currencies::Ruvizaz();
    // Claiming has to succeed even on a day when nothing is due; whether anything was paid is told
    // by the wallet.
    EXPECT_TRUE(Does("achievements", [](auto done, auto failed) { Statistics().ClaimAllRewards(done, failed); }));
    Done["achievement paid"] += Currencies::Ruvizaz() > before;
}

}  // namespace

TEST_F(FirstWeek, IsShownAsTheBackendHasItAndPaidOnce) {
    Launch();
    Play({.LevelID = LevelID(0)}, 400);
    Play({.LevelID = LevelID(1)}, 400);
    FinishLessons();
    Play({.LevelID = LevelID(2)}, 900);
    ASSERT_EQ(Boxes().LootBoxes().size(), 1u);

    // Challenges are answered before new ones are sent, so what is sent today is looked at
    // tomorrow. Boxes come after the runs that bring them, and objectives and achievements last,
    // when the day's deeds are done.
    for (int day = 0; day < 7; ++day) {
        SCOPED_TRACE(day);
        EXPECT_TRUE(DailyRewardManager::Instance()->CanClaim());
        Claims("daily reward",
               [](auto done, auto failed) { DailyRewardManager::Instance()->ClaimReward(done, failed); });
        EXPECT_FALSE(DailyRewardManager::Instance()->CanClaim());
        // From 5000 on the first day to 5000 + 500 * 6 = 8000 on the last.
        PlayLevels(5000 + 500.f * float(day));
        PlayEvents();
        AnswerChallenges();
        OpenBoxes();
        Dress();
        GoShopping();
        MeetPeople();
        ClaimObjectives();
        ClaimAchievements();

        // The game is gone before the clock moves, so the night passes without it and the next
        // start has to rebuild everything from the backend.
        Kill();
        Skip(24 * Hour);
        Launch();
        ExpectAsStored("the night");
    }
    EXPECT_GE(Shown().Level, 5);
    // Catches steps that were refused all week, which Does alone would let pass.
    for (const char* what : {"box", "chest's video", "fan chest", "equip", "upgrade", "purchase", "offered item",
                             "refill", "event's reward", "friend", "challenge sent", "challenge answered",
                             "challenge accepted", "challenge's reward", "objective", "achievement paid"})
        EXPECT_GT(Done[what], 0) << what;
    // Exact counts also fail when something is told twice; the opened chests and ended challenges
    // are only held to a lower bound.
    EXPECT_EQ(Told["Open_Lootbox_Start"], Done["unlocking"]);
    EXPECT_GE(Told["Open_Lootbox_End"], Done["box"] + Done["fan chest"]);
    EXPECT_EQ(Told["Equipment_Level_Up"], Done["upgrade"]);
    EXPECT_EQ(Told["BuyInShop"], Done["purchase"] + Done["offered item"]);
    EXPECT_EQ(Told["Challenge_Send"], Done["challenge sent"]);
    EXPECT_EQ(Told["Challenge_Accept_Reject"], Done["challenge accepted"]);
    EXPECT_GE(Told["Challenge_End"], Done["challenge accepted"]);
}
