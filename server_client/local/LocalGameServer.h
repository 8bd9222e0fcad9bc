#pragma once

#include <functional>
#include <memory>
#include <mutex>

#include "platform/core/Clock.h"
#include "platform/core/Task.h"
#include "platform/data/DateTime.h"
#include "platform/system/Files.h"
#include "platform/system/Http.h"
#include "platform/system/LoopbackServer.h"

namespace ombrik {

class Json;
class LocalRequest;
struct ServerState;
struct ServerWorld;

// A game server inside the program, so that the whole game is there without a network and without set-up. It
// has what the game needs: accounts and all their identities, sessions, stored objects with versions,
// profiles, leaderboards and live features. Of the rest it says truthfully that it has none or that it
// doesn't offer it.
//
// What it keeps is in one file, which is up to date whenever a request has been answered. Other players, live
// features and settings are authored: see ServerContent.h.
class LocalGameServer {
public:
    // The server for addresses that begin with "local:". Its file lies in the data folder.
    static LocalGameServer& Shared();
    // If set, that server uses this clock instead of the device's.
    // It is called on the main thread.
    static std::function<DateTime()> GameTime;
    // Whether that clock can confirm the game's own. Not if it is the same one.
    static bool CanConfirmTime;

    // Lets that server answer, by the clock of the game.
    static Task<HttpResponse> SendAsync(HttpRequest request);
    // A file whose text is the answer to requests for offers, instead of the offers of the game. It is read
    // for each request, and isn't changed by a reset.
    static std::string OffersFile;

    // Only on the main thread, because it loads assets. A relative file lies in the data folder.
    explicit LocalGameServer(Files::Path file);
    ~LocalGameServer();

    // Of the address only path and query are used. Can be called from any thread.
    // Sessions end by the date of the device, as for the client.
    HttpResponse Handle(const HttpRequest& request, DateTime now, DateTime onDevice = Clock::UtcNow());
    // The same for a LoopbackServer, which has to be destroyed first.
    LoopbackServer::Handler OverHttp();

private:
    HttpResponse Answer(const HttpRequest& request, LocalRequest& asked);

    std::mutex _mutex;
    Files::Path _file;
    std::string _authorization;  // logins have to send this
    std::unique_ptr<ServerWorld> _world;
    std::unique_ptr<ServerState> _state;
    std::string _written;  // the state as it was last written to the file
};

}  // namespace ombrik
