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
    std::string scheme;  // "local" means the server inside the program
    std::string host;
    int port = 0;
    std::string serverKey;

    std::string ToString() const { return "Environment type: " + NameOf(type); }
};

// Shared pointers, because a login may still be running while the connection is started again.
using NakamaAuthProviders = std::vector<std::shared_ptr<NakamaAuthProvider>>;

// The connection to the game server: signs the device in, and again whenever the session has ended. Players
// can link an identity to their account, by which they find it again.
class NakamaServer : public Asset, public INakamaCallbacks {
    DESCRIBED_CLASS(NakamaServer, Asset)

public:
    // Replaces the authored address in the whole program: "http://127.0.0.1:7350". Raises a FormatError if it is none.
    static void UseAddress(const std::string& address);

    // If no environment is given, developers' builds use the one of the preference "Environment".
    void StartServer(std::string teskerId = {}, NakamaAuthProviders providers = {},
                     std::optional<NakamaEnvironmentType> environment = NakamaEnvironmentType::Prod);
    void StopServer();
    // Runs once the first login has succeeded or failed; at once if it has already.
    Connection SubscribeOnInitFinishedEvent(std::function<void()> action);

    bool IsInitFinished() const { return _isInitFinished; }
    bool IsUserAuthenticated() const { return _isUserAuthenticated; }
    bool IsOnline() const;       // requests have a chance to succeed
    std::string UserId() const;  // empty without a session
    const std::string& DeviceId() const { return _deviceId; }
    NakamaHttpClient& Client();
    // For requests to another account: if they are refused, this session doesn't end.
    NakamaHttpClient NewClient() const { return MakeClient(nullptr); }
    // Null, with an error in the log, if there is no such environment.
    const NakamaEnvironmentDefinition* GetEnvironment(NakamaEnvironmentType type) const;
    const NakamaEnvironmentDefinition* GetCurrentEnvironment(
        std::optional<NakamaEnvironmentType> environment) const;

    void ReAuthenticate() override;
    // Returns a second client, signed in by the id of this device.
    Task<std::optional<NakamaHttpClient>> AuthenticateDevice();
    // Continues with the account of that session.
    void SwitchAccount(const NakamaSession& session);

    // Forgets the account: the next start creates a new one.
    void ClearUserData();
    static void DEBUG_ClearUserTokens();
    void SetProvidersUnlinked();
    bool IsLinked() const;  // an identity leads to the account, also from other devices

    // Null if the platform has no such provider.
    template <class T>
    std::shared_ptr<T> GetAuthProvider() const {
        for (const auto& provider : _providers) {
            if (auto found = std::dynamic_pointer_cast<T>(provider)) return found;
        }
        return nullptr;
    }
    // Links an identity. True if it then belongs to the account with which the game continues. If it belonged
    // to another one, the handler lets the player choose.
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
    // No answer to earlier requests, and no login under way, changes anything from then on.
    void Disconnect();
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
    int _failures = 0;         // failed logins in a row
    int _refusedSessions = 0;  // sessions in a row that were refused soon after their start
    double _sessionStart = 0;
    bool _isInitFinished = false;
    bool _isUserAuthenticated = false;
};

}  // namespace ombrik
