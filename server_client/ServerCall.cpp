/*
 * Carries out a call to the game server from start to finish. Run turns the request record into
 * JSON while the caller still holds it, Build makes an HTTP request of that, and Send passes it to
 * the network or to the local server. Exchange turns a refusal into an error, and Receive fills
 * the record that the reply provides. All calls share the ServerConnection: its session supplies
 * the token, and the answer to a login replaces that session on the main thread.
 */
#include "server_client/ServerCall.h"

#include <fmt/format.h>

#include <algorithm>

#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/data/Base64.h"
#include "platform/data/JsonReader.h"
#include "platform/data/JsonWriter.h"
#include "server_client/local/LocalGameServer.h"
#include "server_client/messages/Authentication.h"

namespace ombrik {
namespace {

constexpr std::size_t LargestAnswer = 16'000'000;  // a whole account has about 100'000 bytes

// Strings are escaped so that a slash or an ampersand inside a value can't split the path or the
// query. Other values, such as 20, go in as their JSON text.
std::string UriText(const Json& value) {
    return value.IsString() ? EscapeForUrl(value.AsString()) : value.ToText();
}

// Puts fields of the request into a path such as "/v2/channel/{channel_id}".
std::string FillPath(std::string_view path, const Json& request) {
    std::string result;
    while (true) {
        const auto open = path.find('{');
        result += path.substr(0, open);
        if (open == path.npos) return result;
        const auto close = path.find('}', open);
        const std::string_view name = path.substr(open + 1, close - open - 1);
        const Json* value = request.Find(name);
        if (!value) throw NullReferenceError(fmt::format("The request has no {}.", name));
        result += UriText(*value);
        // After the first round, "/v2/leaderboard/{leaderboard_id}/owner/{owner_id}" has
        // "/owner/{owner_id}" left. Once there is no brace, find gives npos and the whole rest is
        // appended.
        path.remove_prefix(close + 1);
    }
}

// "limit&cursor" becomes "limit=20&cursor=x&". Fields that are none are left out, lists give a pair for each
// element.
std::string FillQuery(std::string_view names, const Json& request) {
    std::string result;
    while (!names.empty()) {
        const std::string_view name = names.substr(0, names.find('&'));
        // The separator goes along with the name, but the last name has none, hence the minimum:
        // "limit&cursor" loses min(6, 12) characters and then min(7, 6).
        names.remove_prefix(std::min(name.size() + 1, names.size()));
        const Json* value = request.Find(name);
        if (!value) continue;
        const auto add = [&](const Json& single) { result += fmt::format("{}={}&", name, UriText(single)); };
        if (value->IsArray())
            std::ranges::for_each(value->AsArray(), add);
        else
            add(*value);
    }
    return result;
}

HttpRequest Build(const ServerConnection& connection, const ServerCall& call, const Json& request) {
    if (request.IsNull() && call.TakesFields()) throw NullReferenceError("This operation needs a request.");
    HttpRequest http;
    http.Method = call.Method;
    http.Url = connection.BaseUri + FillPath(call.Path, request);
    if (const std::string query = FillQuery(call.Query, request); !query.empty()) http.Url += '?' + query;

    http.Headers.emplace_back("Accept", "application/json");
    if (!call.Is(ServerCall::NoMetadata)) {
        http.Headers.emplace_back("Grpc-metadata-Version", connection.Version);
        http.Headers.emplace_back("Grpc-metadata-Platform", connection.Platform);
        http.Headers.emplace_back("Grpc-metadata-SentAt", std::to_string(Clock::UtcNow().ToUnixSeconds()));
    }
    // The server key comes first, so a login uses it even while an earlier session exists. Basic
    // credentials are a name and a password joined by a colon; the key takes the place of the
    // name.
    if (call.Is(ServerCall::ServerKey)) {
        http.Headers.emplace_back("Authorization", "Basic " + EncodeBase64(connection.ServerKey + ':'));
    } else if (connection.Session) {
        http.Headers.emplace_back("Authorization", "Bearer " + connection.Session->Token);
    } else {
        throw InvalidOperationError("Nobody is signed in to the game server.");
    }

    if (call.HasBody()) {
        // Path and query are filled from the whole request in either case. With AccountOnly just
        // the "account" field becomes the body, or "null" if it is missing.
        const Json* body = call.Is(ServerCall::AccountOnly) ? request.Find("account") : &request;
        http.Body = body ? body->ToText() : "null";
    }
    http.TimeoutMilliseconds = connection.Timeout * 1000;
    http.LargestAnswer = LargestAnswer;
    http.Cookies = connection.Cookies;
    return http;
}

// Over the network or, when the address begins with "local:", to the server inside the program.
Task<HttpResponse> Send(HttpRequest request) {
    if (request.Url.starts_with("local:")) co_return co_await LocalGameServer::SendAsync(std::move(request));
    HttpResponse response = co_await Http::SendAsync(std::move(request));
    response.RequireAnswer();
    co_return response;
}

// Returns the body of the answer. Raises an error if the server refuses.
Task<std::string> Exchange(std::shared_ptr<ServerConnection> connection, ServerCall call, Json request) {
    // Kept from before the wait, because another login may replace the session while this request
    // is under way.
    const std::string token = connection->Session ? connection->Session->Token : "";
    HttpResponse response = co_await Send(Build(*connection, call, request));
    if (connection->Logger)
        connection->Logger(fmt::format("{} {}: {}", call.Method, call.Path, response.Status));
    if (response.IsSuccess()) co_return std::move(response.Body);

    const ApiResponseException refusal(response.Status, response.Body);
    // The session isn't over if this was a login, or if the request still had the token of an earlier session.
    const bool isSessionOver =
        !call.Is(ServerCall::ServerKey) && connection->Session && connection->Session->Token == token &&
        (refusal.HttpStatusCode == 401 || refusal.GrpcStatusCode == GrpcStatusCode::UNAUTHENTICATED);
    if (isSessionOver && connection->Callbacks) {
        Guarded("ReAuthenticate", [&] { connection->Callbacks->ReAuthenticate(); });
    }
    throw refusal;
}

// Returns the answer's address, or null if the text is no valid message.
void* ReadAnswer(const std::string& text, ServerReply& reply) {
    // An answer without an opening brace, such as an empty body, creates no record. After a login
    // Receive turns that into an error.
    const auto begin = text.find_first_not_of(" \t\r\n");
    if (begin == text.npos || text[begin] != '{') return nullptr;
    const Json json = Json::Parse(text);
    void* answer = reply.MakeAnswer();
    JsonReader({.Lenient = true}).Populate(answer, reply.AnswerType, json);
    return answer;
}

Task<> Receive(std::shared_ptr<ServerConnection> connection, ServerCall call, Json request,
               std::shared_ptr<ServerReply> reply) {
    const std::string text = co_await Exchange(connection, call, std::move(request));
    void* answer = nullptr;
    // C++ allows no co_await inside a catch block, so the error is carried over to the main thread
    // and raised there.
    std::exception_ptr error;
    if (call.Is(ServerCall::OnWorker)) co_await tasks::OnWorker();
    try {
        answer = ReadAnswer(text, *reply);
    } catch (const std::exception&) {
        error = std::current_exception();
    }
    co_await tasks::OnMainThread();
    if (error) std::rethrow_exception(error);

    if (&reply->AnswerType == &Session::StaticType()) {
        if (!answer) throw FormatError("The game server has answered a login without a session.");
        const Session& session = *static_cast<Session*>(answer);
        // From here on requests carry the new token, and a late 401 for the old one doesn't ask
        // for another login, since Exchange compares the two.
        connection->Session =
            NakamaSession(session.Token.value_or(""), session.RefreshToken.value_or(""), session.Created);
    }
}

}  // namespace

// Not a coroutine itself: it is done with the references to the call and the request when it
// returns, while Receive owns copies. Without a record the JSON is null, which Build accepts only
// for operations that take no fields.
Task<> Run(std::shared_ptr<ServerConnection> connection, const ServerCall& call, const RequestView& request,
           std::shared_ptr<ServerReply> reply) {
    Json json = request.Record ? JsonWriter().WriteMembers(request.Record, *request.RecordType) : Json();
    return Receive(std::move(connection), call, std::move(json), std::move(reply));
}

}  // namespace ombrik
