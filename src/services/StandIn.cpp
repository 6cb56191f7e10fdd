/*
 * Delays and shapes the answers of local services. Answer looks up the behaviour of an operation
 * with Of and queues the callback through Later; MakeCalls, joined to the input phase of the loop,
 * runs what is due. Calls and SetByTests are shared by all operations until Reset clears them.
 */
#include "services/StandIn.h"

#include <list>

#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "engine/core/Time.h"
#include "engine/data/Json.h"
#include "engine/data/Preferences.h"
#include "foundation/Engine.h"

RECORD(StandIn::Behaviour, void, (Fail, Key("fail")), (Late, Key("late")), (Silent, Key("silent")), (Lost, Key("lost")))

namespace {

struct Call {
    double Time;
    int64_t Frame;  // asked in this one, so not answered in it
    std::function<void()> Function;
};
std::list<Call> Calls;
std::map<std::string, StandIn::Behaviour, std::less<>> SetByTests;

void MakeCalls() {
    // Calls may add further ones, which wait for another frame, or forget all.
    std::list<Call> due;
    // The successor is taken first, because splice moves the element into due. A call needs both a
    // later frame and its time: asked at 100 with a delay of 8, it runs in the first frame from
    // 108 on.
    for (auto call = Calls.begin(); call != Calls.end();) {
        auto next = std::next(call);
        if (call->Frame < Time::FrameCount() && call->Time <= Time::RealNow()) due.splice(due.end(), Calls, call);
        call = next;
    }
    for (Call& call : due) {
        // An exception from one answer is logged here, so the others that are due still run.
        try {
            call.Function();
        } catch (...) {
            Log::CaughtException("the answer of a service");
        }
    }
}

const bool isJoined = [] {
    Loop::Join(Loop::Phase::Input, 100, MakeCalls);
    return true;
}();

}  // namespace

StandIn::Behaviour StandIn::Of(std::string_view operation) {
    // What a test has set wins over the settings as a whole; the two are not merged. A malformed
    // setting is logged once and counts as the default behaviour.
    auto set = SetByTests.find(operation);
    if (set != SetByTests.end()) return set->second;
    const JsonTree* services = Json::Member(Preferences::Settings(), "services");
    const JsonTree* written = services ? Json::Member(*services, operation) : nullptr;
    try {
        return written ? Json::FromTree<Behaviour>(*written) : Behaviour();
    } catch (const std::runtime_error& error) {
        Log::ErrorOnce("settings.json, {}: {}", operation, error.what());
        return {};
    }
}

void StandIn::Set(std::string_view operation, Behaviour behaviour) {
    SetByTests.insert_or_assign(std::string(operation), std::move(behaviour));
}

void StandIn::Answer(std::string_view operation, std::function<void(const std::string*)> answer) {
    Behaviour behaviour = Of(operation);
    if (behaviour.Silent) return;
    // The message lives in the queued function, so the pointer given to the callback is good only
    // during that call.
    Later(behaviour.Late,
          [fail = std::move(behaviour.Fail), answer = std::move(answer)] { answer(fail ? &*fail : nullptr); });
}

void StandIn::Later(float seconds, std::function<void()> call) {
    Calls.push_back({Time::RealNow() + seconds, Time::FrameCount(), std::move(call)});
}

void StandIn::Reset() {
    Calls.clear();
    SetByTests.clear();
}
