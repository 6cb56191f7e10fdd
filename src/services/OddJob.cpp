/*
 * Leads a row from ButtonBegin through Progress, while OnFrame adds up real time, back to
 * ButtonBegin and OnDone.
 */
#include "services/OddJob.h"

#include "engine/core/Time.h"
#include "presentation/localization/TranslationSystem.h"

COMPONENT(OddJob, Component, Rez, Seconds, LabelPay, Fill, ButtonBegin, Progress, Done, Begin)

void OddJob::OnWake() {
    LabelPay->SetText(TranslationSystem::Instance().FormatString("OddJobs_Pay", {Rez}));
    ShowOnly(ButtonBegin);
}

void OddJob::OnFrame() {
    if (!Progress->IsActive()) return;
    _workedFor += Time::RealDelta();
    Fill->SetFillAmount(std::min(_workedFor / Seconds, 1.f));
    if (_workedFor < Seconds) return;
    // The row is reset before OnDone, so that a listener's ShowAsDone has the last word and is not
    // overwritten.
    _workedFor = 0;
    ShowOnly(ButtonBegin);
    OnDone();
}

void OddJob::ShowOnly(const SceneObject* shown) {
    for (SceneObject* state : {ButtonBegin.Get(), Progress.Get(), Done.Get()}) state->SetActive(state == shown);
}
