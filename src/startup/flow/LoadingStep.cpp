/*
 * Keeps the state that the loading steps share and enforces their time limit. Start sets a
 * deadline in real time. Update checks it until the step completes or fails, and TriggerError
 * passes a failure to analytics and then to the flow's handler.
 */
#include "startup/flow/LoadingStep.h"

#include "engine/core/Registry.h"
#include "engine/core/Time.h"
#include "startup/analytics/GameAnalytics.h"

LoadingStep::LoadingStep(bool trackAnalytics, ErrorHandler onError, float timeOut, bool isParallel)
    : _isParallel(isParallel), _timeOut(timeOut), _trackAnalytics(trackAnalytics), _onError(std::move(onError)) {}

void LoadingStep::Start() {
    if (_trackAnalytics) GameAnalytics::LoadingStep(GetName());
    _timeoutTime = Time::RealNow() + TimeOut();
    _isActive = true;
}

void LoadingStep::Update() {
    bool isWaiting = _isActive && !_hasError && !_isCompleted;
    // With UsualLimit, a step started at second 100 times out at 125 unless postponed; NoLimit is
    // negative, so HasTimeOut is false.
    if (isWaiting && HasTimeOut() && Time::RealNow() >= _timeoutTime) OnTimedOut();
}

void LoadingStep::OnTimedOut() {
    TriggerError({FailureCodes::LoadingStepTimeout, fmt::format("{} Timed Out: {}", GetName(), int(TimeOut()))});
}

void LoadingStep::Reset() {
    _isCompleted = _isActive = _hasError = false;
    _progress = 0;
}

void LoadingStep::Complete() {
    _progress = 1;
    _isCompleted = true;
}

void LoadingStep::TriggerError(const Failure& failure) {
    GameAnalytics::LoadingStepError(GetName(), NameOf(failure.Code), failure.Message);
    // Set before the handler is called, so that WhileRunning already drops late answers.
    _hasError = true;
    if (_onError) _onError(failure);
}
