#pragma once
#include "engine/core/Steps.h"
#include "foundation/Result.h"
#include "foundation/RoutineManager.h"
#include "foundation/TimeSpan.h"

// Work that waits for an outcome, such as a request to the backend. A routine is a recipe: building
// and combining it does nothing, and every run begins anew. Whoever asks says what shall follow:
//
//   Backend::Request::Shop::BuyGoodRequest(item)
//       .Match(this, [this](const BuyGoodResponse& bought) { Show(bought.Rewards); },
//                    [this](const Failure& failure) { Explain(failure); })
//       .Run();
//
// `this` owns the two callbacks: once it is gone they are skipped, while the request runs on.
// Functions that have to answer (Map, Chain, While and the like) have no owner: give them values, no
// components. Every function may leave out its arguments.
//
//   RoutineOf<> SignOut() {
//       return Routine::Do(logOut).Then(Routine::While(isSignedIn)).Timeout(5s);
//   }
//
// A new kind of work is a function that is asked once per step until it answers with a success or a
// failure. Each run works with its own copy of it, and so of what it remembers:
//
//   return Routine::Poll([request, reply = std::shared_ptr<Reply>()]() mutable -> ResultOf<Text> {
//       if (!reply) reply = Send(request);
//       return reply->Result;  // pending until it has come
//   });
template <class T = void>
class RoutineOf;
template <class T>
class RoutineRun;
template <class T>
class StartedRoutine;

namespace Routine {

// ---- where routines come from; Poll above all ----
template <class F>
auto Poll(F ask);
const RoutineOf<>& Success();
template <class T>
RoutineOf<T> Success(T value);
template <class T = void>
RoutineOf<T> Failure(::Failure failure);
template <class Action>
RoutineOf<> Do(Action action);
RoutineOf<> Delay(TimeSpan delay);
// Pending while the condition holds, then a success. It may take the number of the call, from 0.
template <class F>
RoutineOf<> While(F condition);
// The outcome of a started one.
template <class T>
RoutineOf<T> Wait(std::shared_ptr<StartedRoutine<T>> started);
// Runs all at once; a success with the last result of each.
template <class T>
RoutineOf<std::vector<ResultOf<T>>> All(std::vector<RoutineOf<T>> routines);
// Runs all at once and takes the outcome of the first that ends.
template <class T>
RoutineOf<T> Any(std::vector<RoutineOf<T>> routines);

// For tasks: `co_await Routine::Yield(started)` goes on once it has ended.
Steps<> Yield(std::shared_ptr<IRoutine> started);

// What a step answers: it wrote no result, it wrote one, it wrote its last one, or there was none left.
enum class Progress { Pending, Given, Last, Ended };

}  // namespace Routine

template <class T>
class [[nodiscard]] RoutineOf {
public:
    using Value = T;

    // The general kind of work: each run copies `step`, a function of (ResultOf<T>& result), and calls it
    // once per step.
    template <class F>
        requires std::is_invocable_r_v<Routine::Progress, F&, ResultOf<T>&>
    explicit RoutineOf(F step);

    // ---- looking on: every result passes unchanged ----
    template <class Owner, class OnSuccess, class OnFailure = std::nullptr_t>
        requires std::is_class_v<Owner>
    RoutineOf Match(Owner* owner, OnSuccess onSuccess, OnFailure onFailure = nullptr) const;
    template <class Owner, class Action>
        requires std::is_class_v<Owner>
    RoutineOf Do(Owner* owner, Action action) const;  // after success and failure
    // For callbacks that live as long as the process.
    template <class OnSuccess, class OnFailure = std::nullptr_t>
    RoutineOf Match(OnSuccess onSuccess, OnFailure onFailure = nullptr) const;
    template <class Action>
    RoutineOf Do(Action action) const;

    // ---- changing the outcome ----
    template <class F>
    auto Map(F map) const;  // a success has another value
    template <class F>
    RoutineOf Recover(F recover) const;  // a failure becomes a success

    // ---- one after the other ----
    template <class F>
    auto Chain(F next) const;  // after a success: the routine that `next` makes of it
    template <class F>
    auto Then(F next) const;  // after the end, however it was: a routine or its maker
    // In real time, whatever the game's time does.
    RoutineOf Delay(TimeSpan delay) const;    // holds the outcome back
    RoutineOf Timeout(TimeSpan limit) const;  // from the first step on

    // ---- again and again ----
    // Conditions take the outcome (the failure) and the number of outcomes before it.
    template <class F>
    RoutineOf RepeatWhile(F condition) const;
    template <class F>
    RoutineOf RetryWhile(F condition) const;  // a success ends it
    RoutineOf Repeat(int count) const;        // so many times more
    RoutineOf Retry(int count) const;

    // The first step comes with the next pass, which may be the present one.
    std::shared_ptr<StartedRoutine<T>> Run(Routine::Updates updates = Routine::Updates::Default) const;
    template <class Owner, class OnSuccess, class OnFailure = std::nullptr_t>
    std::shared_ptr<StartedRoutine<T>> Run(Owner* owner, OnSuccess onSuccess, OnFailure onFailure = nullptr) const {
        return Match(owner, std::move(onSuccess), std::move(onFailure)).Run();
    }

private:
    friend class RoutineRun<T>;
    std::shared_ptr<const typename RoutineRun<T>::Work> _recipe;
};

#include "foundation/RoutineDetail.h"
