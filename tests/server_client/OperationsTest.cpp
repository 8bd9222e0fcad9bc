/*
 * Runs the operations of NakamaHttpClient through two tests. Entries made from Operations.inc pair
 * an operation's name with the names of its messages and a function that calls it; SampleMessages
 * supplies the JSON for both messages. The first test sends each sample request to a loopback
 * server and compares the raw HTTP text with one built from Cases and the sets of exceptions, then
 * compares the answer, read and written again, with its sample. The second makes the same calls on
 * a client for the "local" scheme and checks which are refused as unimplemented.
 */
#include <fmt/format.h>
#include <gmock/gmock.h>

#include <algorithm>
#include <map>
#include <set>

#include "platform/core/Clock.h"
#include "platform/data/JsonReader.h"
#include "platform/data/JsonWriter.h"
#include "platform/scene/Engine.h"
#include "platform/system/LoopbackServer.h"
#include "server_client/NakamaHttpClient.h"
#include "server_client/messages/Accounts.h"
#include "server_client/messages/Configuration.h"
#include "server_client/messages/Diagnostics.h"
#include "server_client/messages/Events.h"
#include "server_client/messages/Gifts.h"
#include "server_client/messages/Leaderboards.h"
#include "server_client/messages/LiveFeatures.h"
#include "server_client/messages/Storage.h"
#include "tests/StepUntil.h"
#include "tests/server_client/SampleMessages.h"

