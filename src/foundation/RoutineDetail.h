// How routines do what Routine.h promises. Nobody else includes this file.
#pragma once
#include "engine/core/FrameTimes.h"
#include "engine/core/Steps.h"
#include "engine/core/Time.h"

// One run of a routine. A copy of it has not begun, so that copying a step function, with the runs it
// holds, gives a fresh one.
template <class T>
class RoutineRun {
public:
    // The step function with its type erased. As the recipe it is const and only ever copied; as
    // the work it is stepped, and its captured state changes.
    struct Work {
        virtual ~Work() = default;
        virtual Routine::Progress Next(ResultOf<T>& result) = 0;
        virtual std::unique_ptr<Work> Copy() const = 0;
    };

    // An empty run, with neither recipe nor work, ends at its first step. Chain and Then hold one
    // until their second routine is known.
    RoutineRun() = default;
    RoutineRun(const RoutineOf<T>& routine) : _recipe(routine._recipe) {}
    // Leaves `_work` behind. With no move constructor declared, moving a step function also comes
    // through here, so a run has to be in its place before its first step, which uses up the
    // recipe; after that a copy would end at once.
    RoutineRun(const RoutineRun& other) : _recipe(other._recipe) {}
    RoutineRun& operator=(RoutineRun&& other) = default;

    // One step. It answers Pending, Given with a success or failure, or Ended; the end comes one step
    // after the last result. What `result` holds while pending means nothing.
    Routine::Progress Next(ResultOf<T>& result) {
        if (!_work && !Begin()) return Routine::Progress::Ended;
        Routine::Progress progress = _work->Next(result);
        return progress < Routine::Progress::Last ? progress : End(progress, result);
    }
    void Close() {
        _recipe.reset();
        _work.reset();
    }

private:
    // Apart from Next, which is small enough to be inlined without them.
    [[gnu::noinline]] bool Begin() {
        if (_recipe) _work = std::exchange(_recipe, nullptr)->Copy();
        return _work != nullptr;
    }
    // Turns a Last into Given now and Ended at the next call, so the step functions below never
    // see Last from a source. A Last without a resolved result becomes Pending, which lets a
    // routine end without an outcome.
    [[gnu::noinline]] Routine::Progress End(Routine::Progress progress, const ResultOf<T>& result) {
        Close();
        if (progress == Routine::Progress::Ended) return progress;
        return result.IsResolved() ? Routine::Progress::Given : Routine::Progress::Pending;
    }

    std::shared_ptr<const Work> _recipe;  // until it begins
    std::unique_ptr<Work> _work;          // until it ends
};

template <class T>
class StartedRoutine final : public IRoutine {
public:
    StartedRoutine(const RoutineOf<T>& routine, Routine::Updates updates) : IRoutine(updates), _run(routine) {}
    const ResultOf<T>& Result() const { return _result; }  // of the newest step

private:
    bool Next() override {
        Routine::Progress progress = _run.Next(_result);
        // A pending step may have left a result behind, as RepeatWhile does with those it repeats
        // after; Result() must not show it.
        if (progress == Routine::Progress::Pending && _result.IsResolved()) _result = {};
        return progress != Routine::Progress::Ended;
    }
    void Close() override { _run.Close(); }

    RoutineRun<T> _run;
    ResultOf<T> _result;
};

template <class T>
template <class F>
    requires std::is_invocable_r_v<Routine::Progress, F&, ResultOf<T>&>
RoutineOf<T>::RoutineOf(F step) {
    struct Steps : RoutineRun<T>::Work {
        explicit Steps(F f) : Function(std::move(f)) {}
        Routine::Progress Next(ResultOf<T>& result) override { return Function(result); }
        // Copies the captures as they were when the routine was made, since the recipe's own
        // function is never called. Two runs of the same Repeat(2) therefore both count from 0.
        std::unique_ptr<typename RoutineRun<T>::Work> Copy() const override {
            return std::make_unique<Steps>(Function);
        }
        F Function;
    };
    _recipe.reset(static_cast<const typename RoutineRun<T>::Work*>(new Steps(std::move(step))));
}

