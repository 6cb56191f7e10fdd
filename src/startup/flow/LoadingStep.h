#pragma once
#include <functional>
#include <memory>
#include <string>

#include "engine/core/Task.h"
#include "foundation/Failure.h"

// One step of the loading flow: it starts work elsewhere, and its task watches that work.
class LoadingStep : public std::enable_shared_from_this<LoadingStep> {
public:
    using ErrorHandler = std::function<void(const Failure&)>;
    static constexpr float NoLimit = -1, UsualLimit = 25;  // seconds of real time

    LoadingStep(bool trackAnalytics, ErrorHandler onError, float timeOut, bool isParallel = false);
    virtual ~LoadingStep() = default;

    bool IsCompleted() const { return _isCompleted; }
    bool HasError() const { return _hasError; }
    float Progress() const { return _progress; }
    bool IsParallel() const { return _isParallel; }  // the next step starts without waiting for this one
    bool IsActive() const { return _isActive; }
    bool HasTimeOut() const { return _timeOut > 0; }

    virtual void Start();
    virtual Task LoadingRoutine() = 0;
    virtual void Update();  // each frame while the flow waits for it
    virtual void Reset();
    virtual std::string GetName() const = 0;

protected:
    void Complete();
    void TriggerError(const Failure& failure);
    virtual void OnTimedOut();
    void SetProgress(float progress) { _progress = progress; }
    void PostponeTimeOut(float seconds) { _timeoutTime += seconds; }

    // For what a request calls later: once the step has failed or belongs to an earlier attempt, nothing is called.
    template <class Argument, class F>
    auto WhileRunning(F call) {
        return [step = weak_from_this(), call](const Argument& argument) {
            auto alive = step.lock();
            if (alive && alive->_isActive && !alive->_hasError) call(argument);
        };
    }
    auto FailWithIt() {
        return WhileRunning<Failure>([this](const Failure& failure) { TriggerError(failure); });
    }

private:
    bool _hasError = false, _isCompleted = false, _isActive = false;
    float _progress = 0;
    bool _isParallel;
    float _timeOut;
    double _timeoutTime = 0;
    bool _trackAnalytics;
    ErrorHandler _onError;
};
