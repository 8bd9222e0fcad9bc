#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "platform/core/Ref.h"
#include "platform/core/Task.h"
#include "server_client/ApiResponseException.h"
#include "server_client/NakamaSession.h"

namespace ombrik {

struct ServerConnection;

// Implemented by the class that signs the player in.
class INakamaCallbacks {
public:
    virtual ~INakamaCallbacks() = default;
    // The server no longer accepts the session. The request that found out fails after this call.
    virtual void ReAuthenticate() = 0;
};

// The only way to the game server. Operations.inc lists the calls that the server takes. Each has two forms
// here. The first one returns a task with the answer:
//
//     auto read = co_await client.ReadStorageObjectsAsync(ReadStorageObjectsRequest{addresses});
//
// It fails with an ApiResponseException if the server refuses, and with another error if the exchange fails.
// The other form calls exactly one of three functions, each of which may be null:
//
//     client.GetPlayerProfile(GetPlayerProfileReq(), success, apiFail, genericFail);
//
// A missing request is sent as such. The answer is empty if the server has sent something that is no message.
//
// Each call is a single exchange: nothing is queued, repeated or kept. The client may be destroyed before its
// requests end.
class NakamaHttpClient {
public:
    template <class Answer>
    using Success = std::function<void(const std::optional<Answer>& answer)>;
    using ApiFail = std::function<void(const ApiResponseException& error)>;
    using GenericFail = std::function<void(const std::exception& error)>;

    // The scheme "local" uses the server inside the program, whatever host and port are. `autoRefreshSession`
    // has no effect: when a session ends, the owner has to sign in again.
    NakamaHttpClient(const std::string& scheme, const std::string& host, int port, std::string serverKey,
                     Ref<INakamaCallbacks> callbacks, bool autoRefreshSession, int timeout,
                     std::string version, std::string platform);

    // Authorises every request except logins. A successful login replaces it.
    const std::optional<NakamaSession>& Session() const;
    void AssignSession(std::optional<NakamaSession> session);

    // Whatever the server still says to earlier requests, nobody signs in again because of that.
    void ForgetCallbacks();

    bool IsInsideProgram() const;

    // The longest time for an exchange, in seconds.
    int Timeout() const;
    void SetTimeout(int seconds);

    // Gets a line about every exchange, without anything secret.
    void SetLogger(std::function<void(std::string_view line)> logger);

    // The cookies that the server has set: "a=1;b=2".
    std::string GetCookieString() const;

    // Writes optional values for a query. Nothing is escaped; an empty value stays empty.
    static std::optional<std::string> ParseForUrl(std::optional<std::string> value) { return value; }
    static std::optional<std::string> ParseForUrl(std::optional<bool> value);
    static std::optional<std::string> ParseForUrl(std::optional<int> value);

// The messages are only declared here ("struct"): include those that you use.
#define OPERATION_WITHOUT_REQUEST(Name, Answer, ...)  \
    Task<std::optional<struct Answer>> Name##Async(); \
    void Name(Success<struct Answer> success, ApiFail apiFail = {}, GenericFail genericFail = {});
#define AWAITABLE_OPERATION(Name, Request, Answer, ...) \
    Task<std::optional<struct Answer>> Name##Async(std::optional<struct Request> request);
#define OPERATION(Name, Request, Answer, ...)                                                              \
    AWAITABLE_OPERATION(Name, Request, Answer)                                                             \
    void Name(std::optional<struct Request> request, Success<struct Answer> success, ApiFail apiFail = {}, \
              GenericFail genericFail = {});
#include "server_client/Operations.inc"
#undef OPERATION
#undef AWAITABLE_OPERATION
#undef OPERATION_WITHOUT_REQUEST

private:
    std::shared_ptr<ServerConnection> _connection;
};

}  // namespace ombrik
