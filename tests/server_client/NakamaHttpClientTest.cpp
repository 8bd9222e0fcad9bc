/*
 * Checks the HTTP client against small servers on the loopback address: what it sends, how it
 * reads answers, and how it reports refusals and failures. ClientOf starts a server with one fixed
 * answer and returns a client that already has a session; the server's threads record the
 * requests, which the tests read through locked copies. Answers come back to the main thread, so a
 * test that uses callbacks waits frame by frame until something has arrived. One test puts a real
 * LocalGameServer behind the loopback server instead, to cover both sides together.
 */
#include "server_client/NakamaHttpClient.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

#include <mutex>

#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "server_client/messages/Accounts.h"
#include "server_client/messages/Configuration.h"
#include "server_client/messages/Diagnostics.h"
#include "server_client/messages/Events.h"
#include "server_client/messages/Gifts.h"
#include "server_client/messages/Leaderboards.h"
#include "server_client/messages/Storage.h"
#include "tests/server_client/ServerTesting.h"

namespace ombrik {
namespace {

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

// {"exp": 2000000000, "uid": "u"}
const std::string Token = "a.eyJleHAiOjIwMDAwMDAwMDAsInVpZCI6InUifQ.b";

// Stands in for the game, which is asked to sign in again when a session is refused. It counts the
// requests and checks that they come on the main thread, where Calls can be changed without a
// lock.
class SessionOwner : public Object, public INakamaCallbacks {
public:
    const Type& GetType() const override { throw Error("not described"); }
    void ReAuthenticate() override {
        EXPECT_TRUE(MainThread::IsCurrent());
        ++Calls;
    }
    int Calls = 0;
};

class NakamaHttpClientTest : public testing::Test {
protected:
    NakamaHttpClientTest() { Engine::Reset(); }

    // Creates a client. Its server always gives the same answer, and stores the requests in Received.
    NakamaHttpClient ClientOf(const std::string& status, const std::string& body,
                              const std::string& headers = {}) {
        // Replaces the server of an earlier call, so clients made before lose theirs. The lists
        // are not cleared: they go on counting across servers.
        _server.emplace([=, this](const LoopbackServer::Request& request) {
            const std::lock_guard lock(_mutex);
            // Cuts the request line before " HTTP" and adds the body after a space. A request
            // without a body therefore ends with a space.
            _received.push_back(request.Head.substr(0, request.Head.find(" HTTP")) + " " + request.Body);
            _heads.push_back(request.Head);
            return LoopbackServer::Answer(status, body, headers);
        });
        return ClientOf(_server->Port());
    }
    NakamaHttpClient ClientOf(int port) {
        NakamaHttpClient client("http", "127.0.0.1", port, "ombrik-local", &Owner, true, 15, "1.2", "Linux");
        // The session is made up and no login has happened, which is enough for requests that need
        // a token.
        client.AssignSession(NakamaSession(Token));
        return client;
    }

    std::vector<std::string> Received() {  // such as "POST /v2/storage {...}"
        const std::lock_guard lock(_mutex);
        return _received;
    }
    std::vector<std::string> Heads() {
        const std::lock_guard lock(_mutex);
        return _heads;
    }

    // Clients keep a pointer to it, so it lives in the fixture and outlasts those that a test
    // creates.
    SessionOwner Owner;

private:
    std::mutex _mutex;  // the server has threads of its own
    std::vector<std::string> _received, _heads;
    // Declared last so that it is destroyed first, before the mutex and the lists that its handler
    // uses.
    std::optional<LoopbackServer> _server;
};

TEST_F(NakamaHttpClientTest, SignsInAndKeepsObjectsOverHttp) {
    // A server of its own with its own file, not the shared one that the "local" scheme reaches.
    LocalGameServer game("server.json");
    LoopbackServer server(game.OverHttp());
    NakamaHttpClient client = ClientOf(server.Port());
    // Drops the made-up session, so the one checked below can come only from the login.
    client.AssignSession(std::nullopt);

    const auto login =
        Await(client.AuthenticateDeviceAsync(AuthenticateDeviceRequest{.Account = AccountDevice{"device"}}));
    EXPECT_TRUE(login->Created);
    EXPECT_EQ(client.Session()->UserId, login->UserId);
    EXPECT_FALSE(client.Session()->IsExpired());

    // The value is itself JSON with escaped quotes and a line break. It travels inside a JSON
    // string, so it must be escaped once more and come back unchanged.
    WriteStorageObject object{"PlayerData", "Level", R"({"Text":"a \"b\"\n"})", ""};
    const auto acks = Await(client.WriteStorageObjectsAsync(WriteStorageObjectsRequest{{object}}));
    ASSERT_EQ(acks->Acks.size(), 1u);
    const auto read = Await(
        client.ReadStorageObjectsAsync(ReadStorageObjectsRequest{{{"PlayerData", "Level", login->UserId}}}));
    ASSERT_EQ(read->Objects.size(), 1u);
    EXPECT_EQ(read->Objects[0].Value, object.Value);
    // The version from the write's answer is the one that a read reports, so a client can write
    // again without reading first.
    EXPECT_EQ(read->Objects[0].Version, acks->Acks[0].Version);

