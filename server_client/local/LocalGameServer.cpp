/*
 * Serves the game's requests inside the program, in place of a server on the network. SendAsync
 * and the handler from OverHttp both end in Handle, which admits one request at a time and turns
 * errors into responses. Answer then finds the route, checks who is asking and calls the function
 * from the table. The world from the content file stays in memory, while the players' state is
 * written to its file after a change. The text written last is kept in _written, to undo a request
 * that fails.
 */
#include "server_client/local/LocalGameServer.h"

#include <fmt/format.h>

#include <algorithm>

#include "platform/content/Assets.h"
#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/data/Base64.h"
#include "platform/data/TextCase.h"
#include "platform/scene/Engine.h"
#include "platform/system/Build.h"
#include "server_client/local/Answers.h"
#include "server_client/messages/Configuration.h"
#include "server_client/messages/Diagnostics.h"

namespace ombrik {
namespace {

using namespace localServer;

// An empty message: whatever its type is, it means no, none or nothing.
Json Nothing(LocalRequest&) { return Json::Members(); }
Json Echo(LocalRequest& request) { return request.Body; }
Json TellIps(LocalRequest&) { return ToAnswer(EchoResponse{{"127.0.0.1"}}); }
Json TellVersion(LocalRequest&) { return ToAnswer(StringValue{build::Version()}); }
Json TellTime(LocalRequest& request) { return ToAnswer(ServerTime{request.Now.ToUnixSeconds()}); }
Json AdviseNoUpdate(LocalRequest&) {
    return ToAnswer(UpdateCheckResponse{.Action = UpdateCheckAction::NONE});
}

// Sends the file as it is. Whether it is valid is the client's business.
Json TellOffers(LocalRequest& request) {
    const std::string& file = LocalGameServer::OffersFile;
    // The asset is used unless OffersFile names a file. Once Document is set, Answer sends that
    // text and ignores the JSON returned here, and DocumentName becomes the Content-Location
    // header.
    request.Document = file.empty() ? Assets::ReadText("liveops/Offers.json") : Files::Read(file);
    if (!request.Document) throw Refusal(GrpcStatusCode::NOT_FOUND, file + " does not exist.");
    request.DocumentName = file.empty() ? "assets/liveops/Offers.json" : file;
    return {};
}
// The shop routes all get this one file, whatever bundle_id and file the path names.
Json TellShop(LocalRequest& request) {
    request.Document = Assets::ReadText("liveops/Shop.json");
    request.DocumentName = "assets/liveops/Shop.json";
    return {};
}

// What Answer demands before it calls the function: nothing, the server key in the Authorization
// header, or the token of a session, which also determines the UserId of the request.
enum class Access { Anybody, ServerKey, Session };

// The method must be equal, and the path is compared part by part. A name in braces accepts any
// text for its part, which the function then reads as a parameter, such as "kind".
struct Route {
    std::string_view Method;
    std::string_view Path;
    Access Needs;
    Json (*Answer)(LocalRequest& request);
};

// The first matching route is used. Operations without a route are refused.
constexpr Route Routes[] = {
    {"GET", "/readiness", Access::Anybody, Nothing},
    {"GET", "/v2/server_time", Access::Anybody, TellTime},
    {"GET", "/v2/version", Access::ServerKey, TellVersion},
    {"GET", "/v2/echo", Access::ServerKey, TellIps},
    {"POST", "/v2/codegen/echo", Access::Session, Echo},
    {"POST", "/v2/codegen/ignore", Access::Session, Nothing},

    {"POST", "/v2/account/session/refresh", Access::ServerKey, RefreshSession},
    {"POST", "/v2/account/authenticate/{kind}", Access::ServerKey, LogIn},
    {"POST", "/v2/account/authenticate/{kind}/code", Access::ServerKey, LogIn},
    {"POST", "/v2/account/link/{kind}", Access::Session, LinkIdentity},
    {"POST", "/v2/account/link/{kind}/code", Access::Session, LinkIdentity},
    {"POST", "/v2/account/unlink/{kind}", Access::Session, UnlinkIdentity},
    {"GET", "/v2/account", Access::Session, GetAccount},
    {"PUT", "/v2/account", Access::Session, UpdateAccount},
    {"POST", "/v2/account/delete", Access::Session, DeleteAccount},
    {"POST", "/v2/account/merge", Access::Session, MergeAccount},
    {"PUT", "/v2/account/associate_tesker_id/{id}", Access::Session, AssociateTeskerId},
    {"DELETE", "/v2/account/unlink_tesker_id/{id}", Access::Session, UnlinkTeskerId},
    {"POST", "/v2/account/template/create/debug", Access::Session, CreateAccountTemplate},
    {"POST", "/v2/account/template/restore/debug", Access::Session, RestoreAccountTemplate},

    {"POST", "/v2/storage", Access::Session, ReadStorageObjects},
    {"PUT", "/v2/storage", Access::Session, WriteStorageObjects},
    {"PUT", "/v2/storage/delete", Access::Session, DeleteStorageObjects},

    {"POST", "/v2/player_profile", Access::Session, GetPlayerProfile},
    {"POST", "/v2/player_profile/update", Access::Session, UpdatePlayerProfile},
    {"POST", "/v2/player_profiles", Access::Session, GetPlayerProfiles},
    {"POST", "/v2/player_profiles/fallback", Access::Session, GetPlayerProfiles},

    {"POST", "/v2/leaderboard/record/write", Access::Session, WriteScore},
    {"GET", "/v2/leaderboard/player_data/{leaderboard_id}", Access::Session, ListPlayers},
    {"GET", "/v2/leaderboard/player_data/{leaderboard_id}/owner/{owner_id}", Access::Session,
     ListPlayersAroundOwner},
    {"GET", "/v2/leaderboard/{leaderboard_id}", Access::Session, ListScores},
    {"GET", "/v2/leaderboard/{leaderboard_id}/owner/{owner_id}", Access::Session, ListScoresAroundOwner},
    {"DELETE", "/v2/leaderboard/{leaderboard_id}", Access::Session, DeleteScore},

    {"POST", "/v2/feature_instances/list", Access::Session, ListFeatureInstances},
    {"POST", "/v2/ombrik_battlepass/configs", Access::Session, GetBattlePassConfigs},
    {"GET", "/v2/feature_rounds", Access::Session, Nothing},
    {"GET", "/v2/feature_rounds/not_finished", Access::Session, Nothing},
    {"DELETE", "/v2/feature_rounds", Access::Session, Nothing},
    {"DELETE", "/v2/feature_rounds/feature", Access::Session, Nothing},

    {"POST", "/v2/gifts", Access::Session, Nothing},
    {"POST", "/v2/gifts/claim", Access::Session, Nothing},
    {"POST", "/v2/gifts/send/debug", Access::Session, Nothing},
    {"POST", "/v2/invitations", Access::Session, Nothing},
    {"POST", "/v2/invitations/accept", Access::Session, Nothing},
    {"POST", "/v2/collect/list", Access::Session, Nothing},
    {"POST", "/v2/story_event/list", Access::Session, Nothing},
    {"POST", "/v2/story_event/sync", Access::Session, Nothing},
    {"POST", "/v2/story_event/vote", Access::Session, Nothing},
    {"GET", "/v2/channel/{channel_id}", Access::Session, Nothing},
    {"POST", "/v2/plaxonconfig/get", Access::Session, Nothing},
    {"POST", "/v2/plaxonconfig/get/fallback", Access::Session, Nothing},
    {"POST", "/v2/user/client/attributes", Access::Session, Nothing},
    {"POST", "/v2/competitive_events/min_version", Access::Session, Nothing},
    {"POST", "/v2/competitive_events/min_version/reset", Access::Session, Nothing},
    {"POST", "/v2/updatecheck", Access::Session, AdviseNoUpdate},
    {"DELETE", "/v2/updatecheck", Access::Session, Nothing},
    {"POST", "/v2/updatecheck/add_rule", Access::Session, Nothing},
    {"POST", "/v2/updatecheck/remove_rule", Access::Session, Nothing},
    {"POST", "/v2/reward_items/add/debug", Access::Session, Nothing},
    {"POST", "/v2/reward_items/delete/debug", Access::Session, Nothing},
    {"GET", "/v2/hammertime", Access::Session, Nothing},

    {"GET", "/api/offers", Access::Anybody, TellOffers},
    {"GET", "/api/offers/simulations", Access::Anybody, TellOffers},
    {"GET", "/api/offers/sandboxes", Access::Anybody, TellOffers},
    {"GET", "/api/shop/simulations", Access::Anybody, TellShop},
    {"GET", "/shops/{bundle_id}/{file}", Access::Anybody, TellShop},
};

using Parameters = std::vector<std::pair<std::string, std::string>>;

// Cuts off what stands before the separator, or everything.
std::string_view Next(std::string_view& rest, char separator) {
    // With '/' as separator, "v2/account" gives "v2" and leaves "account"; a second call gives
    // "account" and leaves nothing. The minimum covers this last part, which has no separator
    // behind it.
    const std::string_view part = rest.substr(0, rest.find(separator));
    rest.remove_prefix(std::min(part.size() + 1, rest.size()));
    return part;
}

// Returns whether a path matches the pattern. The texts that stand in place of the names in braces come before the
// parameters of the query, since the first one of a name counts.
bool Matches(std::string_view pattern, std::string_view path, Parameters& parameters) {
    // Collected apart, because FindRoute tries one route after another with the same list, and a
    // path may fit the braces of a pattern and still fail at a later part.
    Parameters found;
    while (!pattern.empty() && !path.empty()) {
        const std::string_view expected = Next(pattern, '/');
        const std::string_view part = Next(path, '/');
        if (expected.starts_with('{')) {
            // Unescaped after the split, so an escaped slash inside a value doesn't count as a
            // separator.
            found.emplace_back(expected.substr(1, expected.size() - 2), UnescapeFromUrl(part));
        } else if (expected != part) {
            return false;
        }
    }
    // Something left on one side means a different number of parts, so "/v2/account" doesn't match
    // "/v2/account/delete". One slash at the end of the path makes no difference, since Next
    // removes it with the part before.
    if (!pattern.empty() || !path.empty()) return false;
    parameters.insert(parameters.begin(), found.begin(), found.end());
    return true;
}

const Route& FindRoute(const HttpRequest& http, Parameters& parameters) {
    std::string_view query = http.Url;
    // The query is cut off first, so a "://" inside a parameter can't be taken for the end of the
    // scheme.
    std::string_view path = Next(query, '?');
    // Drops scheme and host, up to the first slash after them. A URL that has no scheme is left
    // whole, and one that ends with the host becomes empty and matches no route.
    if (const auto scheme = path.find("://"); scheme != path.npos)
        path.remove_prefix(std::min(path.find('/', scheme + 3), path.size()));
    while (!query.empty()) {
        // "limit=20&cursor=x&" gives two pairs; the '&' at the end, which FillQuery leaves there,
        // adds none. Just the first '=' separates, so a value may contain another one.
        std::string_view value = Next(query, '&');
        const std::string_view name = Next(value, '=');
        if (!name.empty()) parameters.emplace_back(UnescapeFromUrl(name), UnescapeFromUrl(value));
    }
    for (const Route& route : Routes) {
        if (route.Method == http.Method && Matches(route.Path, path, parameters)) return route;
    }
    throw Refusal(GrpcStatusCode::UNIMPLEMENTED, "This server does not offer that.");
}

// Header names are case-insensitive in HTTP. Without the header the text is empty, which passes
// neither check in Answer.
std::string AuthorizationOf(const HttpRequest& http) {
    for (const auto& [name, value] : http.Headers) {
        if (EqualIgnoringCase(name, "Authorization")) return value;
    }
    return {};
}

// The client reacts to the status: after a 401, Exchange asks for a new login if the session is
// still the one it used. Codes that aren't listed, INTERNAL among them, become 500.
int HttpStatusOf(GrpcStatusCode code) {
    switch (code) {
        case GrpcStatusCode::INVALID_ARGUMENT:
        case GrpcStatusCode::FAILED_PRECONDITION:
            return 400;
        case GrpcStatusCode::UNAUTHENTICATED:
            return 401;
        case GrpcStatusCode::PERMISSION_DENIED:
            return 403;
        case GrpcStatusCode::NOT_FOUND:
            return 404;
        case GrpcStatusCode::ALREADY_EXISTS:
            return 409;
        case GrpcStatusCode::UNIMPLEMENTED:
            return 501;
        default:
            return 500;
    }
}

HttpResponse Respond(int status, std::string body) {
    return {HttpOutcome::Answered, status, {{"Content-Type", "application/json"}}, std::move(body)};
}

// The body carries the gRPC code beside the message, because codes can share an HTTP status:
// INVALID_ARGUMENT and FAILED_PRECONDITION are both 400.
HttpResponse Refuse(GrpcStatusCode code, const std::string& message) {
    return Respond(HttpStatusOf(code),
                   Json(Json::Members{{"code", int(code)}, {"message", message}}).ToText());
}

// Gives a player from the content file the shape of a real account. The result belongs to the
// world and not to the state, so it isn't written to the state file.
ServerAccount MakeUp(const OtherPlayer& player, const std::string& userId) {
    ServerAccount account;
    account.Profile.UserId = userId;
    account.Profile.DisplayName = player.Name;
    account.Profile.AvatarID = player.Avatar;
    account.Profile.FrameID = player.Frame;
    account.Profile.CountryCode = player.Country;
    account.Scores[MainLeaderboard] = {player.Score, {}};
    const Json shared = Json::Members{{"Chapter", player.Chapter}, {"MaxDeckPower", player.DeckPower}};
    account.Objects["PlayerData"]["SharedData"] = {
        "PlayerData", "SharedData", userId, shared.ToText(), "1", DateTime::UnixEpoch().ToIso()};
    return account;
}

std::unique_ptr<ServerState> LoadState(const Files::Path& file) {
    // Remains an empty state if there is no file yet or its JSON is damaged. The damaged file is
    // set aside, so the next write doesn't replace it.
    auto state = std::make_unique<ServerState>();
    if (const auto text = Files::Read(file)) {
        try {
            *state = ReadJson<ServerState>(*text);
        } catch (const JsonError& error) {
            const Files::Path aside = Files::SetAside(file);
            Log::Error(fmt::format("The local game server starts anew; its damaged file is now {}: {}",
                                   aside.string(), error.what()));
        }
    }
    return state;
}

std::unique_ptr<LocalGameServer> shared;
const ResetHook forgetShared([] { shared.reset(); });

}  // namespace

// Can be replaced to let the game's time differ from the device's. NewSession isn't affected, as
// it measures sessions by the device's clock.
std::function<DateTime()> LocalGameServer::GameTime = Clock::UtcNow;
bool LocalGameServer::CanConfirmTime = true;

std::string LocalGameServer::OffersFile;

Task<HttpResponse> LocalGameServer::SendAsync(HttpRequest request) {
    // Fetched before the change of threads, because Shared() creates the server without a lock.
    LocalGameServer& server = Shared();
    const DateTime now = GameTime(), onDevice = Clock::UtcNow();  // the clocks belong to the main thread
    co_await tasks::OnWorker();  // since it writes its file before it answers
    HttpResponse response = server.Handle(request, now, onDevice);
    co_await tasks::OnMainThread();
    co_return response;
}

LocalGameServer& LocalGameServer::Shared() {
    if (!shared) shared = std::make_unique<LocalGameServer>("server/State.json");
    return *shared;
}

// C++ initialises members in the order of their declaration, and these build on each other: _state
// is read from _file, and _written is made from _state. With _written filled at the start, even a
// first request that fails can be undone.
LocalGameServer::LocalGameServer(Files::Path file)
    : _file(std::move(file)),
      _world(std::make_unique<ServerWorld>()),
      _state(LoadState(_file)),
      _written(JsonWriter().Write(*_state).ToText()) {
    const Ref<ServerContent> content = Assets::Load<ServerContent>("server/Content");
    // The same text that Build puts into the header of a call with the ServerKey trait, so Answer
    // can compare the whole header.
    _authorization = "Basic " + EncodeBase64(content->ServerKey + ':');
    _world->SessionLength = TimeSpan::FromHours(content->SessionHours);
    _world->Features = content->Features;
    for (const OtherPlayer& player : content->OtherPlayers) {
        // The map is still empty at the first player, who becomes "other-player-1". The ids
        // therefore depend on the order in the content file.
        const std::string userId = fmt::format("other-player-{}", _world->OtherPlayers.size() + 1);
        _world->OtherPlayers[userId] = MakeUp(player, userId);
    }
}

// Defined here because unique_ptr must know the full types of the world and the state to delete
// them.
LocalGameServer::~LocalGameServer() = default;

HttpResponse LocalGameServer::Handle(const HttpRequest& request, DateTime now, DateTime onDevice) {
    // Requests may come from several threads at once, yet the state, _written and the file must
    // change together.
    const std::lock_guard lock(_mutex);
    try {
        LocalRequest asked(*_world, *_state, now, onDevice);
        return Answer(request, asked);
    } catch (const Refusal& refusal) {
        return Refuse(refusal.Code, refusal.what());
    } catch (const JsonError& error) {
        // JSON that can't be read, in the body for example, gives status 400. The exceptions
        // caught below are unexpected, so just those are logged.
        return Refuse(GrpcStatusCode::INVALID_ARGUMENT, error.what());
    } catch (const std::exception& error) {
        Log::Exception(std::current_exception(), "the local game server");
        return Refuse(GrpcStatusCode::INTERNAL, error.what());
    }
}

// The handler keeps a plain pointer to this server, which therefore has to outlive it.
LoopbackServer::Handler LocalGameServer::OverHttp() {
    return [this](const LoopbackServer::Request& received) {
        HttpRequest request{.Method = received.Method(), .Url = received.Target()};
        request.Headers = received.Headers();
        // An empty body stays unset, because Answer parses whatever body is there.
        if (!received.Body.empty()) request.Body = received.Body;
        const HttpResponse response = Handle(request, Clock::UtcNow());
        return LoopbackServer::Answer(fmt::format("{} {}", response.Status, HttpStatusName(response.Status)),
                                      response.Body, "Content-Type: application/json\r\n");
    };
}

HttpResponse LocalGameServer::Answer(const HttpRequest& http, LocalRequest& request) {
    const Route& route = FindRoute(http, request.Parameters);
    const std::string authorization = AuthorizationOf(http);
    if (route.Needs == Access::Session) {
        constexpr std::string_view scheme = "Bearer ";
        if (authorization.starts_with(scheme))
            request.UserId = request.UserOfToken(authorization.substr(scheme.size()));
        // The id is empty without a Bearer header and also when the token belongs to no session,
        // so one check covers both.
        if (request.UserId.empty()) throw Refusal(GrpcStatusCode::UNAUTHENTICATED, "The session is over.");
    } else if (route.Needs == Access::ServerKey && authorization != _authorization) {
        throw Refusal(GrpcStatusCode::UNAUTHENTICATED, "The server key is wrong.");
    }
    if (http.Body) request.Body = Json::Parse(*http.Body);

    try {
        Json answer = route.Answer(request);
        if (request.HasChanged()) {
            std::string text = JsonWriter().Write(*_state).ToText();
            // The file is written before _written takes the text: if writing fails, _written still
            // describes the state before this request, and the catch block restores that. Success
            // is answered only once the change is stored.
            Files::Write(_file, text, FileAccess::OwnerOnly);
            _written = std::move(text);
        }
        if (!request.Document) return Respond(200, answer.ToText());
        HttpResponse response = Respond(200, std::move(*request.Document));
        response.Headers.emplace_back("Content-Location", request.DocumentName);
        return response;
    } catch (...) {
        // If the request is refused or its changes can't be stored, they are undone.
        if (request.HasChanged()) *_state = ReadJson<ServerState>(_written);
        throw;
    }
}

}  // namespace ombrik
