/*
 * Sends the game server's operations and delivers each answer either through a task or through
 * callbacks. The macros at the end expand the list in Operations.inc into the client's methods,
 * which describe the call in a constant and pass it to Run with the shared connection, the request
 * and a new reply. Run does the exchange; Complete then finishes the caller's task, or Report
 * picks one callback. Settings and session live in the connection, which is shared with the
 * requests under way, so they don't depend on the client's lifetime.
 */
#include "server_client/NakamaHttpClient.h"

#include "server_client/ServerCall.h"
#include "server_client/messages/Accounts.h"
#include "server_client/messages/Configuration.h"
#include "server_client/messages/Diagnostics.h"
#include "server_client/messages/Events.h"
#include "server_client/messages/Gifts.h"
#include "server_client/messages/Leaderboards.h"
#include "server_client/messages/LiveFeatures.h"
#include "server_client/messages/Storage.h"

namespace ombrik {

NakamaHttpClient::NakamaHttpClient(const std::string& scheme, const std::string& host, int port,
                                   std::string serverKey, Ref<INakamaCallbacks> callbacks, bool, int timeout,
                                   std::string version, std::string platform)
    : _connection(std::make_shared<ServerConnection>()) {
    // The usual port is left out of the address: "https" with 443 adds nothing, while "http" with
    // 7350 adds ":7350". Cookies are looked up by the address without a port in both cases.
    const bool isUsualPort = port == (scheme == "https" ? 443 : 80);
    _connection->CookieUri = scheme + "://" + host;
    _connection->BaseUri = _connection->CookieUri + (isUsualPort ? "" : ':' + std::to_string(port));
    _connection->ServerKey = std::move(serverKey);
    _connection->Version = std::move(version);
    _connection->Platform = std::move(platform);
    _connection->Callbacks = callbacks;
    _connection->Timeout = timeout;
}

const std::optional<NakamaSession>& NakamaHttpClient::Session() const { return _connection->Session; }

void NakamaHttpClient::AssignSession(std::optional<NakamaSession> session) {
    _connection->Session = std::move(session);
}

// Clears the pointer in the shared connection, so requests already under way are affected too.
void NakamaHttpClient::ForgetCallbacks() { _connection->Callbacks = nullptr; }

int NakamaHttpClient::Timeout() const { return _connection->Timeout; }

bool NakamaHttpClient::IsInsideProgram() const { return _connection->BaseUri.starts_with("local:"); }
void NakamaHttpClient::SetTimeout(int seconds) { _connection->Timeout = seconds; }

void NakamaHttpClient::SetLogger(std::function<void(std::string_view)> logger) {
    _connection->Logger = std::move(logger);
}

// The slash adds the root path, as CookieUri ends with the host.
std::string NakamaHttpClient::GetCookieString() const {
    return _connection->Cookies->TextFor(_connection->CookieUri + '/');
}

// An absent value stays distinct from false: nullopt stays nullopt, and false becomes the text
// "false".
std::optional<std::string> NakamaHttpClient::ParseForUrl(std::optional<bool> value) {
    if (!value) return std::nullopt;
    return *value ? "true" : "false";
}

std::optional<std::string> NakamaHttpClient::ParseForUrl(std::optional<int> value) {
    if (!value) return std::nullopt;
    return std::to_string(*value);
}

namespace {

// The state of the task that an operation returns, and its answer. One coroutine finishes all of them: one
// for each type of answer would double the time that this file takes to compile.
template <class Answer>
class ReplyOf : public ServerReply, public tasks::State<std::optional<Answer>> {
public:
    // Value is an optional inside an optional. The outer one says that the task has a result, the
    // inner one whether that result is a message. Filling just the outer one here makes "no
    // message" the result until MakeAnswer creates an answer.
    explicit ReplyOf(NakamaHttpClient::Success<Answer> success = {})
        : ServerReply(Answer::StaticType()), _success(std::move(success)) {
        this->Value.emplace();
    }

