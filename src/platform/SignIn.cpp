/*
 * Keeps one implementation for each provider; Use fills or replaces a slot, and Of throws while it
 * is empty.
 */
#include "platform/SignIn.h"

#include <array>

namespace {
// Indexed by the Provider value, so a fourth provider needs a larger array.
std::array<std::shared_ptr<SignIn>, 3> Providers;
}

SignIn& SignIn::Of(Provider provider) {
    if (auto& used = Providers[size_t(provider)]) return *used;
    throw std::logic_error("nobody handed over this sign-in service");
}
void SignIn::Use(Provider provider, std::shared_ptr<SignIn> implementation) {
    Providers[size_t(provider)] = std::move(implementation);
}