template <class T>
std::shared_ptr<StartedRoutine<T>> RoutineOf<T>::Run(Routine::Updates updates) const {
    auto started = std::make_shared<StartedRoutine<T>>(*this, updates);
    RoutineManager::Start(started);
    return started;
}

// ---- looking on ----

template <class T>
template <class Action>
RoutineOf<T> RoutineOf<T>::Do(Action action) const {
    return RoutineOf([source = RoutineRun<T>(*this), action](ResultOf<T>& result) mutable {
        Routine::Progress progress = source.Next(result);
        // Failures reach the action as well, and it is called before the result goes on to whoever
        // steps this run.
        if (progress == Routine::Progress::Given) Callback::Call(action, std::as_const(result));
        return progress;
    });
}

template <class T>
template <class Owner, class Action>
    requires std::is_class_v<Owner>
RoutineOf<T> RoutineOf<T>::Do(Owner* owner, Action action) const {
    return Do([owner = Ref<Owner>(owner), action](const ResultOf<T>& result) mutable {
        // Without its owner the action is skipped, but the routine runs on and its results still
        // pass.
        if (!owner) return;
        FrameTimes::Share share(owner->Class());
        Callback::Call(action, result);
    });
}

template <class T>
template <class OnSuccess, class OnFailure>
RoutineOf<T> RoutineOf<T>::Match(OnSuccess onSuccess, OnFailure onFailure) const {
    return Do([onSuccess, onFailure](const ResultOf<T>& result) mutable { result.Match(onSuccess, onFailure); });
}

template <class T>
template <class Owner, class OnSuccess, class OnFailure>
    requires std::is_class_v<Owner>
RoutineOf<T> RoutineOf<T>::Match(Owner* owner, OnSuccess onSuccess, OnFailure onFailure) const {
    return Do(owner, [onSuccess, onFailure](const ResultOf<T>& result) mutable { result.Match(onSuccess, onFailure); });
}

// ---- changing the outcome ----

template <class T>
template <class F>
auto RoutineOf<T>::Map(F map) const {
    using Mapped = Callback::Answer<F, const typename ResultOf<T>::Value&>;
    return RoutineOf<Mapped>([source = RoutineRun<T>(*this), map](ResultOf<Mapped>& result) mutable {
        ResultOf<T> original;
        Routine::Progress progress = source.Next(original);
        if (progress == Routine::Progress::Given) result = original.Map(map);
        return progress;
    });
}

template <class T>
template <class F>
RoutineOf<T> RoutineOf<T>::Recover(F recover) const {
    return RoutineOf([source = RoutineRun<T>(*this), recover](ResultOf<T>& result) mutable {
        Routine::Progress progress = source.Next(result);
        if (progress == Routine::Progress::Given && result.IsFailure()) result = result.Recover(recover);
        return progress;
    });
}

// ---- one after the other ----

template <class T>
template <class F>
auto RoutineOf<T>::Chain(F next) const {
    using Next = Callback::Answer<F, const typename ResultOf<T>::Value&>;
    using Value = typename Next::Value;
    // Steps the first routine until its first success, then only the one that `next` makes from
    // that value. Later results of the first are never asked for.
    return Next([first = RoutineRun<T>(*this), next, second = RoutineRun<Value>(),
                 isSecond = false](ResultOf<Value>& result) mutable {
        if (!isSecond) {
            ResultOf<T> given;
            Routine::Progress progress = first.Next(given);
            if (progress != Routine::Progress::Given) return progress;
            if (given.IsFailure()) {
                // A failure goes on without a call of `next`. The first routine keeps being
                // stepped, so a later result of it may still succeed.
                result = given.AsFailure();
                return progress;
            }
            isSecond = true;
            given.Match([&](const auto& value) { second = Callback::Call(next, value); });
        }
        return second.Next(result);
    });
}