    // Without the current version of the object the client can't replace it.
    EXPECT_EQ(RefusalOf(client.WriteStorageObjectsAsync(WriteStorageObjectsRequest{{object}})),
              GrpcStatusCode::INVALID_ARGUMENT);
    object.Version = acks->Acks[0].Version;
    EXPECT_EQ(RefusalOf(client.WriteStorageObjectsAsync(WriteStorageObjectsRequest{{object}})),
              GrpcStatusCode::OK);
    // A refusal for a wrong version is no reason to sign in again.
    EXPECT_EQ(Owner.Calls, 0);
}

TEST_F(NakamaHttpClientTest, OnlyARefusedSessionAsksForANewLogin) {
    NakamaHttpClient client = ClientOf("401 Unauthorized", R"({"code":16,"message":"over"})");
    const AuthenticateEmailRequest login{.Account = AccountEmail{"somebody", "wrong"}, .Create = false};
    // Here UNAUTHENTICATED means a wrong password, not a session that is over. The owner isn't
    // called, and the old session stays.
    EXPECT_EQ(RefusalOf(client.AuthenticateEmailAsync(login)), GrpcStatusCode::UNAUTHENTICATED);
    EXPECT_EQ(Received().size(), 1u);
    EXPECT_EQ(Owner.Calls, 0);
    EXPECT_EQ(client.Session()->Token, Token);

    EXPECT_EQ(RefusalOf(client.GetAccountAsync()), GrpcStatusCode::UNAUTHENTICATED);
    EXPECT_EQ(Owner.Calls, 1);
    // This operation reads its answer in another way.
    EXPECT_EQ(RefusalOf(client.CreateAccountTemplateDebugAsync(std::nullopt)),
              GrpcStatusCode::UNAUTHENTICATED);
    EXPECT_EQ(Owner.Calls, 2);
    // One request for each of the three calls: the client doesn't repeat a refused one by itself.
    EXPECT_EQ(Received().size(), 3u);

    // Sent with the old session, which is replaced before the answer is handled. The refusal
    // concerns a token no longer in use, so asking for another login would be wrong.
    const auto late = client.GetAccountAsync();
    client.AssignSession(NakamaSession(Token + "new"));
    EXPECT_EQ(RefusalOf(late), GrpcStatusCode::UNAUTHENTICATED);
    EXPECT_EQ(Owner.Calls, 2);
}

TEST_F(NakamaHttpClientTest, TellsRefusalsFromOtherFailures) {
    // Code and Message are taken from the body only if they have the right types. The third body
    // has a text as its code and a number as its message, so both are ignored: the code is 0 and
    // the message is made from the HTTP status.
    const struct {
        const char* Status;
        const char* Body;
        int Code;
        const char* Message;
    } refusals[] = {
        {"404 Not Found", R"({"code":5,"message":"x"})", 5, "x"},
        {"500 Error", "<html>no JSON</html>", 0, "HTTP 500 InternalServerError"},
        {"400 Bad Request", R"({"code":"3","message":7})", 0, "HTTP 400 BadRequest"},
        {"409 Conflict", R"([])", 0, "HTTP 409 Conflict"},
    };
    for (const auto& refusal : refusals) {
        NakamaHttpClient client = ClientOf(refusal.Status, refusal.Body);
        // Callbacks append to it, so a second callback before the check would show up as well.
        std::string outcome;
        client.GetAccount([&](const auto&) { outcome += "success"; },
                          [&](const ApiResponseException& error) {
                              outcome += fmt::format("{} {} {}", error.HttpStatusCode,
                                                     int(error.GrpcStatusCode), error.what());
                          },
                          [&](const std::exception&) { outcome += "other"; });
        while (outcome.empty()) Await(tasks::NextFrame());
        // atoi stops at the first character that isn't a digit, so "404 Not Found" gives 404.
        EXPECT_EQ(outcome, fmt::format("{} {} {}", std::atoi(refusal.Status), refusal.Code, refusal.Message));
    }
    // Fields of a nested "error" object are kept as extra data too.
    EXPECT_EQ(ApiResponseException(500, R"({"error":{"reason":"r"}})").ExtraData[0].second, Json("r"));

    // JSON that breaks off, a number in place of an object and an object in place of a text are
    // all errors.
    for (const char* broken : {R"({"user":{"id":"i")", R"({"user":7})", R"({"devices":[{"id":{}}]})"}) {
        EXPECT_THROW(Await(ClientOf("200 OK", broken).GetAccountAsync()), JsonError) << broken;
    }
    // An answer with no text, or one that isn't a JSON object, counts as no message and not as an
    // error.
    EXPECT_EQ(Await(ClientOf("200 OK", "").GetAccountAsync()), std::nullopt);
    EXPECT_EQ(Await(ClientOf("200 OK", " [1]").GetAccountAsync()), std::nullopt);

    // A server that never answers, and the shortest possible time-out.
    LoopbackServer silent([](const auto&) { return std::nullopt; });
    NakamaHttpClient client = ClientOf(silent.Port());
    client.SetTimeout(1);
    EXPECT_THROW(Await(client.GetAccountAsync()), Error);
}

TEST_F(NakamaHttpClientTest, OnlyACompleteLoginReplacesTheSession) {
    // None of these answers holds a usable session. The refresh must fail before it touches the
    // current one.
    for (const char* answer : {"", "{}", R"({"token":"no token"})", R"({"token":"a.e30.b"})"}) {
        NakamaHttpClient client = ClientOf("200 OK", answer);
        EXPECT_THROW(Await(client.SessionRefreshAsync(SessionRefreshRequest{"t"})), FormatError) << answer;
        EXPECT_EQ(client.Session()->Token, Token);
    }
    // Stored text that can't be read gives no session instead of an exception, so the caller can
    // go on to a normal login.
    EXPECT_EQ(NakamaSession::Restore(""), std::nullopt);
    EXPECT_EQ(NakamaSession::Restore("damaged"), std::nullopt);
    EXPECT_EQ(NakamaSession::Restore(Token)->UserId, "u");
}

TEST_F(NakamaHttpClientTest, SendsWhatIsSetAndNothingElse) {
    // Sent is the request as Received stores it. Each query parameter ends with "&", the last one
    // too. In bodies, a missing message is "null", a message with nothing set is "{}", an empty
    // list is still sent as "[]", and an enum goes by its name.
    const struct {
        std::function<void(NakamaHttpClient&)> Call;
        const char* Sent;
    } cases[] = {
        {[](auto& client) {
             client.AuthenticateDevice(AuthenticateDeviceRequest{.Account = AccountDevice{"d"}}, {});
         },
         R"(POST /v2/account/authenticate/device?utc_offset=0& {"id":"d"})"},
        {[](auto& client) {
             // Query values are percent-encoded byte by byte as UTF-8, so "ü" becomes %C3%BC,
             // while "~" stays as it is. Create appears because it was set, unlike in the case
             // before.
             client.AuthenticateDevice(AuthenticateDeviceRequest{.Create = false, .TeskerId = "a&b=ü~"}, {});
         },
         "POST /v2/account/authenticate/device?create=false&tesker_id=a%26b%3D%C3%BC~&utc_offset=0& null"},
        {[](auto& client) {
             // The slash in the id becomes %2F, so the id remains a single part of the path. The
             // numbers are sent even when they are 0, but the sort order, which isn't set, is left
             // out.
             client.ListLeaderboardRecords(ListLeaderboardRecordsRequest{.LeaderboardId = "a b/.."}, {});
         },
         "GET /v2/leaderboard/a%20b%2F..?limit=0&offset=0& "},
        {[](auto& client) {
             // An order that is set but empty is sent, and a list repeats its name for each
             // element, including an empty one.
             client.ListLeaderboardRecords(ListLeaderboardRecordsRequest{{"b", ""}, "a", "", 1, 2}, {});
         },
         "GET /v2/leaderboard/a?sort_order=&limit=1&offset=2&owner_ids=b&owner_ids=& "},
        {[](auto& client) {
             client.ListChannelMessages(ListChannelMessagesRequest{.ChannelId = "..", .Forward = false}, {});
         },
         "GET /v2/channel/..?forward=false& "},
        {[](auto& client) { client.LinkApple(std::nullopt, {}); }, "POST /v2/account/link/apple null"},
        {[](auto& client) { client.LinkApple(AccountApple(), {}); }, "POST /v2/account/link/apple {}"},
        {[](auto& client) { client.UnlinkApple(AccountApple{""}, {}); },
         R"(POST /v2/account/unlink/apple {"token":""})"},
        {[](auto& client) { client.ClaimGifts(ClaimGiftsReq(), {}); },
         R"(POST /v2/gifts/claim {"gift_ids":[]})"},
        {[](auto& client) { client.UpdateCheck(UpdateCheckRequest(), {}); },
         R"(POST /v2/updatecheck {"platform":"ANDROID"})"},
        {[](auto& client) {
             client.OneSignalSendStringNotificationDebug(
                 OneSignalSendStringNotificationDebugRequest{{{"\"", "\x01\x1f\t\\/ü"}}}, {});
         },
         R"(POST /v2/one_signal/send_string {"content":{"\"":"\u0001\u001F\t\\/ü"}})"},
    };
    NakamaHttpClient client = ClientOf("200 OK", "{}");
    for (const auto& each : cases) {
        // The calls have no callbacks, so a growing list is the sign that the request has arrived.
        const auto before = Received().size();
        each.Call(client);
        while (Received().size() == before) Await(tasks::NextFrame());
        EXPECT_EQ(Received().back(), each.Sent);
    }
}

