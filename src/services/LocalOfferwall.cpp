/*
 * Offers a page of odd jobs as the offerwall and pays for them through the local backend. Start
 * must name the player before StartAd runs, because payments and the check for jobs already paid
 * today use that name.
 */
#include "services/LocalOfferwall.h"

#include "services/OddJob.h"
#include "services/ServicePanel.h"
#include "services/StandIn.h"
#include "services/backend/LocalBackend.h"

void LocalOfferwall::Start(const std::string&, const std::string& player, const std::string&) { _player = player; }

void LocalOfferwall::Request(bool) {
    StandIn::Answer("Offerwall.Request", [this](const std::string* failure) {
        if (failure)
            OnRequestFailed(*failure);
        else
            OnAdAvailable(Ad{Format::Offerwall, ++_adsOffered});
    });
}

void LocalOfferwall::StartAd(const Ad& ad) {
    StandIn::Answer("Offerwall.Show", [this, ad](const std::string* failure) {
        OnAdStarted(ad);
        auto* backend = dynamic_cast<LocalBackend*>(&BackendClient::Current());
        // The start is reported before this error, so listeners get both events in order.
        if (failure || !backend)
            return OnAdFinished(Result{ad.Kind, Result::Outcome::Error, failure ? *failure : "nobody would pay"});

        ServicePanel* page = ServicePanel::ShowOddJobs([this, ad] { OnAdFinished(Result{ad.Kind}); });
        if (!page) return;  // told as finished already
        for (OddJob* job : page->Node().GetAllInChildren<OddJob>()) {
            if (backend->TheServer().HasPaidOfferToday(_player, job->Id())) job->ShowAsDone();
            // The player is copied, so a later Start does not change who is paid from this page.
            // If payment throws, the job is not marked as done.
            job->OnDone.Add(job, [=, player = _player] {
                backend->TheServer().PayOffer(player, job->Id(), job->Rez);  // throws when the wage cannot be stored
                job->ShowAsDone();
            });
        }
    });
}
