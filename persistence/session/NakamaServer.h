#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "persistence/NakamaEnvironment.h"
#include "persistence/session/AccountMerge.h"
#include "persistence/session/NakamaAuthProvider.h"
#include "persistence/session/NakamaLog.h"
#include "platform/content/Asset.h"
#include "platform/core/Cancellation.h"
#include "platform/core/Event.h"

namespace ombrik {

class NakamaTimer;

struct NakamaEnvironmentDefinition {
    DESCRIBED_RECORD(NakamaEnvironmentDefinition)
    NakamaEnvironmentType type = NakamaEnvironmentType::Local;
    std::string scheme;  // "local" is the server inside the program
    std::string host;
    int port = 0;
    std::string serverKey;

    std::string ToString() const { return "Environment type: " + NameOf(type); }
};

// Shared, because a login may go on while the connection starts anew.
using NakamaAuthProviders = std::vector<std::shared_ptr<NakamaAuthProvider>>;

// The connection to the game server: signs the device in, and again whenever the session is over. The player
// may link an identity of his own to the account, and finds it again with that.
class NakamaServer : public Asset, public INakamaCallbacks {
    DESCRIBED_CLASS(NakamaServer, Asset)

public:
    // For the whole program, in place of the authored address: "http://127.0.0.1:7350".
    static void UseAddress(const std::string& address);

    // Without an environment, the preference "Environment" chooses it in developers' builds.
    void StartServer(std::string teskerId = {}, NakamaAuthProviders providers = {},
                     std::optional<NakamaEnvironmentType> environment = NakamaEnvironmentType::Prod);
    void StopServer();
    // Runs once the first login has ended, in success or failure; at once when it has.
    Connection SubscribeOnInitFinishedEvent(std::function<void()> action);

    bool IsInitFinished() const { return _isInitFinished; }
    bool IsUserAuthenticated() const { return _isUserAuthenticated; }
    bool IsOnline() const;       // requests have a chance
    std::string UserId() const;  // empty without a session
    const std::string& DeviceId() const { return _deviceId; }
    NakamaHttpClient& Client();
    // For another account: its refused requests don't end this session.
    NakamaHttpClient NewClient() const { return MakeClient(nullptr); }
    // None, with an error in the log, when there is no such environment.
    const NakamaEnvironmentDefinition* GetEnvironment(NakamaEnvironmentType type) const;
    const NakamaEnvironmentDefinition* GetCurrentEnvironment(
        std::optional<NakamaEnvironmentType> environment) const;

    void ReAuthenticate() override;
    // A second client, signed in as this device.
    Task<std::optional<NakamaHttpClient>> AuthenticateDevice();
    // Goes on with the account of that session.
    void SwitchAccount(const NakamaSession& session);

    // The next start begins with a new account.
    void ClearUserData();
    static void DEBUG_ClearUserTokens();
    void SetProvidersUnlinked();

    // Null when the platform doesn't have it.
    template <class T>
    std::shared_ptr<T> GetAuthProvider() const {
        for (const auto& provider : _providers) {
            if (auto found = std::dynamic_pointer_cast<T>(provider)) return found;
        }
        return nullptr;
    }
    // True when the identity belongs to the account with which the game goes on. If it belongs to another
    // one, the handler lets the player choose.
    template <class T>
    Task<bool> LinkProvider(std::shared_ptr<INakamaAccountMergeHandler> mergeHandler) {
        return ombrik::LinkProvider(this, GetAuthProvider<T>(), std::move(mergeHandler),
                                    T::StaticType().Name());
    }
    template <class T>
    Task<bool> UnlinkProvider() {
        return ombrik::UnlinkProvider(GetAuthProvider<T>(), T::StaticType().Name());
    }

    Event<> OnUserAuthenticated;
    Event<AccountMergeOption> OnAccountMerged;
    Ref<NakamaTimer> Timer;

private:
    void Init();
    void LoadDeviceId();
    NakamaHttpClient MakeClient(Ref<INakamaCallbacks> callbacks) const;
    Task<> LogInDevice(NakamaHttpClient client);
    Task<> Authenticate(CancellationToken stopped);
    void SessionCreated();
    void PlanNextLogin();
    Task<> AskForTime(NakamaHttpClient client, CancellationToken stopped);
    void FinishInit();
    void LogInAgain();

    std::vector<NakamaEnvironmentDefinition> environments;
    NakamaLogLevel logLevel = NakamaLogLevel::Error;

    std::string _teskerId;
    std::string _deviceId;
    NakamaAuthProviders _providers;
    std::optional<NakamaEnvironmentType> _environment;
    std::unique_ptr<NakamaHttpClient> _client;
    Event<> _initFinished;
    CancellationSource _stopping;
    int _failures = 0;         // logins in a row
    int _refusedSessions = 0;  // in a row, soon after they began
    double _sessionStart = 0;
    bool _isInitFinished = false;
    bool _isUserAuthenticated = false;
};

}  // namespace ombrik