template <class T>
template <class F>
auto RoutineOf<T>::Then(F next) const {
    if constexpr (requires { next(); }) {
        using Next = std::decay_t<decltype(next())>;
        using Value = typename Next::Value;
        return Next([first = RoutineRun<T>(*this), next, second = RoutineRun<Value>(),
                     isSecond = false](ResultOf<Value>& result) mutable {
            if (!isSecond) {
                ResultOf<T> ignored;
                // Every result of the first is dropped, failures included; only its end counts.
                // After Success() the first step is Pending, and the second sees the end and
                // already steps the next routine.
                if (first.Next(ignored) != Routine::Progress::Ended) return Routine::Progress::Pending;
                isSecond = true;
                second = next();
            }
            return second.Next(result);
        });
    } else {
        return Then([next] { return next; });
    }
}

template <class T>
RoutineOf<T> RoutineOf<T>::Delay(TimeSpan delay) const {
    // Only the first result is waited for, and it is given as the last. The watch starts when it
    // arrives and also marks that `held` is filled: with 2s, a result at second 3 goes out at the
    // first step from second 5 on, and the source is not stepped meanwhile.
    return RoutineOf(
        [source = RoutineRun<T>(*this), delay, held = ResultOf<T>(), watch = Stopwatch()](ResultOf<T>& result) mutable {
            if (!watch.IsRunning()) {
                Routine::Progress progress = source.Next(held);
                if (progress != Routine::Progress::Given) return progress;
                watch.Start();
            }
            if (watch.ElapsedTicks() < delay.count()) return Routine::Progress::Pending;
            result = std::move(held);
            return Routine::Progress::Last;
        });
}

template <class T>
RoutineOf<T> RoutineOf<T>::Timeout(TimeSpan limit) const {
    return RoutineOf([source = RoutineRun<T>(*this), limit, watch = Stopwatch()](ResultOf<T>& result) mutable {
        // Time counts from the first step, not from the making of the routine.
        if (!watch.IsRunning()) watch.Start();
        Routine::Progress progress = source.Next(result);
        // Checked after the source's step, so a source that ends now ends without the failure.
        // With 5s, results at seconds 1 and 3 pass, and from second 5 on a given or pending step
        // becomes the failure.
        if (progress == Routine::Progress::Ended || watch.ElapsedTicks() < limit.count()) return progress;
        result = Failure{FailureCodes::Timeout, "Routine took more than " + ToText(limit) + " to execute."};
        return Routine::Progress::Last;
    });
}

// ---- again and again ----

template <class T>
template <class F>
RoutineOf<T> RoutineOf<T>::RepeatWhile(F condition) const {
    return RoutineOf([routine = *this, source = RoutineRun<T>(*this), condition, outcomes = 0,
                      isEmpty = true](ResultOf<T>& result) mutable {
        Routine::Progress progress;
        // A run that ended is replaced and its successor stepped at once. `isEmpty` tells whether
        // the present run ended at its very first step.
        while ((progress = source.Next(result)) == Routine::Progress::Ended) {
            if (isEmpty) return progress;  // or it would begin again for ever
            source = routine;
            isEmpty = true;
        }
        isEmpty = false;
        if (progress == Routine::Progress::Pending) return progress;
        // Asked about each result, not each run, with a count from 0 that goes on across runs. A
        // yes hides the result behind Pending; a no makes it the last, even if the source had
        // more.
        bool again = Callback::Call(condition, std::as_const(result), outcomes++);
        return again ? Routine::Progress::Pending : Routine::Progress::Last;
    });
}

template <class T>
template <class F>
RoutineOf<T> RoutineOf<T>::RetryWhile(F condition) const {
    return RepeatWhile([condition](const ResultOf<T>& result, int outcomes) mutable {
        return result.IsFailure() && Callback::Call(condition, result.AsFailure(), outcomes);
    });
}

