#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "persistence/NakamaEnvironment.h"
#include "platform/content/Asset.h"
#include "platform/core/Cancellation.h"
#include "platform/core/Event.h"
#include "server_client/NakamaHttpClient.h"

namespace ombrik {

struct NakamaEnvironmentDefinition {
    DESCRIBED_RECORD(NakamaEnvironmentDefinition)
    NakamaEnvironmentType type = NakamaEnvironmentType::Local;
    std::string scheme;  // "local" is the server inside the program
    std::string host;
    int port = 0;
    std::string serverKey;
};

// The connection to the game server: signs the device in, and again whenever the session is over.
class NakamaServer : public Asset, public INakamaCallbacks {
    DESCRIBED_CLASS(NakamaServer, Asset)

public:
    // For the whole program, in place of the authored address: "http://127.0.0.1:7350".
    static void UseAddress(const std::string& address);

    void StartServer();
    void StopServer();
    // Runs once the first login has ended, in success or failure; at once when it has.
    void SubscribeOnInitFinishedEvent(std::function<void()> action);

    bool IsUserAuthenticated() const { return _isUserAuthenticated; }
    bool IsOnline() const;       // requests have a chance
    std::string UserId() const;  // empty without a session
    const std::string& DeviceId() const { return _deviceId; }
    NakamaHttpClient& Client();

    void ReAuthenticate() override;

private:
    void LoadDeviceId();
    NakamaHttpClient NewClient() const;
    Task<> Authenticate(CancellationToken stopped);
    Task<> ReAuthenticateIn(double seconds, CancellationToken stopped);
    void SessionCreated();
    void FinishInit();

    std::vector<NakamaEnvironmentDefinition> environments;

    std::string _deviceId;
    std::unique_ptr<NakamaHttpClient> _client;
    std::vector<std::function<void()>> _initFinished;
    CancellationSource _stopping;
    CancellationSource _retry;
    int _failures = 0;
    bool _isInitFinished = false;
    bool _isUserAuthenticated = false;
};

}  // namespace ombrik
