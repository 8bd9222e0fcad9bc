/*
 * Keeps the game logged in to its server by the id of this device, and replaces a session before
 * it ends or when it is refused. StartServer loads the id, and then goes on with the stored
 * session or runs Authenticate. Success leads to SessionCreated, which tells the listeners and
 * lets the timer start the next login. A failed login is repeated after a growing pause, but ends
 * the initial wait too, so play can begin without a server. Running logins hold a token of
 * _stopping, which Disconnect cancels, so that they leave the newer state alone.
 */
#include "persistence/session/NakamaServer.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <utility>

#include "common/TrustedTime.h"
#include "persistence/JournalFile.h"
#include "persistence/session/NakamaTimer.h"
#include "persistence/session/Secrets.h"
#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"
#include "platform/scene/SceneObject.h"
#include "platform/system/Build.h"
#include "platform/system/Device.h"
#include "platform/system/Http.h"
#include "platform/system/Preferences.h"
#include "platform/system/ProtectedStore.h"
#include "sdk_bridge/CrashReport.h"
#include "server_client/local/LocalGameServer.h"
#include "server_client/messages/Authentication.h"
#include "server_client/messages/Diagnostics.h"

namespace ombrik {

DESCRIBE(NakamaEnvironmentDefinition, type, scheme, host, port, serverKey)
DESCRIBE(NakamaServer, environments, logLevel)

namespace {

#ifdef NDEBUG
constexpr bool IsDevelopmentBuild = false;
#else
constexpr bool IsDevelopmentBuild = true;
#endif

constexpr const char* EnvironmentKey = "Environment";
constexpr const char* LoginStateKey = "nakama.login_state";
constexpr const char* LoggedOut = "{}";  // the next start creates a device id, and looks for none
constexpr const char* TokenKey = "nakama.token";
constexpr const char* LastStartKey = "nakama.last_start";
constexpr int TimeoutInSeconds = 15;
constexpr std::int64_t SecondsToSpare = 60;  // a session is replaced before the server refuses it
constexpr float InitialSecondsToWait = 2;
constexpr float MaxSecondsToWait = 120;

// Doubles from 2 seconds up to the limit: 0 failures give 2, 1 gives 4, 5 give 64, and 6 would
// give 128 but are cut to 120.
float PauseAfter(int failures) {
    return std::min(InitialSecondsToWait * std::exp2(float(failures)), MaxSecondsToWait);
}

struct NakamaLoginState {
    DESCRIBED_RECORD(NakamaLoginState)
    std::string _deviceID;
};
// The quoted name is the key in the saved JSON. With another one, the ids that are already stored
// on devices would no longer be read.
DESCRIBE(NakamaLoginState, (_deviceID, "_deviceID"))

std::string chosenAddress;

// With a clock that shows an earlier time than at the last start the age of a session is unknown.
bool HasClockGoneBack() {
    const std::int64_t now = Clock::UtcNow().ToUnixSeconds();
    // At the first start nothing is stored, so the present time stands in and the clock counts as
    // right.
    const std::int64_t last = ParseInt64(Preferences::GetText(LastStartKey)).value_or(now);
    Preferences::SetText(LastStartKey, std::to_string(now));
    return now < last;
}

// "http://127.0.0.1:7350"
void SetAddress(NakamaEnvironmentDefinition& environment, const std::string& address) {
    const auto host = address.find("://");
    const auto port = address.rfind(':');
    // In the example "://" is at 4 and the last colon at 16, so the host is the 9 characters from
    // 7 on. Without a port the last colon is the one at 4, which fails the test, as does an empty
    // host.
    const bool isWhole = host != address.npos && port != address.npos && port > host + 3;
    const int number = isWhole ? ParseInt(address.substr(port + 1)).value_or(0) : 0;
    constexpr int lastPort = 65535;
    if (number < 1 || number > lastPort)
        throw FormatError("A game server has an address such as http://127.0.0.1:7350, not \"" + address +
                          "\".");
    environment.scheme = address.substr(0, host);
    environment.host = address.substr(host + 3, port - host - 3);
    environment.port = number;
}

}  // namespace

// Parses into a scratch definition just to check the address: a bad one throws before
// chosenAddress changes. An empty text removes the override. Either takes effect when MakeClient
// runs next.
void NakamaServer::UseAddress(const std::string& address) {
    NakamaEnvironmentDefinition environment;
    if (!address.empty()) SetAddress(environment, address);
    chosenAddress = address;
}

void NakamaServer::StartServer(std::string teskerId, NakamaAuthProviders providers,
                               std::optional<NakamaEnvironmentType> environment) {
    // Makes a second start possible, with fresh counters and a new timer.
    StopServer();
    _teskerId = std::move(teskerId);
    _providers = std::move(providers);
    _environment = environment;
    NakamaLog::Level = logLevel;
    // Has to come before Init, which would otherwise restore a session whose remaining time can't
    // be judged.
    if (HasClockGoneBack()) ProtectedStore::Delete(TokenKey);
    LoadDeviceId();
    const auto timer = SceneObject::Create("NakamaTimer");
    timer->SurviveSceneChanges();
    // Init needs the timer already, since both a login and a restored session use it.
    Timer = timer->AddComponent<NakamaTimer>();
    if (!GetEnvironment(NakamaEnvironmentType::Prod)) {
        NakamaLog::LogError(
            "No production server defined. Your mobile build Will Not Work unless one exists (define it "
            "in the Nakama environment).");
    }
    Init();
}

void NakamaServer::Init() {
    _client = std::make_unique<NakamaHttpClient>(MakeClient(this));
    for (const auto& provider : _providers) provider->Init();
    const auto session = NakamaSession::Restore(ReadSecret(TokenKey));
    // With more than 120 seconds left, PlanNextLogin gets a delay above its minimum of 60, so the
    // next login still comes before the end. A session with 130 seconds left is replaced after 70.
    if (session && session->ExpireTime - Clock::UtcNow().ToUnixSeconds() > 2 * SecondsToSpare) {
        _client->AssignSession(session);
        SessionCreated();
    } else {
        Authenticate(_stopping.Token()).Forget();
    }
}

void NakamaServer::Disconnect() {
    // Puts a fresh source in place and cancels the old one, so that logins begun from now on
    // aren't affected. The client stays, and UserId still answers.
    std::exchange(_stopping, {}).Cancel();
    if (_client) _client->ForgetCallbacks();
    if (Timer) Timer->CancelCallback(this, &NakamaServer::LogInAgain);
    _isUserAuthenticated = false;
}

void NakamaServer::StopServer() {
    Disconnect();
    _client.reset();
    _failures = 0;
    _refusedSessions = 0;
    _isInitFinished = false;
    if (Timer) Destroy(Timer->Owner());
    Timer = nullptr;
}

void NakamaServer::LoadDeviceId() {
    NakamaLoginState state;
    const std::string text = Preferences::GetText(LoginStateKey);
    Guarded("reading the login state", [&] {
        if (!text.empty()) state = ReadJson<NakamaLoginState>(text);
    });
    // If preferences are damaged, the id can be found by the records.
    if (text != LoggedOut && !JournalFile::Exists(state._deviceID))
        state._deviceID = JournalFile::FindDevice().value_or(state._deviceID);
    const bool isNew = state._deviceID.empty();
    if (isNew) state._deviceID = Device::NewUuid();
    NakamaLog::LogInfo((isNew ? "Created new device id: " : "Loaded device id: ") + state._deviceID);
    Preferences::SetText(LoginStateKey, JsonWriter().Write(state).ToText());
    Preferences::Flush();
    _deviceId = state._deviceID;
}

// The pointer leads into the environments list, so it is valid only as long as that list isn't
// changed. Of several entries with the same type the first one counts.
const NakamaEnvironmentDefinition* NakamaServer::GetEnvironment(NakamaEnvironmentType type) const {
    const auto found = std::ranges::find(environments, type, &NakamaEnvironmentDefinition::type);
    if (found != environments.end()) return &*found;
    NakamaLog::LogError("No environment found for the type of " + NameOf(type));
    return nullptr;
}

const NakamaEnvironmentDefinition* NakamaServer::GetCurrentEnvironment(
    std::optional<NakamaEnvironmentType> environment) const {
    // An environment given by the caller comes first, then in development builds the one from the
    // preferences, with Dev as the default. Other builds ignore the preferences and use Prod.
    if (!environment && IsDevelopmentBuild) {
        environment = static_cast<NakamaEnvironmentType>(
            Preferences::GetInt(EnvironmentKey, static_cast<int>(NakamaEnvironmentType::Dev)));
    }
    return GetEnvironment(environment.value_or(NakamaEnvironmentType::Prod));
}

NakamaHttpClient NakamaServer::MakeClient(Ref<INakamaCallbacks> callbacks) const {
    const NakamaEnvironmentDefinition* found = GetCurrentEnvironment(_environment);
    if (!found) throw InvalidOperationError("There is no game server.");
    // A copy, so that the chosen address replaces scheme, host and port for this client without
    // altering the configured list. The server key remains that of the environment.
    NakamaEnvironmentDefinition environment = *found;
    if (!chosenAddress.empty()) SetAddress(environment, chosenAddress);
    return NakamaHttpClient(environment.scheme, environment.host, environment.port, environment.serverKey,
                            callbacks, true, TimeoutInSeconds, build::Version(), Device::PlatformName());
}

// Don't keep the reference: SwitchAccount and StopServer destroy the client behind it.
NakamaHttpClient& NakamaServer::Client() {
    if (!_client) throw InvalidOperationError("The connection to the game server isn't started.");
    return *_client;
}

std::string NakamaServer::UserId() const {
    return _client && _client->Session() ? _client->Session()->UserId : std::string();
}

// The flag alone isn't enough, because it stays set when the network goes away during a session.
bool NakamaServer::IsOnline() const { return _isUserAuthenticated && Device::IsInternetReachable(); }

// After the first login attempt the action runs at once, inside this call, and the returned
// connection is empty.
Connection NakamaServer::SubscribeOnInitFinishedEvent(std::function<void()> action) {
    if (!_isInitFinished) return _initFinished.Add(std::move(action));
    action();
    return {};
}

void NakamaServer::FinishInit() {
    // The flag is set before the listeners run, so one that subscribes again meanwhile is called
    // directly. Later calls do nothing until StopServer resets the flag.
    if (std::exchange(_isInitFinished, true)) return;
    std::exchange(_initFinished, {}).RaiseGuarded("a listener of the first login");
}

// If the server refuses new sessions, too, there is a growing pause before the next login.
void NakamaServer::ReAuthenticate() {
    if (!std::exchange(_isUserAuthenticated, false)) return;  // a new login is running already
    // A session that was refused within 120 seconds counts as refused from the start; one that
    // lasted longer resets the count. The first such refusal leads to a login at once, the second
    // waits 8 seconds, the third 16.
    const bool wasNew = Clock::UnscaledTime() - _sessionStart < MaxSecondsToWait;
    _refusedSessions = wasNew ? _refusedSessions + 1 : 0;
    Timer->CancelCallback(this, &NakamaServer::LogInAgain);
    if (_refusedSessions > 1)
        Timer->DelayedCallback(PauseAfter(_refusedSessions), this, &NakamaServer::LogInAgain);
    else
        LogInAgain();
}

void NakamaServer::LogInAgain() {
    // Also needed when the timer calls this: ReAuthenticate then sees that a login is running and
    // doesn't start a second one.
    _isUserAuthenticated = false;
    Authenticate(_stopping.Token()).Forget();
}

// Takes the client by value, so the request outlives a reset of _client. SessionCreated reads the
// new session from _client afterwards, so copies have to share it.
Task<> NakamaServer::LogInDevice(NakamaHttpClient client) {
    AuthenticateDeviceRequest request;
    request.Account = AccountDevice{_deviceId};
    request.TeskerId = _teskerId;
    request.UtcOffset = Clock::LocalOffset(Clock::UtcNow()).Hours();
    if (!Device::IsInternetReachable()) throw NoAnswerError("There is no network.");
    co_await client.AuthenticateDeviceAsync(request);
}

// Logs in with a client of its own and leaves the state of the running connection as it is. Any
// failure gives an empty result instead of an exception.
Task<std::optional<NakamaHttpClient>> NakamaServer::AuthenticateDevice() {
    const NakamaHttpClient client = NewClient();
    try {
        co_await LogInDevice(client);
        co_return client;
    } catch (const std::exception&) {
        co_return std::nullopt;
    }
}

Task<> NakamaServer::Authenticate(CancellationToken stopped) {
    Timer->CancelCallback(this, &NakamaServer::LogInAgain);
    try {
        co_await LogInDevice(*_client);
        if (!stopped.IsCancelled()) SessionCreated();
        co_return;
    } catch (const std::exception& error) {
        // After a stop the timer may be gone, and a new login may be under way, so nothing below
        // may run.
        if (stopped.IsCancelled()) co_return;
        if (Device::IsInternetReachable()) {
            // Being offline doesn't lengthen the pause: it stays at 2 seconds, so the login
            // follows soon after the network returns. With a network, the first failure gives 4
            // seconds and the second 8.
            ++_failures;
            NakamaLog::LogFailure("Failed to log in.", error);
        } else {
            _failures = 0;
        }
    }
    Timer->DelayedCallback(PauseAfter(_failures), this, &NakamaServer::LogInAgain);
    FinishInit();
}

// The client must be new, because unfinished calls may still hold copies of the old one. The
// device id isn't changed, so later logins use it again.
void NakamaServer::SwitchAccount(const NakamaSession& session) {
    Disconnect();
    _client = std::make_unique<NakamaHttpClient>(MakeClient(this));
    _client->AssignSession(session);
    SessionCreated();
}

void NakamaServer::SessionCreated() {
    // Requires that the client has a session. The copy keeps the id and token valid even if a
    // listener switches the account.
    const NakamaSession session = *_client->Session();
    ProtectedStore::Set(TokenKey, session.Token);
    _isUserAuthenticated = true;
    _sessionStart = Clock::UnscaledTime();
    // _refusedSessions is left alone here: a login that succeeds and is refused right away would
    // otherwise never reach the longer pauses.
    _failures = 0;
    PlanNextLogin();
    if (!_client->IsInsideProgram() || LocalGameServer::CanConfirmTime)
        AskForTime(*_client, _stopping.Token()).Forget();
    CrashReportInitializer::Subscribe([userId = session.UserId](bool succeeded) {
        if (succeeded) CrashReportWrapper::SetCustomData("Nakama_UserID", userId);
    });
    NakamaLog::LogInfo("Logged in with id. " + session.UserId);
    OnUserAuthenticated.RaiseGuarded("a listener of a login");
    FinishInit();
}

void NakamaServer::PlanNextLogin() {
    constexpr std::int64_t shortestDelay = 60;
    const std::int64_t end = _client->Session()->ExpireTime;
    // With 3600 seconds left the login comes after 3540. With 90 left it would be 30, which the
    // minimum raises to 60; this also prevents logins in a tight loop if the session seems to have
    // expired.
    const std::int64_t delay = std::max(end - SecondsToSpare - TrustedTime::Timestamp(), shortestDelay);
    Timer->CancelCallback(this, &NakamaServer::LogInAgain);
    Timer->DelayedCallback(double(delay), this, &NakamaServer::LogInAgain);
    NakamaLog::LogInfo(fmt::format("Session expires in {} seconds, at {}", delay, end));
}

// Asks the server for the time, because with a fast clock each session would seem to have expired.
Task<> NakamaServer::AskForTime(NakamaHttpClient client, CancellationToken stopped) {
    const double askedAt = Clock::UnscaledTime();
    try {
        const auto time = co_await client.ServerTimeAsync();
        if (stopped.IsCancelled() || !time || time->EpochSeconds <= 0) co_return;
        TrustedTime::Synchronise(time->EpochSeconds, askedAt);
        // The first plan was made with the unconfirmed time, so the delay is worked out again.
        // Without a valid login this must not happen, as it would cancel the timer of the next
        // attempt.
        if (_isUserAuthenticated) PlanNextLogin();
    } catch (const std::exception& error) {
        NakamaLog::LogWarning(fmt::format("The server doesn't tell the time. {}", error.what()));
    }
}

void NakamaServer::SetProvidersUnlinked() {
    for (const auto& provider : _providers) provider->SetUnlinked();
    Preferences::Flush();  // otherwise a killed game would show the player as logged in for good
}

bool NakamaServer::IsLinked() const {
    return std::ranges::any_of(_providers, [](const auto& provider) { return provider->IsLinked(); });
}

// _deviceId keeps its old value in memory; the new one is created when StartServer runs
// LoadDeviceId.
void NakamaServer::ClearUserData() {
    Disconnect();  // otherwise a login that is under way would leave the old account's session to the new device
    SetProvidersUnlinked();
    DEBUG_ClearUserTokens();
}

void NakamaServer::DEBUG_ClearUserTokens() {
    ProtectedStore::Delete(TokenKey);
    // Deleting the entry wouldn't do: LoadDeviceId would take an empty text for damage and look
    // for the old id among the records.
    Preferences::SetText(LoginStateKey, LoggedOut);
    Preferences::Flush();
}

}  // namespace ombrik
