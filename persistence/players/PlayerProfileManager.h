#pragma once

#include <optional>
#include <string>

#include "platform/core/Event.h"
#include "platform/core/Ref.h"
#include "platform/core/Task.h"
#include "server_client/messages/Profiles.h"

namespace ombrik {

class NakamaServer;

// The player's public profile. A new player gets a name, a picture and the flag of his country.
//
// A change is shown at once. If the server refuses it, the profile is again the latest one that the server has taken.
class PlayerProfileManager : public Object {
    DESCRIBED_CLASS(PlayerProfileManager, Object)

public:
    explicit PlayerProfileManager(Ref<NakamaServer> server);  // asks the server for the profile

    // Empty until the server has answered.
    const std::optional<PlayerData>& PlayerProfile() const { return _playerProfile; }
    Event<const std::optional<PlayerData>&> OnProfileLoaded;  // raised at each change

    void ReloadProfile();
    void ForgetProfile();  // the player has left the account
    // Returns the error, or an empty text.
    Task<std::string> UpdatePlayerProfile(PlayerData newProfile);
    static std::string GenerateDefaultPlayerName();  // "Player_123456"

private:
    Task<> LoadProfile();
    Task<> TryUpdateProfile(PlayerData profile, int updatesBefore);
    Task<std::string> TryUpdateProfileWithRetry(PlayerData profile, std::string user);
    void Show(std::optional<PlayerData> profile);

    bool IsUpdating() const { return _finishedUpdates != _startedUpdates; }

    const Ref<NakamaServer> _server;
    std::optional<PlayerData> _playerProfile;
    std::optional<PlayerData> _takenProfile;  // by the server
    int _takenUpdate = 0;                     // the number of the update that brought it there
    int _latestQuestion = 0;                  // for the profile: only this one is repeated
    int _startedUpdates = 0;
    int _finishedUpdates = 0;
};

}  // namespace ombrik
