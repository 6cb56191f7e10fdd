#pragma once
#include <functional>
#include <memory>
#include <string>

#include "engine/core/Task.h"
#include "foundation/Failure.h"

// One step of the loading flow, as the flow sees it.
class ILoadingStep {
public:
    virtual ~ILoadingStep() = default;
    virtual bool IsCompleted() const = 0;
    virtual bool HasError() const = 0;
    virtual float Progress() const = 0;   // 0 to 1
    virtual bool IsParallel() const = 0;  // the next step starts without waiting for this one
    virtual bool IsActive() const = 0;
    virtual void Start() = 0;
    virtual Task LoadingRoutine() = 0;
    virtual void Update() = 0;  // each frame while the flow waits for it
    virtual void Reset() = 0;
    virtual std::string GetName() const = 0;
};

// A step starts work elsewhere, and its task watches that work.
class LoadingStep : public ILoadingStep, public std::enable_shared_from_this<LoadingStep> {
public:
    using ErrorHandler = std::function<void(const Failure&)>;
    static constexpr float NoLimit = -1, UsualLimit = 25;  // seconds of real time

    LoadingStep(bool trackAnalytics, ErrorHandler onError, float timeOut, bool isParallel = false);

    bool IsCompleted() const override { return _isCompleted; }
    bool HasError() const override { return _hasError; }
    float Progress() const override { return _progress; }
    bool IsParallel() const override { return _isParallel; }
    bool IsActive() const override { return _isActive; }
    float TimeOut() const { return _timeOut; }  // seconds; NoLimit: none
    bool HasTimeOut() const { return TimeOut() > 0; }

    void Start() override;
    void Update() override;
    void Reset() override;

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
