#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "platform/core/Task.h"
#include "platform/data/Type.h"
#include "platform/system/Http.h"
#include "server_client/NakamaHttpClient.h"

namespace ombrik {

// Runs every operation of NakamaHttpClient. Operations differ only by the constants of their ServerCall and
// by the types of their messages. Here messages are untyped addresses, so that this code is compiled once and
// not ninety times.

// The constants of an operation. Operations.inc explains the line and the traits.
struct ServerCall {
    enum Trait { ServerKey = 1, NoMetadata = 2, AccountOnly = 4, NoBody = 8, OnWorker = 16 };

    std::string_view Method;
    std::string_view Path;
    std::string_view Query;
    int Traits;

    constexpr explicit ServerCall(std::string_view line, int traits = 0) : Traits(traits) {
        const auto path = line.find(' ') + 1;
        const auto query = std::min(line.find('?'), line.size());
        Method = line.substr(0, path - 1);
        Path = line.substr(path, query - path);
        Query = line.substr(std::min(query + 1, line.size()));
    }
    bool Is(Trait trait) const { return (Traits & trait) != 0; }
    bool HasBody() const { return (Method == "POST" || Method == "PUT") && !Is(NoBody); }
    bool TakesFields() const { return !Query.empty() || Path.find('{') != Path.npos || Is(AccountOnly); }
};

// Shared by running requests and their client, which may be destroyed before they end.
struct ServerConnection {
    std::string BaseUri;
    std::string CookieUri;
    std::string ServerKey;
    std::string Version;
    std::string Platform;
    Ref<INakamaCallbacks> Callbacks;
    int Timeout;
    std::optional<NakamaSession> Session;
    std::function<void(std::string_view)> Logger;
    std::shared_ptr<HttpCookies> Cookies = std::make_shared<HttpCookies>();
};

// The request of an operation, or null. Only valid while the caller has the request.
struct RequestView {
    RequestView() = default;
    template <class Request>
    RequestView(const std::optional<Request>& request)
        : Record(request ? &*request : nullptr), RecordType(&Request::StaticType()) {}

    const void* Record = nullptr;
    const Type* RecordType = nullptr;
};

// Receives the answer for the task that the caller awaits, or for a callback.
class ServerReply {
public:
    explicit ServerReply(const Type& answerType) : AnswerType(answerType) {}
    virtual ~ServerReply() = default;
    virtual tasks::StateBase& State() = 0;  // of that task
    // Creates a new record and returns its address. Not called if the server has sent no message.
    virtual void* MakeAnswer() = 0;
    // Calls the callback, if there is one.
    virtual void Succeed() const = 0;

    const Type& AnswerType;
};

// Sends the request before it returns, and ends when `reply` has the answer. If the answer has a session, the
// connection is signed in.
Task<> Run(std::shared_ptr<ServerConnection> connection, const ServerCall& call, const RequestView& request,
           std::shared_ptr<ServerReply> reply);

}  // namespace ombrik
