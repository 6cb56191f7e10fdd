#pragma once
#include "startup/services/SignIn.h"

// Refuses everybody, as a device without an account does, unless "settings.json" has "signIn": true. The
// player of this data folder then is one identity for each provider; its id is also the proof of it.
class LocalSignIn final : public SignIn {
public:
    explicit LocalSignIn(Provider provider);

    void Initialize(Answer<const Result&> answer) override;
    bool IsInitialized() const override { return _isInitialized; }
    void Connect(Answer<const Result&> answer) override;
    void Disconnect() override;
    bool IsConnected() const override { return _isConnected; }
    std::string Name() const override { return _isConnected ? _name : ""; }
    std::string Id() const override { return _isConnected ? _id : ""; }
    std::string AuthCode() const override { return Id(); }
    std::string Token() const override { return Id(); }
    void RequestSignature(Answer<const Result&, const Signature&> answer) override;

private:
    void Save() const;

    std::string _provider;  // its name in files and settings
    bool _isInitialized = false, _isConnected = false;
    std::string _name, _id;
};
