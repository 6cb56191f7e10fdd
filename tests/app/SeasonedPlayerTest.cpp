/*
 * Checks the ready-made player that already has a history. The game is booted at several dates and
 * the backend must have friends, requests, challenges and rewards to show. A second test makes
 * such a player in two data folders, one after the other.
 */
#include "app/SeasonedPlayer.h"
#include "backend/request/SocialRequests.h"
#include "backend/request/UserRequests.h"
#include "backend/user/UserManager.h"
#include "engine/data/Files.h"
#include "support/StartedGame.h"

namespace {
class SeasonedPlayer : public StartedGame, public testing::WithParamInterface<double> {};
class SeasonedPlayers : public StartedGame {};
}  // namespace

TEST_P(SeasonedPlayer, HasSomethingWaitingOnEveryScreenWhateverTheDate) {
    // Days become seconds, so 2.99 is 258'336. The clock moves before Boot, so the game starts on
    // that date.
    Skip(GetParam() * 86'400);
    Boot();
    auto data = Ask(Backend::Request::User::GetInitData());
    EXPECT_GE(data.Friend.Friends.size(), 3u);
    EXPECT_FALSE(data.FriendRequests.empty());
    EXPECT_GE(data.Challenges.size(), 2u);
    EXPECT_FALSE(data.Rewards.empty());
}

TEST_F(SeasonedPlayers, LiveInSeveralProfilesOfOneBackend) {
    const std::string folder = Files::DataFolder() + "/profiles/";
    for (const char* profile : {"anna", "bob"}) {
        Files::SetDataFolder(folder + profile);
        EXPECT_TRUE(MakeSeasonedPlayer(nullptr));
    }
}

INSTANTIATE_TEST_SUITE_P(DaysAfterNewYear, SeasonedPlayer, testing::Values(0, 2.99, 4.3, 44.5, 302.7));