    tasks::StateBase& State() override { return *this; }
    // Gives untyped code a place to write to. The type passed to ServerReply describes what is
    // there, so both must stay the same Answer.
    void* MakeAnswer() override { return &this->Value->emplace(); }
    void Succeed() const override {
        if (_success) _success(*this->Value);
    }

private:
    NakamaHttpClient::Success<Answer> _success;
};

// Ends the caller's task in every case: an error is stored in the state first, and Finish follows
// on both paths. If Finish were skipped, a caller that awaits the task would never go on.
Task<> Complete(std::shared_ptr<ServerReply> reply, Task<> run) {
    // Points to the state inside the reply but shares ownership of the whole reply, so the reply
    // lives as long as either pointer does.
    const std::shared_ptr<tasks::StateBase> state(reply, &reply->State());
    try {
        co_await std::move(run);
    } catch (...) {
        state->Fail(std::current_exception());
    }
    tasks::StateBase::Finish(state);
}

// Calls a callback for the result. Errors that a callback raises must not count as a failure of the request,
// so no callback is called inside a try block that leads to another one.
Task<> Report(std::shared_ptr<ServerReply> reply, Task<> run, NakamaHttpClient::ApiFail apiFail,
              NakamaHttpClient::GenericFail genericFail) {
    try {
        co_await std::move(run);
    } catch (const ApiResponseException& error) {
        if (apiFail) apiFail(error);
        co_return;
    } catch (const std::exception& error) {
        if (genericFail) genericFail(error);
        co_return;
    }
    // Reached only if the exchange ended without an error, since both handlers return. Together
    // with them this keeps to one callback for each call.
    reply->Succeed();
}

// Returns the reply, which the request and the caller's task share.
std::shared_ptr<ServerReply> Call(const std::shared_ptr<ServerConnection>& connection, const ServerCall& call,
                                  const RequestView& request, std::unique_ptr<ServerReply> reply) {
    // Shared from here on: Run fills in the reply, Complete finishes it, and the caller's task
    // reads it. Nobody awaits the outer coroutine, hence Forget.
    std::shared_ptr<ServerReply> shared = std::move(reply);
    Complete(shared, Run(connection, call, request, shared)).Forget();
    return shared;
}

// The form for callbacks returns nothing, so the result can only be seen through them. It moves
// from both failure callbacks, which the caller must not use afterwards.
void Call(const std::shared_ptr<ServerConnection>& connection, const ServerCall& call,
          const RequestView& request, std::unique_ptr<ServerReply> reply, NakamaHttpClient::ApiFail& apiFail,
          NakamaHttpClient::GenericFail& genericFail) {
    const std::shared_ptr<ServerReply> shared = std::move(reply);
    Report(shared, Run(connection, call, request, shared), std::move(apiFail), std::move(genericFail))
        .Forget();
}

// The typed pointer is taken before the reply is moved away, because Call returns it only as a
// ServerReply. It stays valid, as the move changes the owner and not the object. The task then
// combines the shared owner with this pointer.
template <class Answer>
Task<std::optional<Answer>> CallAsync(const std::shared_ptr<ServerConnection>& connection,
                                      const ServerCall& call, const RequestView& request) {
    auto reply = std::make_unique<ReplyOf<Answer>>();
    tasks::State<std::optional<Answer>>* state = reply.get();
    return Task<std::optional<Answer>>({Call(connection, call, request, std::move(reply)), state});
}

}  // namespace

using enum ServerCall::Trait;

// Both forms of an operation use the same constant, so they can't differ in what they send. The
// remaining arguments go to the constructor of ServerCall as they stand. The empty braces stand
// for a call that has no request at all.
#define OPERATION_WITHOUT_REQUEST(Name, Answer, ...)                                                        \
    static constexpr ServerCall call##Name(__VA_ARGS__);                                                    \
    Task<std::optional<struct Answer>> NakamaHttpClient::Name##Async() {                                    \
        return CallAsync<struct Answer>(_connection, call##Name, {});                                       \
    }                                                                                                       \
    void NakamaHttpClient::Name(Success<struct Answer> success, ApiFail apiFail, GenericFail genericFail) { \
        Call(_connection, call##Name, {}, std::make_unique<ReplyOf<struct Answer>>(std::move(success)),     \
             apiFail, genericFail);                                                                         \
    }
// For operations that exist only as a task; a callback form has no declaration in the header.
#define AWAITABLE_OPERATION(Name, Request, Answer, ...)                    \
    static constexpr ServerCall call##Name(__VA_ARGS__);                   \
    Task<std::optional<struct Answer>> NakamaHttpClient::Name##Async(      \
        std::optional<struct Request> request) {                           \
        return CallAsync<struct Answer>(_connection, call##Name, request); \
    }
// Builds on the macro above, which already defines the constant, so only the callback form is
// added here. Changes to the signatures must be made in the header's macros as well, because both
// expand the same list.
#define OPERATION(Name, Request, Answer, ...)                                                                \
    AWAITABLE_OPERATION(Name, Request, Answer, __VA_ARGS__)                                                  \
    void NakamaHttpClient::Name(std::optional<struct Request> request, Success<struct Answer> success,       \
                                ApiFail apiFail, GenericFail genericFail) {                                  \
        Call(_connection, call##Name, request, std::make_unique<ReplyOf<struct Answer>>(std::move(success)), \
             apiFail, genericFail);                                                                          \
    }
#include "server_client/Operations.inc"

}  // namespace ombrik
