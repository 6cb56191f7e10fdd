#pragma once
#include <memory>
#include <string>
#include <vector>

#include "platform/Answer.h"

// An outside service that vouches for the player.
class SignIn {
public:
    enum class Provider { GooglePlay, GameCenter, Facebook };
    static SignIn& Of(Provider provider);
    static void Use(Provider provider, std::shared_ptr<SignIn> implementation);

    struct Result {
        bool Succeeded = false;
        std::string ErrorCode, Message;
    };
    // Signed by the provider for the backend.
    struct Signature {
        std::string PublicKeyUrl;
        std::vector<uint8_t> Salt, Bytes;
        int64_t Timestamp = 0;
    };

    virtual ~SignIn() = default;
    virtual void Initialize(Answer<const Result&> answer) = 0;
    virtual bool IsInitialized() const = 0;
    virtual void Connect(Answer<const Result&> answer) = 0;  // may ask the player
    virtual void Disconnect() = 0;                           // IsConnected tells when it is done
    virtual bool IsConnected() const = 0;

    // Of the signed-in player, else empty.
    virtual std::string Name() const = 0;
    virtual std::string Id() const = 0;
    // Proofs of his identity for the backend: each provider has one of the three.
    virtual std::string AuthCode() const = 0;                                           // Google Play
    virtual std::string Token() const = 0;                                              // Google Play, Facebook
    virtual void RequestSignature(Answer<const Result&, const Signature&> answer) = 0;  // Game Center
};
