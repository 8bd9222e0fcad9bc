#pragma once

#include <optional>
#include <string>

#include "platform/core/Event.h"
#include "platform/core/Ref.h"
#include "platform/core/Task.h"
#include "server_client/messages/Profiles.h"

namespace ombrik {

class NakamaServer;

// How other players see this one. A new player gets a name, a picture and the flag of their country.
//
// A change shows at once, and is taken back when the server refuses it.
class PlayerProfileManager : public Object {
    DESCRIBED_CLASS(PlayerProfileManager, Object)

public:
    explicit PlayerProfileManager(Ref<NakamaServer> server);  // asks for the profile

    // None until the server has answered.
    const std::optional<PlayerData>& PlayerProfile() const { return _playerProfile; }
    Event<const std::optional<PlayerData>&> OnProfileLoaded;  // whenever it has changed

    void ReloadProfile();
    // Gives the error, or an empty text.
    Task<std::string> UpdatePlayerProfile(PlayerData newProfile);
    static std::string GenerateDefaultPlayerName();  // "Player_123456"

private:
    Task<> LoadProfile();
    Task<> TryUpdateProfile(PlayerData profile, int updatesBefore);
    Task<std::string> TryUpdateProfileWithRetry(PlayerData profile);
    void Show(std::optional<PlayerData> profile);

    const Ref<NakamaServer> _server;
    std::optional<PlayerData> _playerProfile;
    int _updates = 0;  // on their way to the server
    int _finishedUpdates = 0;
};

}  // namespace ombrik