TEST_F(NakamaHttpClientTest, FailsThroughTheTaskWhenItCannotSend) {
    NakamaHttpClient client = ClientOf("200 OK", "{}");
    // The leaderboard's id belongs in the path and isn't set. The call itself returns normally,
    // and the error comes out when the result is asked for.
    EXPECT_THROW(client.ListLeaderboardRecordsAsync(ListLeaderboardRecordsRequest()).Result(),
                 NullReferenceError);
    EXPECT_THROW(client.LinkFacebookAsync(std::nullopt).Result(), NullReferenceError);
    EXPECT_THROW(client.AssociateTeskerIdAsync(std::nullopt).Result(), NullReferenceError);
    client.AssignSession(std::nullopt);
    // Without a session this request can't be sent, while asking for the version needs none.
    EXPECT_THROW(client.GetAccountAsync().Result(), InvalidOperationError);
    EXPECT_NO_THROW(Await(client.VersionAsync()));
    // Just the version request has reached the server; the four calls that failed sent nothing.
    EXPECT_EQ(Received().size(), 1u);
}

TEST_F(NakamaHttpClientTest, ReadsAnswersLeniently) {
    // Starts a new server for each answer. The result is dereferenced, so the answer must be a
    // JSON object.
    const auto read = [&](const std::string& answer) {
        return *Await(ClientOf("200 OK", answer).CodeGenEchoAsync(CodegenEchoMessage()));
    };
    const CodegenEchoMessage message = read(
        R"( {"filled_int32":"12", "filled_int64":"9007199254740993", "filled_bool":"TRUE", "filled_double":"0.5",)"
        R"("filled_enum":"enum_val_2","string_enum_map":{"a":1,"b":"1","c":7},"int32_list_multi_item":null,"bool_list_empty":7,"string_list_empty":{},"Filled_String":"x"})");
    EXPECT_EQ(message.FilledInt32, 12);
    // This is 2^53 + 1, which a double can't hold. Reading the number through a double would give
    // 9007199254740992.
    EXPECT_EQ(message.FilledInt64, 9007199254740993);
    EXPECT_TRUE(message.FilledBool);
    EXPECT_EQ(message.FilledDouble, 0.5);
    // Names of enum values must match in upper and lower case. An unknown name falls back to the
    // first value, as the unknown number 7 does below.
    EXPECT_EQ(message.FilledEnum, EnumValue::ENUM_VAL_1);
    EXPECT_EQ(message.StringEnumMap.at("a"), EnumValue::ENUM_VAL_2);
    EXPECT_EQ(message.StringEnumMap.at("b"), EnumValue::ENUM_VAL_2);
    EXPECT_EQ(message.StringEnumMap.at("c"), EnumValue::ENUM_VAL_1);
    // The field came as "Filled_String", and a name with other capitals is not the same field.
    EXPECT_EQ(message.FilledString, std::nullopt);
    // "null" means no value everywhere, and a name may end with half a letter.
    const CodegenEchoMessage nulls =
        read(R"({"filled_string":"ab\uD83D","string_string_map":{"a":null},"filled_message":null,)"
             R"("string_list_multi_item":["a",null],"message_list_multi_item":[null,{"int32_field":1}]})");
    // The first half of a surrogate pair without its second half is replaced by U+FFFD instead of
    // failing the whole answer.
    EXPECT_EQ(nulls.FilledString, "ab\uFFFD");
    EXPECT_EQ(nulls.StringStringMap.at("a"), "");
    EXPECT_THAT(nulls.StringListMultiItem, ElementsAre("a", ""));
    // A null in a list keeps its place as an empty message, so the elements after it keep their
    // index.
    ASSERT_EQ(nulls.MessageListMultiItem.size(), 2u);
    EXPECT_EQ(nulls.MessageListMultiItem[1].Int32Field, 1);
    // 2147483648 is one more than an int32 can hold. Numbers are stricter than texts and lists:
    // null, fractions and texts that aren't entirely a number are errors.
    for (const char* wrong : {"2147483648", "1.5", "null", R"("")", R"("1x")"}) {
        EXPECT_THROW(read(fmt::format(R"({{"filled_int32":{}}})", wrong)), JsonError) << wrong;
    }
}