template <class T>
RoutineOf<T> RoutineOf<T>::Repeat(int count) const {
    // Outcomes count from 0, so Repeat(2) hides two results and gives the third; 0 or less gives
    // the first.
    return RepeatWhile([count](const ResultOf<T>&, int outcomes) { return outcomes < count; });
}
template <class T>
RoutineOf<T> RoutineOf<T>::Retry(int count) const {
    // Retry(2) allows two further results after a failed first one; the third is given even if it
    // is a failure.
    return RetryWhile([count](const Failure&, int outcomes) { return outcomes < count; });
}

// ---- sources and groups ----

namespace Routine {

template <class F>
auto Poll(F ask) {
    using Value = typename std::decay_t<decltype(ask())>::Type;
    return RoutineOf<Value>([ask](ResultOf<Value>& result) mutable {
        result = ask();
        return result.IsResolved() ? Progress::Last : Progress::Pending;
    });
}

template <class T>
RoutineOf<T> Success(T value) {
    return Poll([value] { return ResultOf<T>(value); });
}
template <class T>
RoutineOf<T> Failure(::Failure failure) {
    return Poll([failure] { return ResultOf<T>(failure); });
}

template <class Action>
RoutineOf<> Do(Action action) {
    return Success().Do(action);
}

template <class F>
RoutineOf<> While(F condition) {
    return RoutineOf<>([condition, calls = 0](ResultOf<>& result) mutable {
        // A condition true for calls 0, 1 and 2 makes three pending steps and a success at the
        // fourth.
        if (Callback::Call(condition, calls++)) return Progress::Pending;
        result = Result::Success();
        return Progress::Last;
    });
}

template <class T>
RoutineOf<T> Wait(std::shared_ptr<StartedRoutine<T>> started) {
    return RoutineOf<T>([started](ResultOf<T>& result) {
        if (!started->IsResolved()) return Progress::Pending;
        // Copied, not moved, as others may hold the same started routine. If that ended without a
        // result, so does this wait.
        result = started->Result();
        return Progress::Last;
    });
}

// A run among others, with its last result.
template <class T>
struct Member {
    explicit Member(const RoutineOf<T>& routine) : Run(routine) {}
    bool Next() {
        Progress progress = Run.Next(Last);
        if (progress == Progress::Pending) Last = {};
        return progress != Progress::Ended;
    }
    RoutineRun<T> Run;
    ResultOf<T> Last;
};

template <class T>
RoutineOf<std::vector<ResultOf<T>>> All(std::vector<RoutineOf<T>> routines) {
    std::vector<Member<T>> members(routines.begin(), routines.end());
    return RoutineOf<std::vector<ResultOf<T>>>([members, haveEnded = false](auto& result) mutable {
        // One step after all have ended, with the outcomes in the order of the list. For an empty
        // list that is the second step, which gives an empty vector.
        if (haveEnded) {
            std::vector<ResultOf<T>> outcomes;
            for (Member<T>& member : members) outcomes.push_back(std::move(member.Last));
            result = std::move(outcomes);
            return Progress::Last;
        }
        haveEnded = true;
        // No short circuit here: every member is stepped each time. One that has ended answers
        // Ended again and keeps its `Last`.
        for (Member<T>& member : members) haveEnded &= !member.Next();
        return Progress::Pending;
    });
}

template <class T>
RoutineOf<T> Any(std::vector<RoutineOf<T>> routines) {
    std::vector<Member<T>> members(routines.begin(), routines.end());
    return RoutineOf<T>([members](ResultOf<T>& result) mutable {
        for (Member<T>& member : members) {
            // Goes by the first end, not the first result, and a failure counts too. With several
            // in one step the earliest in the list wins, and those after it are not stepped.
            if (member.Next()) continue;
            result = std::move(member.Last);
            return Progress::Last;
        }
        // With no members this Last carries no result, so the run shows Pending once and then
        // ends.
        return members.empty() ? Progress::Last : Progress::Pending;
    });
}

}  // namespace Routine
