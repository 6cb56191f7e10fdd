/*
 * Binds the account calls to the backend functions that serve them. The RECORD lines describe how
 * the fields of a reply are read, and the functions below pass a backend function's name and its
 * arguments to Ask, which gives a routine with the typed reply. Nothing is written to the player's
 * record here: whoever runs the routine applies the reply, as UserManager does.
 */
#include "backend/request/UserRequests.h"

using namespace Backend::Request::User;
using Backend::Request::Response;

// Key gives the name that a field has in the reply where it is set apart from the member's own, as
// "data" for ServerData. A field added to a struct has to be added to its list here as well.
RECORD(LoadUserResponse, Response, (ServerData, Key("data")))
RECORD(GetInitDataResponse, Response, Levels, Events, (Friend, Key("friends")), FriendRequests, Challenges, Rewards,
       (Celebration, Key("celebrationData")))
RECORD(LevelUpResponse, Response, LevelUpData, MissionData, OneTimeOffer)
RECORD(ChangeNameResponse, Response, RezBalance)
RECORD(ConsentSetResponse, Response, Analytics, Ads)
RECORD(ClaimLinkRewardResponse, Response, RezAwarded, RezTotal)
RECORD(ClaimableAchievementResponse, Response, (ClaimableAchievements, Key("achievementsReached")))
RECORD(AchievementRewardResponse, Response, (ClaimedAchievements, Key("updatedAchievements")), RuvizazBalance,
       RezBalance)
RECORD(StatUpdateResponse, Response, Achievement)
RECORD(UserAchievementsResponse, Response, Achievements)

namespace Backend::Request::User {

RoutineOf<LoadUserResponse> Load() { return Ask<LoadUserResponse>("User_GetServerData"); }
RoutineOf<LoadUserResponse> GuestAccountPresent() { return Ask<LoadUserResponse>("User_GuestAccountPresent"); }
RoutineOf<GetInitDataResponse> GetInitData() { return Ask<GetInitDataResponse>("User_GetInitData"); }
// The client's version goes along, so the backend knows which build is asking.
RoutineOf<LevelUpResponse> RequestLevelUp() { return Ask<LevelUpResponse>("User_RequestLevelUp", ClientVersion); }
RoutineOf<ChangeNameResponse> ChangeName(const std::string& name, int price) {
    return Ask<ChangeNameResponse>("User_ChangeName", name, price);
}
RoutineOf<ConsentSetResponse> UpdateConsent(Consent analytics, Consent ads) {
    // Both consents travel in one call, so a caller who changes one must pass the present value of
    // the other.
    return Ask<ConsentSetResponse>("User_SetConsent", analytics, ads);
}
RoutineOf<Response> SaveSettings(const Data::User::Settings& settings) {
    return Ask<Response>("User_SaveSettings", settings);
}
RoutineOf<ClaimLinkRewardResponse> ClaimLinkRewardRequest() {
    return Ask<ClaimLinkRewardResponse>("User_ClaimLinkReward");
}
RoutineOf<ClaimableAchievementResponse> UpdateStatsAndTutorials(const Data::Statistic::Stats& stats,
                                                                const Data::Tutorial::Tutorial& tutorial) {
    return Ask<ClaimableAchievementResponse>("User_UpdateStatsAndTutorials", stats, tutorial);
}
RoutineOf<AchievementRewardResponse> ClaimAchievementRewards(const std::vector<int>& statsToClaim) {
    return Ask<AchievementRewardResponse>("User_ClaimAchievementRewards",
                                          Data::Statistic::AchievementClaimData{statsToClaim});
}
RoutineOf<StatUpdateResponse> UpdateStat(Data::Statistic::Stat stat, double progress) {
    // The statistic is sent as its number, not its name, so renumbering the enumerators of Stat
    // would change which one the backend updates.
    return Ask<StatUpdateResponse>("User_UpdateStat", Data::Statistic::StatProgressData{int(stat), progress});
}

}  // namespace Backend::Request::User
