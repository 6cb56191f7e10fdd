#pragma once
#include "foundation/Routine.h"

// Work that answers through a callback. Each run calls `start` in its first step, with the function that
// takes the answer, and is pending until it comes. Where the run has ended meanwhile, nobody reads it.
template <class T = void, class F>
RoutineOf<T> Answered(F start) {
    return Routine::Poll([start, answer = std::shared_ptr<ResultOf<T>>()]() mutable -> ResultOf<T> {
        if (!answer) {
            answer = std::make_shared<ResultOf<T>>();
            start([answer](ResultOf<T> result) { *answer = std::move(result); });
        }
        return std::move(*answer);
    });
}
