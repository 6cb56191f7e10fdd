#include "services/LocalSignIn.h"

#include <filesystem>

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/data/Digest.h"
#include "engine/data/Files.h"
#include "engine/data/Json.h"
#include "engine/data/Preferences.h"
#include "foundation/Engine.h"
#include "services/StandIn.h"

namespace {

const char* const FileName = "identities.json";
const char* const Names[] = {"GooglePlay", "GameCenter", "Facebook"};

JsonTree ReadIdentities() {
    std::optional<std::string> text = Files::Read(FileName);
    try {
        if (text) return Json::Parse(*text, FileName);
    } catch (const std::runtime_error& error) {
        Log::Error("{}", error.what());
        Files::SetAside(FileName);
    }
    return JsonTree::object();
}

SignIn::Result ResultOf(const std::string* failure) {
    return failure ? SignIn::Result{false, "1", *failure} : SignIn::Result{true};
}

}  // namespace

LocalSignIn::LocalSignIn(Provider provider) : _provider(Names[size_t(provider)]) {
    JsonTree identities = ReadIdentities();
    const JsonTree* identity = Json::Member(identities, _provider);
    if (!identity) return;
    _name = Json::Text(*identity, "name");
    _id = Json::Text(*identity, "id");
    _isConnected = Json::Flag(*identity, "isConnected");
}

void LocalSignIn::Save() const {
    JsonTree identities = ReadIdentities();
    identities[_provider] = {{"name", _name}, {"id", _id}, {"isConnected", _isConnected}};
    Files::Write(FileName, Json::Write(identities, true));
}

void LocalSignIn::Initialize(Answer<const Result&> answer) {
    if (_provider == "GameCenter") return Connect(answer);  // it signs the player in as it starts
    StandIn::Answer(_provider + ".Initialize", [this, answer](const std::string* failure) {
        _isInitialized = !failure;
        answer(ResultOf(failure));
    });
}

void LocalSignIn::Connect(Answer<const Result&> answer) {
    StandIn::Answer(_provider + ".Connect", [this, answer](const std::string* failure) {
        static const std::string noAccount = "no account on this device";
        if (!failure && !Json::Flag(Preferences::Settings(), "signIn")) failure = &noAccount;
        if (!failure) {
            if (_id.empty()) {
                _id = NewIdentifier();
                _name = std::filesystem::path(Files::DataFolder()).filename();
            }
            _isInitialized = _isConnected = true;
            Save();
        }
        answer(ResultOf(failure));
    });
}

void LocalSignIn::Disconnect() {
    StandIn::Answer(_provider + ".Disconnect", [this](const std::string* failure) {
        if (failure || !_isConnected) return;
        _isConnected = false;
        Save();
    });
}

void LocalSignIn::RequestSignature(Answer<const Result&, const Signature&> answer) {
    StandIn::Answer(_provider + ".RequestSignature", [this, answer](const std::string* failure) {
        static const std::string nobody = "nobody is signed in";
        if (!failure && !_isConnected) failure = &nobody;
        Signature signature;
        if (!failure) signature = {"local", SecureRandomBytes(8), {_id.begin(), _id.end()}, Clock::Utc().Ticks / DateTime::TicksPerMillisecond};
        answer(ResultOf(failure), signature);
    });
}
