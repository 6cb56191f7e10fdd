/*
 * Names the reply fields of the challenge answers and builds the challenge requests. The
 * challenges have a source file to themselves and are reached through a namespace alias, which
 * keeps their names apart from the equal ones in Friend.
 */
#include "backend/request/SocialRequests.h"

using Backend::Request::Response;
namespace Challenge = Backend::Request::Challenge;

// The entry has another key in each kind of reply: requestData after a request, challengeData
// after accepting, entry after claiming.
RECORD(Challenge::GetRandomPlayersResponse, Response, Players)
RECORD(Challenge::ChallengeRequestResponse, Response, (ChallengeEntry, Key("requestData")))
RECORD(Challenge::AcceptChallengeResponse, Response, (ChallengeEntry, Key("challengeData")), RezAwarded, RezTotal,
       GhostData)
RECORD(Challenge::GetChallengeRequestResponse, Response, (ChallengeEntries, Key("requests")))
RECORD(Challenge::ChallengeRewardResponse, Response, RuvizazAwarded, RuvizazTotal, (ChallengeEntry, Key("entry")))

namespace Backend::Request::Challenge {

RoutineOf<GetRandomPlayersResponse> GetRandomPlayer() {
    return Ask<GetRandomPlayersResponse>("Challenge_GetRandomPlayer");
}
RoutineOf<ChallengeRequestResponse> Request(Data::Challenge::Request request) {
    // The record was taken by value, so this changes only the local copy, and whatever version the
    // caller had set is replaced.
    request.ClientVersion = ClientVersion;
    // The whole record goes as one attribute: ToAttribute turns it into its JSON form.
    return Ask<ChallengeRequestResponse>("Challenge_Request", request);
}
RoutineOf<AcceptChallengeResponse> Accept(const std::string& challengeID) {
    return Ask<AcceptChallengeResponse>("Challenge_Accept", challengeID);
}
RoutineOf<Response> Reject(const std::string& challengeID) { return Ask<Response>("Challenge_Reject", challengeID); }
RoutineOf<GetChallengeRequestResponse> GetRequests() {
    return Ask<GetChallengeRequestResponse>("Challenge_GetRequests");
}
// The event is named for getting, though the answer is that of a claim; the text must match the
// event table, or MakeEvent throws.
RoutineOf<ChallengeRewardResponse> ClaimReward(const std::string& challengeID) {
    return Ask<ChallengeRewardResponse>("Challenge_GetReward", challengeID);
}

}  // namespace Backend::Request::Challenge
