/*
 * Runs the local game server in a process of its own, behind a relay that loses, delays or refuses
 * requests while the world isn't calm. Serve prepares the accounts, publishes its port in the
 * shared World and then sleeps until it is killed, while the door hands the requests to
 * Relay::Pass. The relay can also kill the playing process at a counted request.
 */
#include <signal.h>
#include <unistd.h>

#include <mutex>
#include <vector>

#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/data/Base64.h"
#include "platform/data/Json.h"
#include "platform/data/Random.h"
#include "server_client/local/LocalGameServer.h"
#include "tests/crash/World.h"

namespace ombrik::crash {

namespace {

class Relay {
public:
    Relay(World& world, LoopbackServer::Handler server, int seed)
        : _world(world), _server(std::move(server)), _random(seed) {}

    // Passes a request on to the server. An empty answer closes the connection.
    std::string Pass(const LoopbackServer::Request& request) {
        // One request at a time, since they share the random numbers, the late requests and the
        // server.
        const std::lock_guard lock(_mutex);
        DeliverLateOnes();
        // 0 means that no death is planned. Half of the time the player dies before the server
        // sees the request, otherwise only after it was handled, so the server may know more than
        // the player.
        const bool isLast = _world.RequestsToLive > 0 && --_world.RequestsToLive == 0;
        if (isLast && _random.Below(2) == 0) kill(_world.Victim, SIGKILL);
        if (!_world.IsCalm) {
            if (Hits(10)) {
                // The client sees a closed connection, yet the request may still take effect, even
                // after newer ones.
                _late.push_back(request);
                return "";
            }
            if (Hits(10)) return "";
            if (Hits(5)) return LoopbackServer::Answer("503 Busy", "{}");
        }
        const std::string answer = _server(request).value_or("");
        if (isLast) kill(_world.Victim, SIGKILL);
        return !_world.IsCalm && Hits(10) ? "" : answer;
    }

private:
    bool Hits(int percent) { return _random.Below(100) < percent; }

    // The answers are dropped, as nobody waits for them any more. Once the world is calm, all late
    // requests arrive before the current one.
    void DeliverLateOnes() {
        std::vector<LoopbackServer::Request> later;
        for (const auto& request : _late) {
            if (_world.IsCalm || Hits(50))
                _server(request);
            else
                later.push_back(request);
        }
        _late = std::move(later);
    }

    World& _world;
    LoopbackServer::Handler _server;
    Random _random;
    std::mutex _mutex;
    std::vector<LoopbackServer::Request> _late;
};

std::string Ask(LocalGameServer& server, const std::string& target, const std::string& authorization,
                const std::string& body) {
    const HttpRequest request{
        .Method = "POST", .Url = target, .Headers = {{"Authorization", authorization}}, .Body = body};
    return server.Handle(request, Clock::UtcNow()).Body;
}

}  // namespace

void Serve(World& world, const Files::Path& folder, int seed, bool isShared) {
    Log::SetPrintedLevel(LogLevel::Exception);
    Files::SetDataFolder(folder);
    Clock::ReplaceUtc([&world] { return DateTime::FromUnixSeconds(world.Seconds); });
    LocalGameServer server("State.json");
    // Links the second device to the account of the first before anyone plays, so that both log in
    // to the same one.
    if (isShared) {
        const Json session =
            Json::Parse(Ask(server, "/v2/account/authenticate/device?create=true",
                            "Basic " + EncodeBase64("ombrik-local:"), R"({"id":"first-device"})"));
        Ask(server, "/v2/account/link/device", "Bearer " + session.At("token").AsString(),
            R"({"id":"second-device"})");
    }
    Relay relay(world, server.OverHttp(), seed);
    const LoopbackServer door([&](const LoopbackServer::Request& request) { return relay.Pass(request); });
    // Comes last, because the story starts no player before the port differs from 0.
    world.Port = door.Port();
    while (true) pause();
}

}  // namespace ombrik::crash
