#include "services/LocalOfferwall.h"

#include "services/StandIn.h"

void LocalOfferwall::Request(bool) {
    StandIn::Answer("Offerwall.Request", [this](const std::string* failure) {
        if (failure)
            OnRequestFailed(*failure);
        else
            OnAdNotAvailable(Format::Offerwall);
    });
}
