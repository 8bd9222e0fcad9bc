#include "persistence/session/NakamaServer.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <utility>

#include "common/TrustedTime.h"
#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"
#include "platform/system/Build.h"
#include "platform/system/Device.h"
#include "platform/system/Preferences.h"
#include "platform/system/ProtectedStore.h"
#include "server_client/messages/Authentication.h"

namespace ombrik {

DESCRIBE(NakamaEnvironmentDefinition, type, scheme, host, port, serverKey)
DESCRIBE(NakamaServer, environments)

namespace {

constexpr const char* loginStateKey = "nakama.login_state";
constexpr const char* tokenKey = "nakama.token";
constexpr int timeoutInSeconds = 15;
constexpr float InitialSecondsToWait = 2;
constexpr float MaxSecondsToWait = 120;

struct NakamaLoginState {
    DESCRIBED_RECORD(NakamaLoginState)
    std::string _deviceID;
};
DESCRIBE(NakamaLoginState, (_deviceID, "_deviceID"))

std::string chosenAddress;

// "http://127.0.0.1:7350"
void SetAddress(NakamaEnvironmentDefinition& environment, const std::string& address) {
    const auto host = address.find("://");
    const auto port = address.rfind(':');
    if (host == address.npos || port <= host) throw FormatError("No address with a port: " + address);
    environment.scheme = address.substr(0, host);
    environment.host = address.substr(host + 3, port - host - 3);
    environment.port = ParseInt(address.substr(port + 1)).value_or(0);
}

}  // namespace

void NakamaServer::UseAddress(const std::string& address) { chosenAddress = address; }

void NakamaServer::StartServer() {
    StopServer();
    LoadDeviceId();
    _client = std::make_unique<NakamaHttpClient>(NewClient());
    const auto session = NakamaSession::Restore(ProtectedStore::Get(tokenKey).value_or(""));
    if (session && !session->IsExpired()) {
        _client->AssignSession(session);
        SessionCreated();
    } else {
        Authenticate(_stopping.Token()).Forget();
    }
}

void NakamaServer::StopServer() {
    std::exchange(_stopping, {}).Cancel();
    _client.reset();
    _failures = 0;
    _isInitFinished = false;
    _isUserAuthenticated = false;
}

void NakamaServer::LoadDeviceId() {
    NakamaLoginState state;
    const std::string text = Preferences::GetText(loginStateKey);
    Guarded("reading the login state", [&] {
        if (!text.empty()) state = ReadJson<NakamaLoginState>(text);
    });
    if (state._deviceID.empty()) {
        state._deviceID = Device::NewUuid();
        Preferences::SetText(loginStateKey, JsonWriter().Write(state).ToText());
        Preferences::Flush();  // it names the folder of the records, which nobody would find without it
    }
    _deviceId = state._deviceID;
}

NakamaHttpClient NakamaServer::NewClient() const {
    const auto found =
        std::ranges::find(environments, NakamaEnvironmentType::Prod, &NakamaEnvironmentDefinition::type);
    if (found == environments.end()) throw InvalidOperationError("No environment found for the type of Prod");
    NakamaEnvironmentDefinition environment = *found;
    if (!chosenAddress.empty()) SetAddress(environment, chosenAddress);
    return NakamaHttpClient(environment.scheme, environment.host, environment.port, environment.serverKey,
                            const_cast<NakamaServer*>(this), true, timeoutInSeconds, build::Version(),
                            Device::PlatformName());
}

NakamaHttpClient& NakamaServer::Client() {
    if (!_client) throw InvalidOperationError("The connection to the game server isn't started.");
    return *_client;
}

std::string NakamaServer::UserId() const {
    return _client && _client->Session() ? _client->Session()->UserId : std::string();
}

bool NakamaServer::IsOnline() const { return _isUserAuthenticated && Device::IsInternetReachable(); }

void NakamaServer::SubscribeOnInitFinishedEvent(std::function<void()> action) {
    if (_isInitFinished)
        action();
    else
        _initFinished.push_back(std::move(action));
}

void NakamaServer::FinishInit() {
    if (std::exchange(_isInitFinished, true)) return;
    for (const auto& action : std::exchange(_initFinished, {}))
        Guarded("a listener of the first login", action);
}

void NakamaServer::ReAuthenticate() {
    _isUserAuthenticated = false;
    Authenticate(_stopping.Token()).Forget();
}

Task<> NakamaServer::ReAuthenticateIn(double seconds, CancellationToken stopped) {
    std::exchange(_retry, CancellationSource(stopped)).Cancel();
    const CancellationToken token = _retry.Token();
    co_await tasks::DelayRealtime(seconds, token);
    ReAuthenticate();
}

Task<> NakamaServer::Authenticate(CancellationToken stopped) {
    std::exchange(_retry, CancellationSource(stopped)).Cancel();
    AuthenticateDeviceRequest request;
    request.Account = AccountDevice{_deviceId};
    request.UtcOffset = Clock::LocalOffset(Clock::UtcNow()).Hours();
    try {
        if (!Device::IsInternetReachable()) throw Error("There is no network.");
        co_await _client->AuthenticateDeviceAsync(request);
        if (!stopped.IsCancelled()) SessionCreated();
        co_return;
    } catch (const std::exception& error) {
        if (stopped.IsCancelled()) co_return;
        if (Device::IsInternetReachable()) {
            ++_failures;
            Log::Error(fmt::format("Failed to log in. \n{}", error.what()));
        } else {
            _failures = 0;
        }
    }
    ReAuthenticateIn(std::min(InitialSecondsToWait * std::exp2(float(_failures)), MaxSecondsToWait), stopped)
        .Forget();
    FinishInit();
}

void NakamaServer::SessionCreated() {
    const NakamaSession& session = *_client->Session();
    ProtectedStore::Set(tokenKey, session.Token);
    _isUserAuthenticated = true;
    _failures = 0;
    ReAuthenticateIn(double(session.ExpireTime - TrustedTime::Timestamp()), _stopping.Token()).Forget();
    FinishInit();
}

}  // namespace ombrik
