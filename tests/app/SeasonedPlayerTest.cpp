#include "backend/request/SocialRequests.h"
#include "backend/request/UserRequests.h"
#include "backend/user/UserManager.h"
#include "support/StartedGame.h"

namespace {
class SeasonedPlayer : public StartedGame, public testing::WithParamInterface<double> {};
}  // namespace

TEST_P(SeasonedPlayer, HasSomethingWaitingOnEveryScreenWhateverTheDate) {
    Skip(GetParam() * 86'400);
    Boot();
    auto data = Ask(Backend::Request::User::GetInitData());
    EXPECT_GE(data.Friend.Friends.size(), 3u);
    EXPECT_FALSE(data.FriendRequests.empty());
    EXPECT_GE(data.Challenges.size(), 2u);
    EXPECT_FALSE(data.Rewards.empty());
}

INSTANTIATE_TEST_SUITE_P(DaysAfterNewYear, SeasonedPlayer, testing::Values(0, 2.99, 4.3, 44.5, 302.7));