namespace ombrik {
namespace {

// Ties an operation to the start of the HTTP request it must produce. Operation is looked up in
// Operations, so it has to be spelled exactly as in Operations.inc.
struct Case {
    const char* Operation;
    const char* Sent;  // method, path and query of its sample request
};
// The values in paths and queries come from SampleMessages, so the two change together: the sample
// of SleepReq has a duration of 8, hence "?duration=8&". Each query parameter, the last one too,
// is followed by "&". The first test fails if an operation has no entry here.
const Case Cases[] = {
    {"AuthenticateApple", "POST /v2/account/authenticate/apple?create=true&"},
    {"AuthenticateDevice", "POST /v2/account/authenticate/device?create=true&tesker_id=t&utc_offset=10&"},
    {"AuthenticateEmail", "POST /v2/account/authenticate/email?create=true&"},
    {"AuthenticateEmailRequestCode", "POST /v2/login/email/get_code"},
    {"AuthenticateEmailVerifyCode", "POST /v2/login/email/verify_code"},
    {"AuthenticateFacebook", "POST /v2/account/authenticate/facebook?create=true&sync=true&"},
    {"AuthenticateFacebookInstantGame", "POST /v2/account/authenticate/facebookinstantgame?create=true&"},
    {"AuthenticateGameCenter", "POST /v2/account/authenticate/gamecenter?create=true&"},
    {"AuthenticateGoogle", "POST /v2/account/authenticate/google/code?create=true&"},
    {"SessionRefresh", "POST /v2/account/session/refresh"},
    {"ReadStorageObjects", "POST /v2/storage"},
    {"WriteStorageObjects", "PUT /v2/storage"},
    {"DeleteStorageObjects", "PUT /v2/storage/delete"},
    {"LinkApple", "POST /v2/account/link/apple"},
    {"LinkDevice", "POST /v2/account/link/device"},
    {"LinkEmail", "POST /v2/account/link/email"},
    {"LinkEmailRequestCode", "POST /v2/link/email/get_code"},
    {"LinkEmailVerifyCode", "POST /v2/link/email/verify_code"},
    {"LinkFacebook", "POST /v2/account/link/facebook?sync=true&"},
    {"LinkFacebookInstantGame", "POST /v2/account/link/facebookinstantgame"},
    {"LinkGameCenter", "POST /v2/account/link/gamecenter"},
    {"LinkGoogle", "POST /v2/account/link/google/code"},
    {"UnlinkApple", "POST /v2/account/unlink/apple"},
    {"UnlinkDevice", "POST /v2/account/unlink/device"},
    {"UnlinkEmail", "POST /v2/account/unlink/email"},
    {"UnlinkFacebook", "POST /v2/account/unlink/facebook"},
    {"UnlinkFacebookInstantGame", "POST /v2/account/unlink/facebookinstantgame"},
    {"UnlinkGameCenter", "POST /v2/account/unlink/gamecenter"},
    {"UnlinkGoogle", "POST /v2/account/unlink/google"},
    {"GetAccount", "GET /v2/account"},
    {"UpdateAccount", "PUT /v2/account"},
    {"DeleteAccount", "POST /v2/account/delete"},
    {"MergeAccount", "POST /v2/account/merge"},
    {"AssociateTeskerId", "PUT /v2/account/associate_tesker_id/i"},
    {"UnlinkTeskerId", "DELETE /v2/account/unlink_tesker_id/i"},
    {"ImportFacebookFriends", "POST /v2/friend/facebook?reset=true&"},
    {"CreateAccountTemplateDebug", "POST /v2/account/template/create/debug"},
    {"RestoreAccountTemplateDebug", "POST /v2/account/template/restore/debug"},
    {"FeatureInstanceList", "POST /v2/feature_instances/list"},
    {"OmbrikBattlePassGetConfigs", "POST /v2/ombrik_battlepass/configs"},
    {"GetPlayerProfile", "POST /v2/player_profile"},
    {"GetPlayerProfiles", "POST /v2/player_profiles"},
    {"GetPlayerProfilesWithFallback", "POST /v2/player_profiles/fallback"},
    {"UpdatePlayerProfile", "POST /v2/player_profile/update"},
    {"ListLeaderboardPlayerDataRecords",
     "GET /v2/leaderboard/player_data/l?sort_order=s&limit=5&offset=6&owner_ids=o&"},
    {"ListLeaderboardPlayerDataRecordsAroundOwner", "GET /v2/leaderboard/player_data/l/owner/o?limit=5&"},
    {"ListLeaderboardRecords", "GET /v2/leaderboard/l?sort_order=s&limit=5&offset=6&owner_ids=o&"},
    {"ListLeaderboardRecordsAroundOwner", "GET /v2/leaderboard/l/owner/o?limit=5&"},
    {"WriteLeaderboardRecord", "POST /v2/leaderboard/record/write"},
    {"DebugCreateLeaderboard", "POST /v2/debug/leaderboard/create"},
    {"DeleteLeaderboardRecord", "DELETE /v2/leaderboard/l"},
    {"LeaderboardDeleteOwnersOlderThan", "POST /v2/leaderboard/cleanup/delete"},
    {"GetPendingGifts", "POST /v2/gifts"},
    {"ClaimGifts", "POST /v2/gifts/claim"},
    {"SendGiftsDebug", "POST /v2/gifts/send/debug"},
    {"InvitationsSync", "POST /v2/invitations"},
    {"InvitationsAccept", "POST /v2/invitations/accept"},
    {"InvitationsAcceptDebug", "POST /v2/invitations/accept/debug"},
    {"CollectList", "POST /v2/collect/list"},
    {"StoryEventList", "POST /v2/story_event/list"},
    {"StoryEventSync", "POST /v2/story_event/sync"},
    {"StoryEventVote", "POST /v2/story_event/vote"},
    {"ListChannelMessages", "GET /v2/channel/c?limit=5&forward=true&cursor=c&"},
    {"GetPlaxonConfig", "POST /v2/plaxonconfig/get"},
    {"GetPlaxonConfigWithFallback", "POST /v2/plaxonconfig/get/fallback"},
    {"SetPlaxonConfigDebug", "POST /v2/plaxonconfig"},
    {"GetUserClientAttributes", "POST /v2/user/client/attributes"},
    {"GetCompetitiveEventsMinVersion", "POST /v2/competitive_events/min_version"},
    {"ResetCompetitiveEventsMinVersion", "POST /v2/competitive_events/min_version/reset"},
    {"ScheduleFeatureRound", "PUT /v2/feature_rounds"},
    {"GetScheduledFeatureRounds", "GET /v2/feature_rounds"},
    {"GetNotFinishedFeatureRounds", "GET /v2/feature_rounds/not_finished"},
    {"DeleteFeatureRound", "DELETE /v2/feature_rounds?feature_id=f&round_id=r&"},
    {"DeleteFeatureRounds", "DELETE /v2/feature_rounds/feature?id=i&"},
    {"AddUpdateCheckRule", "POST /v2/updatecheck/add_rule"},
    {"RemoveUpdateCheckRule", "POST /v2/updatecheck/remove_rule"},
    {"ClearAllUpdateCheckRules", "DELETE /v2/updatecheck"},
    {"UpdateCheck", "POST /v2/updatecheck"},
    {"Readiness", "GET /readiness"},
    {"Version", "GET /v2/version"},
    {"ServerTime", "GET /v2/server_time"},
    {"Echo", "GET /v2/echo"},
    {"CodeGenEcho", "POST /v2/codegen/echo"},
    {"Codegen", "POST /v2/codegen/ignore"},
    {"Sleep", "GET /v2/debug/sleep?duration=8&"},
    {"StopHammertime", "GET /v2/hammertime"},
    {"OneSignalSendStringNotificationDebug", "POST /v2/one_signal/send_string"},
    {"OneSignalSendTemplateNotificationDebug", "POST /v2/one_signal/send_template"},
    {"AddRewardItemsDebug", "POST /v2/reward_items/add/debug"},
    {"DeleteRewardItemsDebug", "POST /v2/reward_items/delete/debug"},
};

// The few operations with special rules.
const std::set<std::string_view> WithServerKey = {"AuthenticateApple",
                                                  "AuthenticateDevice",
                                                  "AuthenticateEmail",
                                                  "AuthenticateFacebook",
                                                  "AuthenticateEmailRequestCode",
                                                  "AuthenticateEmailVerifyCode",
                                                  "AuthenticateGameCenter",
                                                  "AuthenticateGoogle",
                                                  "AuthenticateFacebookInstantGame",
                                                  "SessionRefresh",
                                                  "Version",
                                                  "Echo"};
// These are expected to send no Grpc-metadata headers. The sets are independent of each other:
// AuthenticateEmail is in all three, so it is expected with the server key, without metadata and
// with just its account as the body.
const std::set<std::string_view> WithoutMetadata = {"AuthenticateEmail", "CreateAccountTemplateDebug",
                                                    "RestoreAccountTemplateDebug",
                                                    "OmbrikBattlePassGetConfigs"};
// The body of these is the "account" member alone, while other members such as create, sync or
// reset move to the query. Their sample requests must therefore have an "account".
// AuthenticateEmailRequestCode is not among them and sends its whole message, create included.
const std::set<std::string_view> WithAccountAsBody = {
    "AuthenticateApple",    "AuthenticateDevice",     "AuthenticateEmail", "AuthenticateFacebook",
    "AuthenticateGoogle",   "AuthenticateGameCenter", "LinkFacebook",      "AuthenticateFacebookInstantGame",
    "ImportFacebookFriends"};

// Finds a sample by the exact class name, so "FeatureId" gives {"id":"i"}. The returned view
// points at constant text and stays valid for the whole run.
std::string_view SampleOf(std::string_view message) {
    const auto* found =
        std::ranges::find(SampleMessages, message, [](const auto& sample) { return sample.first; });
    // No sample means a class without members, whose JSON is an empty object.
    return found == std::end(SampleMessages) ? "{}" : found->second;
}

// Writes an answer back to JSON, so that answers of all types can be compared as text with the
// sample they were read from. A missing answer becomes "none", which is not JSON and so matches no
// sample.
template <class Answer>
std::string TextOf(const std::optional<Answer>& answer) {
    return answer ? JsonWriter().Write(*answer).ToText() : "none";
}

// Steps until the task is done and only then asks for its result. A refusal is not caught here, so
// it leaves as an ApiResponseException, which the second test relies on.
template <class Answer>
std::string Await(const Task<std::optional<Answer>>& task) {
    StepUntil([&] { return task.IsDone(); });
    return TextOf(task.Result());
}

// The counterpart of Await for the form with callbacks. A refusal does not throw here but becomes
// the returned text, so in the first test it shows up as an answer that differs from the sample.
template <class Answer, class Call>
std::string AwaitCallback(const Call& call) {
    // Empty until one of the two callbacks has run, which is what ends the wait. Both write to
    // this local by reference, so the function must not return before that.
    std::optional<std::string> answer;
    call([&](const std::optional<Answer>& message) { answer = TextOf(message); },
         [&](const ApiResponseException& refusal) { answer = refusal.what(); });
    StepUntil([&] { return answer.has_value(); });
    return answer.value();
}

// Gives operations with different message types one common shape, so that the tests can loop over
// them.
struct Operation {
    // Request and Answer are class names that serve as keys for SampleOf. The real types are fixed
    // inside Call.
    std::string_view Request;
    std::string_view Answer;
    // Calls the operation in all its forms, and returns the answers.
    std::vector<std::string> (*Call)(NakamaHttpClient& client, std::string_view request);
};
// Operations.inc is expanded with the three macros below, so each operation listed there becomes
// an entry without further work here. The lambdas capture nothing, which lets them convert to the
// plain function pointer in Call. The awaited form runs first and the one with callbacks second,
// since a braced list is evaluated from left to right; an AWAITABLE_OPERATION has only the awaited
// form and returns a single answer.
const std::map<std::string_view, Operation> Operations = {
#define OPERATION_WITHOUT_REQUEST(Name, Answer, ...)                                                  \
    {#Name, {"", #Answer, [](NakamaHttpClient& client, std::string_view) {                            \
                 const auto call = [&](auto success, auto fail) { client.Name(success, fail); };      \
                 return std::vector{Await(client.Name##Async()), AwaitCallback<struct Answer>(call)}; \
             }}},
#define AWAITABLE_OPERATION(Name, Request, Answer, ...)                                            \
    {#Name, {#Request, #Answer, [](NakamaHttpClient& client, std::string_view request) {           \
                 return std::vector{Await(client.Name##Async(ReadJson<struct Request>(request)))}; \
             }}},
#define OPERATION(Name, Request, Answer, ...)                                                                \
    {#Name, {#Request, #Answer, [](NakamaHttpClient& client, std::string_view text) {                        \
                 const auto request = ReadJson<struct Request>(text);                                        \
                 const auto call = [&](auto success, auto fail) { client.Name(request, success, fail); };    \
                 return std::vector{Await(client.Name##Async(request)), AwaitCallback<struct Answer>(call)}; \
             }}},
#include "server_client/Operations.inc"
};

// Compares requests as whole text, so the order of the headers and the exact form of the JSON
// count as well.
TEST(OperationsTest, EachSendsItsRequestAndReadsItsAnswer) {
    Engine::Reset();
    // Stops the clock at 1234 seconds after the Unix epoch, the value expected below in
    // Grpc-metadata-SentAt.
    Clock::ReplaceUtc([] { return DateTime::UnixEpoch() + TimeSpan::FromSeconds(1234); });
    std::string received;
    std::string answer;
    // The handler uses both strings by reference. They are declared before the server so that they
    // outlive it, and the loop sets the answer before each call.
    LoopbackServer server([&](const LoopbackServer::Request& request) {
        // Each request replaces the text of the one before.
        received = request.Head + request.Body;
        return LoopbackServer::Answer("200 OK", answer);
    });
    // The version "1.2" and the platform "Linux" come back in the expected metadata headers, so
    // they must be changed in both places.
    NakamaHttpClient client("http", "127.0.0.1", server.Port(), "key", nullptr, true, 15, "1.2", "Linux");
    // The sample of Session carries this same token, also as its refresh token. The expected
    // Bearer header thus stays right even if the client takes over the session from an answer in
    // the middle of the loop.
    const std::string token = "a.eyJleHAiOjIsInVpZCI6InUifQ.b";
    client.AssignSession(NakamaSession(token));

    for (const auto& [name, sent] : Cases) {
        // A name that is not in Operations throws here and ends the test.
        const Operation& operation = Operations.at(name);
        const std::string_view request = SampleOf(operation.Request);
        answer = SampleOf(operation.Answer);

        // The method is the text before the first space: "DELETE /v2/leaderboard/l" gives
        // "DELETE".
        const std::string_view method = std::string_view(sent).substr(0, std::string_view(sent).find(' '));
        // The expected text is put together in the order in which the client writes it: request
        // line, Host, Accept, metadata, authorization, then length and body.
        std::string expected = fmt::format(
            "{} HTTP/1.1\r\nHost: 127.0.0.1:{}\r\nAccept: application/json\r\n", sent, server.Port());
        if (!WithoutMetadata.contains(name)) {
            expected +=
                "Grpc-metadata-Version: 1.2\r\nGrpc-metadata-Platform: Linux\r\nGrpc-metadata-SentAt: "
                "1234\r\n";
        }
        // The operations in WithServerKey identify the game with Basic authorization, the others
        // the player with the token of the assigned session.
        expected +=
            "Authorization: " + (WithServerKey.contains(name) ? "Basic a2V5Og==" : "Bearer " + token) +
            "\r\n";
        std::string body(request);
        // For ImportFacebookFriends, {"account":{"token":"t"},"reset":true} becomes {"token":"t"},
        // and reset is found in the query instead.
        if (WithAccountAsBody.contains(name)) body = Json::Parse(request).At("account").ToText();
        // The id is already in the path, so this PUT has an empty body and a Content-Length of 0.
        // The string_view makes the comparison one of text, as name is a plain pointer.
        if (name == std::string_view("AssociateTeskerId")) body.clear();
        // POST and PUT state their length even for an empty body; {"token":"t"} gives
        // "Content-Length: 13". GET and DELETE have neither length nor body, just the blank line
        // that ends the headers.
        if (method == "POST" || method == "PUT")
            expected += fmt::format("Content-Length: {}\r\n\r\n{}", body.size(), body);
        else
            expected += "\r\n";

        // Call has finished all its forms before the first check. Since the answer was parsed into
        // its class and written again, a member that is lost, renamed or put in another order on
        // the way makes it differ from the sample.
        for (const std::string& read : operation.Call(client, request)) {
            EXPECT_EQ(received, expected);
            EXPECT_EQ(read, answer) << name;
        }
    }
    // Each case was found in Operations above, so with no name listed twice, equal sizes mean that
    // no operation is left without a case.
    EXPECT_EQ(std::size(Cases), Operations.size());
}

// Tells operations that the local server does not offer from those that fail inside it. A refusal
// with another code passes, because the samples are only placeholders and need not suit the
// server's data.
TEST(OperationsTest, TheLocalServerAnswersAllThatItOffers) {
    Engine::Reset();
    std::vector<std::string_view> notOffered;
    for (const auto& [name, operation] : Operations) {
        // Each operation gets its own client, which signs in with a device before the call.
        NakamaHttpClient client("local", "", 0, "ombrik-local", nullptr, true, 15, "1.2", "Linux");
        Await(client.AuthenticateDeviceAsync(AuthenticateDeviceRequest{.Account = AccountDevice{"device"}}));
        try {
            // The answers are ignored. A refusal of the awaited form throws before the form with
            // callbacks is tried, so an operation is noted at most once.
            operation.Call(client, SampleOf(operation.Request));
        } catch (const ApiResponseException& refusal) {
            // A failed expectation does not stop the loop, so one run reports every operation that
            // ends in INTERNAL.
            EXPECT_NE(refusal.GrpcStatusCode, GrpcStatusCode::INTERNAL) << name << ": " << refusal.what();
            if (refusal.GrpcStatusCode == GrpcStatusCode::UNIMPLEMENTED) notOffered.push_back(name);
        }
    }
    // ElementsAre demands exactly these names in this order. The map is walked in sorted order, so
    // the list must stay alphabetical, and a name has to be removed once the local server offers
    // that operation.
    EXPECT_THAT(notOffered,
                testing::ElementsAre(
                    "AuthenticateEmailRequestCode", "AuthenticateEmailVerifyCode", "DebugCreateLeaderboard",
                    "ImportFacebookFriends", "InvitationsAcceptDebug", "LeaderboardDeleteOwnersOlderThan",
                    "LinkEmailRequestCode", "LinkEmailVerifyCode", "OneSignalSendStringNotificationDebug",
                    "OneSignalSendTemplateNotificationDebug", "ScheduleFeatureRound", "SetPlaxonConfigDebug",
                    "Sleep"));
}

}  // namespace
}  // namespace ombrik
