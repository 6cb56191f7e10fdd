/*
 * Simulates signing in with one identity for each provider, all kept in one file. The constructor
 * reads its own entry, and Connect fills it on the first success and marks it connected.
 * Disconnect clears just that mark, so the same Id returns at the next Connect.
 */
#include "services/LocalSignIn.h"

#include <filesystem>

#include "engine/core/Time.h"
#include "engine/data/Digest.h"
#include "engine/data/KeptRecord.h"
#include "engine/data/Preferences.h"
#include "foundation/Engine.h"
#include "services/StandIn.h"

RECORD(LocalSignIn::Identity, void, Name, Id, IsConnected)

namespace {

const char* const IdentityFile = "identities.json";
// Indexed by the value of Provider, so the order must match it. The names are also keys in the
// file: a changed name would no longer find its kept identity.
const char* const Names[] = {"GooglePlay", "GameCenter", "Facebook"};

using Identities = OrderedMap<std::string, LocalSignIn::Identity>;  // by provider

SignIn::Result OutcomeOf(const std::string* failure) {
    return failure ? SignIn::Result{false, "1", *failure} : SignIn::Result{true};
}

}  // namespace

LocalSignIn::LocalSignIn(Provider provider)
    : _provider(Names[size_t(provider)]), _identity(ReadKept<Identities>(IdentityFile).ValueOr(_provider, {})) {}

void LocalSignIn::Save() const {
    // The other providers have entries in this file, so it is read first; writing this one alone
    // would drop them.
    Identities identities = ReadKept<Identities>(IdentityFile);
    identities[_provider] = _identity;
    Keep(IdentityFile, identities);
}

void LocalSignIn::Initialize(Answer<const Result&> answer) {
    if (_provider == "GameCenter") return Connect(answer);  // it signs the player in as it starts
    StandIn::Answer(_provider + ".Initialize", [this, answer](const std::string* failure) {
        _isInitialized = !failure;
        answer(OutcomeOf(failure));
    });
}

void LocalSignIn::Connect(Answer<const Result&> answer) {
    StandIn::Answer(_provider + ".Connect", [this, answer](const std::string* failure) {
        // Static, because failure points to it until the answer is given.
        static const std::string noAccount = "no account on this device";
        // With "signIn" set to false in the settings, connecting fails even when no failure is set
        // for the service; without the setting it counts as true.
        if (!failure && !Json::Flag(Preferences::Settings(), "signIn", true)) failure = &noAccount;
        if (!failure) {
            if (_identity.Id.empty()) {
                _identity.Id = NewIdentifier();
                // The last part of the data folder becomes the name: a folder ending in
                // "players/anna" gives "anna".
                _identity.Name = std::filesystem::path(Files::DataFolder()).filename();
            }
            _isInitialized = _identity.IsConnected = true;
            Save();
        }
        answer(OutcomeOf(failure));
    });
}

void LocalSignIn::Disconnect() {
    StandIn::Answer(_provider + ".Disconnect", [this](const std::string* failure) {
        if (failure || !_identity.IsConnected) return;
        _identity.IsConnected = false;
        Save();
    });
}

void LocalSignIn::RequestSignature(Answer<const Result&, const Signature&> answer) {
    StandIn::Answer(_provider + ".RequestSignature", [this, answer](const std::string* failure) {
        static const std::string nobody = "nobody is signed in";
        if (!failure && !_identity.IsConnected) failure = &nobody;
        Signature signature;
        int64_t now = (Clock::Utc().Ticks - DateTime::EpochTicks) / DateTime::TicksPerMillisecond;
        // On failure the signature stays empty but is still handed over, so the receiver has to
        // look at the result first.
        if (!failure) signature = {"local", SecureRandomBytes(8), {_identity.Id.begin(), _identity.Id.end()}, now};
        answer(OutcomeOf(failure), signature);
    });
}
