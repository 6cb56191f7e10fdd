/*
 * Turns the callbacks and plain reads of SignIn into routines that end with a value or a Failure.
 * Calls that report through a callback go through Answered, which hands in the function that ends
 * the routine; reads and sign-outs share the helpers Proof and SignOut. Nothing is remembered
 * here: whether a service is initialized or connected is asked of SignIn anew. The code and token
 * of GooglePlay are merely read, so Connect has to come before them, while Facebook::GetToken logs
 * in by itself when it must.
 */
#include "backend/request/SocialServices.h"

#include "backend/request/Answered.h"
#include "engine/core/Registry.h"

ENUMERATION(SocialServices::Services, GooglePlay, GameCenter, Facebook, Guest)

namespace SocialServices {

namespace {

using Provider = SignIn::Provider;

// What cannot wait: asked in the step itself.
RoutineOf<std::string> Proof(Provider provider, std::string (SignIn::*read)() const, FailureCodes code) {
    // The service is read when the step runs, not when the routine is built, so a proof brought by
    // an earlier step of a chain is seen. An empty one counts as missing and gives the caller's
    // code with no message.
    return Routine::Poll([=]() -> ResultOf<std::string> {
        std::string proof = (SignIn::Of(provider).*read)();
        if (proof.empty()) return Failure{code, {}};
        return proof;
    });
}

RoutineOf<> SignOut(Provider provider, TimeSpan limit) {
    // `calls` is 0 only the first time, so Disconnect is requested once and the later calls just
    // wait. A service that is not connected ends the routine at that first call; one that stays
    // connected runs into the limit.
    return Routine::While([=](int calls) {
               SignIn& service = SignIn::Of(provider);
               if (calls == 0 && service.IsConnected()) service.Disconnect();
               return service.IsConnected();
           })
        .Timeout(limit);
}

std::string CodeAndMessage(const SignIn::Result& result) { return result.ErrorCode + " | " + result.Message; }

}  // namespace

Services DeviceService() { return Services::GooglePlay; }

RoutineOf<> GooglePlay::Initialize() {
    // The callback drops the result, so this ends without telling whether the service came up. A
    // failure has to show in a later step, such as Connect.
    return Routine::Do([] { SignIn::Of(Provider::GooglePlay).Initialize([](const SignIn::Result&) {}); });
}
RoutineOf<> GooglePlay::Connect() {
    return Answered([](auto answer) {
        SignIn::Of(Provider::GooglePlay).Connect([answer](const SignIn::Result& result) {
            if (result.Succeeded)
                answer(Result::Success());
            else
                answer(Failure{FailureCodes::Social_GooglePlay_FailedToConnect, result.Message});
        });
    });
}
RoutineOf<> GooglePlay::Disconnect() { return SignOut(Provider::GooglePlay, 5s); }
RoutineOf<std::string> GooglePlay::GetAuthCode() {
    return Proof(Provider::GooglePlay, &SignIn::AuthCode, FailureCodes::Social_GooglePlay_FailedToGetAuthCode);
}
RoutineOf<std::string> GooglePlay::GetToken() {
    return Proof(Provider::GooglePlay, &SignIn::Token, FailureCodes::Social_GooglePlay_FailedToGetToken);
}

RoutineOf<> GameCenter::Connect() {
    return Answered([](auto answer) {
        SignIn& center = SignIn::Of(Provider::GameCenter);
        if (center.IsInitialized()) return answer(Result::Success());
        center.Initialize([answer](const SignIn::Result& result) {
            if (result.Succeeded)
                answer(Result::Success());
            else
                answer(Failure{FailureCodes::Social_GameCenter_FailedToInitialize, CodeAndMessage(result)});
        });
    });
}
RoutineOf<SignIn::Signature> GameCenter::GetSignature() {
    return Answered<SignIn::Signature>([](auto answer) {
        SignIn::Of(Provider::GameCenter)
            .RequestSignature([answer](const SignIn::Result& result, const SignIn::Signature& signature) {
                if (result.Succeeded)
                    answer(signature);
                else
                    answer(Failure{FailureCodes::Social_GameCenter_FailedToGetSignature, CodeAndMessage(result)});
            });
    });
}

RoutineOf<> Facebook::Connect() {
    return Answered([](auto answer) {
        SignIn& facebook = SignIn::Of(Provider::Facebook);
        if (facebook.IsInitialized()) return answer(Result::Success());
        facebook.Initialize([answer](const SignIn::Result&) {
            // The state of the service decides here, not the reported result. Nobody is logged in
            // yet: that is left to GetToken.
            if (SignIn::Of(Provider::Facebook).IsInitialized())
                answer(Result::Success());
            else
                answer(Failure{FailureCodes::Social_Facebook_FailedToInitialize, {}});
        });
    });
}
RoutineOf<> Facebook::Disconnect() { return SignOut(Provider::Facebook, 2s); }
RoutineOf<std::string> Facebook::GetToken() {
    return Answered<std::string>([](auto answer) {
        SignIn& facebook = SignIn::Of(Provider::Facebook);
        // A login still in force is used again without calling Connect. Whoever wants a fresh one
        // must disconnect first, as Identify does.
        if (facebook.IsConnected() && !facebook.Token().empty()) return answer(facebook.Token());
        facebook.Connect([answer](const SignIn::Result& result) {
            std::string token = SignIn::Of(Provider::Facebook).Token();
            // A login that succeeds but leaves an empty token is a failure too, so a token
            // answered here is never empty.
            if (result.Succeeded && !token.empty())
                answer(token);
            else
                answer(Failure{FailureCodes::Social_Facebook_FailedToGetToken, result.Message});
        });
    });
}

}  // namespace SocialServices
