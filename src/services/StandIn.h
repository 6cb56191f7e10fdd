#pragma once
#include <functional>
#include <optional>
#include <string>
#include <string_view>

// How the local services answer: in the next frame and with success, unless "settings.json" beside the
// player's data, or a test, says otherwise for an operation:
//
//   "services": {
//       "GooglePlay.Connect": {"fail": "no account"},
//       "RewardedVideo.Load": {"late": 8},
//       "InviteLinks.MakeShortLink": {"silent": true},
//       "Backend.Shop_BuyGood": {"lost": true}
//   }
class StandIn {
public:
    struct Behaviour {
        std::optional<std::string> Fail;  // the service's message
        float Late = 0;                   // seconds of real time
        bool Silent = false;              // never answers
        bool Lost = false;                // does what it is asked to, and its answer never arrives; the backend's alone
    };
    static Behaviour Of(std::string_view operation);
    static void Set(std::string_view operation, Behaviour behaviour);

    // Calls back once, in a later frame, with the message of a failure or none.
    static void Answer(std::string_view operation, std::function<void(const std::string* failure)> answer);
    static void Later(float seconds, std::function<void()> call);

    static void Reset();  // forgets what Set has set and all answers to come
};
