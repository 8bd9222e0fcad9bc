#pragma once

#include <memory>
#include <string>

#include "persistence/session/NakamaAuthProvider.h"

namespace ombrik {

DESCRIBED_ENUM(PlayGamesSignInStatus, Success, InternalError, Canceled)

// The platform's part of the login. This base class gives the answers that are set here, and refuses by default.
class PlayGames {
public:
    virtual ~PlayGames() = default;
    virtual bool IsSignedIn() { return IsAuthenticated; }
    virtual Task<PlayGamesSignInStatus> SignIn() { return Task<PlayGamesSignInStatus>::From(Status); }
    // A code with which the game server can ask for the player's identity. It is a secret.
    virtual Task<std::string> RequestServerSideAccess() { return Task<std::string>::From(Code); }

    bool IsAuthenticated = false;
    PlayGamesSignInStatus Status = PlayGamesSignInStatus::InternalError;
    std::string Code;
};

class GooglePlayAuthProvider : public NakamaAuthProvider {
    DESCRIBED_CLASS(GooglePlayAuthProvider, NakamaAuthProvider)

public:
    explicit GooglePlayAuthProvider(Ref<NakamaServer> nakama,
                                    std::shared_ptr<PlayGames> platform = std::make_shared<PlayGames>());

    Task<LinkResult> Link() override;
    Task<bool> Unlink() override;
    Task<std::optional<NakamaHttpClient>> Authenticate() override;

    Task<bool> EnsureLogin();
    Task<std::string> GetServerToken();

private:
    const std::shared_ptr<PlayGames> _platform;
};

}  // namespace ombrik