TEST_F(NakamaHttpClientTest, AnUnknownRefusalOfAProfileIsNoSuccess) {
    // A missing or null result means success, but an unknown number or name must become REFUSED.
    // The fallback used for other enums, the first value, would turn such a refusal into SUCCESS.
    const std::pair<const char*, UpdatePlayerProfileResult> cases[] = {
        {"{}", UpdatePlayerProfileResult::SUCCESS},
        {R"({"result":null})", UpdatePlayerProfileResult::SUCCESS},
        {R"({"result":"SUCCESS"})", UpdatePlayerProfileResult::SUCCESS},
        {R"({"result":"0"})", UpdatePlayerProfileResult::SUCCESS},
        {R"({"result":2})", UpdatePlayerProfileResult::INVALID_COUNTRY_CODE},
        {R"({"result":3})", UpdatePlayerProfileResult::REFUSED},
        {R"({"result":"INVALID_AVATAR"})", UpdatePlayerProfileResult::REFUSED},
    };
    for (const auto& [answer, result] : cases) {
        NakamaHttpClient client = ClientOf("200 OK", answer);
        EXPECT_EQ(Await(client.UpdatePlayerProfileAsync(UpdatePlayerProfileReq()))->Result, result) << answer;
    }
}

TEST_F(NakamaHttpClientTest, CallsOneCallbackEvenWhenItThrowsOrTheClientHasGone) {
    LogCapture log;
    std::string calls;
    // The client is a temporary that is gone at the end of this statement, while its request is
    // still under way. The callback must run all the same.
    ClientOf("200 OK", "{}")
        .GetAccount(
            [&](const auto&) {
                calls += "success";
                throw Error("broken callback");
            },
            [&](const auto&) { calls += "refused"; }, [&](const auto&) { calls += "failed"; });
    while (calls.empty()) Await(tasks::NextFrame());
    // Leaves one more frame in which a wrong second callback could run, since the exception must
    // not lead to "failed".
    Await(tasks::NextFrame());
    EXPECT_EQ(calls, "success");
    // The exception of the callback ends up in the log and doesn't reach the loop above.
    EXPECT_TRUE(log.Contains(LogLevel::Exception, "broken callback"));
}

TEST_F(NakamaHttpClientTest, TellsTheServerItsCookiesAgain) {
    NakamaHttpClient client =
        ClientOf("200 OK", "{}", "Set-Cookie: a=1; Path=/\r\nSet-Cookie: b=2; Path=/\r\n");
    EXPECT_EQ(client.GetCookieString(), "");
    Await(client.GetAccountAsync());
    // Only the names and values are kept; attributes such as Path are dropped.
    EXPECT_EQ(client.GetCookieString(), "a=1;b=2");
    Await(client.GetAccountAsync());
    // The first request was sent before any cookie was known. The second must have both, in either
    // order.
    EXPECT_THAT(Heads(), ElementsAre(Not(HasSubstr("Cookie")),
                                     AllOf(HasSubstr("Cookie: "), HasSubstr("a=1"), HasSubstr("b=2"))));
}

}  // namespace
}  // namespace ombrik
