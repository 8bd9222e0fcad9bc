#pragma once

#include <functional>
#include <memory>
#include <string>

#include "persistence/session/NakamaAuthProvider.h"

namespace ombrik {

DESCRIBED_ENUM(AppleSignInStatus, Success, Failure, Canceled)
DESCRIBED_ENUM(AppleCredentialState, Revoked, Authorized, NotFound, Transferred)
DESCRIBED_ENUM(AppleErrorCode, Unknown = 1000, Canceled, InvalidResponse, NotHandled, Failed)

class AppleError : public Error {
public:
    AppleError(AppleErrorCode code, const std::string& text) : Error(text), Code(code) {}
    AppleErrorCode Code;
};

struct AppleCredential {
    std::string User;
    std::string IdentityToken;  // a secret
    bool IsAppleId = true;      // only an Apple id has the two members above
};

// The platform's part of the login. This base class gives the answers that are set here, and isn't supported by default.
class AppleSignIn {
public:
    virtual ~AppleSignIn() = default;
    virtual bool IsSupported() const { return Credential != nullptr; }
    virtual void Update() {}  // called in every frame; answers may arrive in it
    // These fail with an AppleError.
    virtual Task<AppleCredentialState> GetCredentialState(std::string userId) {
        return Task<AppleCredentialState>::From(State);
    }
    virtual Task<AppleCredential> QuickLogin() { return LoginWithAppleId(); }
    virtual Task<AppleCredential> LoginWithAppleId() { return Credential(); }

    std::function<void(const std::string& text)> CredentialsRevoked;

    AppleCredentialState State = AppleCredentialState::Authorized;
    std::function<Task<AppleCredential>()> Credential;
};

// Links the account with an Apple id, and logs in with that.
class AppleAuthProvider : public NakamaAuthProvider {
    DESCRIBED_CLASS(AppleAuthProvider, NakamaAuthProvider)

public:
    explicit AppleAuthProvider(Ref<NakamaServer> nakama,
                               std::shared_ptr<AppleSignIn> platform = std::make_shared<AppleSignIn>());
    ~AppleAuthProvider() override;

    void Init() override;
    Task<LinkResult> Link() override;
    Task<bool> Unlink() override;
    Task<std::optional<NakamaHttpClient>> Authenticate() override;

    // Only asks the player if there is no other way.
    Task<AppleSignInStatus> EnsureLogin();
    Task<AppleSignInStatus> CheckLoginState();
    Task<AppleSignInStatus> AttemptQuickLogin();
    Task<AppleSignInStatus> SignInWithApple();
    Task<bool> CheckCredentialStatusForUserId(std::string userId);
    void SetCredential(const AppleCredential& credential);

private:
    void OnUpdate() { _platform->Update(); }
    Task<AppleSignInStatus> Take(Task<AppleCredential> login, std::string failure);

    const std::shared_ptr<AppleSignIn> _platform;
};

}  // namespace ombrik
