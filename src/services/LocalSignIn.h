#pragma once
#include "platform/SignIn.h"

// The player of this data folder is one identity for each provider; its id is also the proof of it. With
// "signIn": false in "settings.json" everybody is refused, as on a device without an account.
class LocalSignIn final : public SignIn {
public:
    explicit LocalSignIn(Provider provider);

    void Initialize(Answer<const Result&> answer) override;
    bool IsInitialized() const override { return _isInitialized; }
    void Connect(Answer<const Result&> answer) override;
    void Disconnect() override;
    bool IsConnected() const override { return _identity.IsConnected; }
    std::string Name() const override { return _identity.IsConnected ? _identity.Name : ""; }
    std::string Id() const override { return _identity.IsConnected ? _identity.Id : ""; }
    std::string AuthCode() const override { return Id(); }
    std::string Token() const override { return Id(); }
    void RequestSignature(Answer<const Result&, const Signature&> answer) override;

    struct Identity {
        std::string Name, Id;
        bool IsConnected = false;
    };

private:
    void Save() const;

    std::string _provider;  // its name in files and settings
    Identity _identity;
    bool _isInitialized = false;
};
