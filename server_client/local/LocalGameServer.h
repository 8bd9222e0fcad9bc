#pragma once

#include <functional>
#include <memory>
#include <mutex>

#include "platform/core/Task.h"
#include "platform/data/DateTime.h"
#include "platform/system/Files.h"
#include "platform/system/Http.h"
#include "platform/system/LoopbackServer.h"

namespace ombrik {

class Json;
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
    // The one behind addresses that begin with "local:". Its file lies in the data folder.
    static LocalGameServer& Shared();
    // Has that server live by the clock of the game, which calls this on the main thread, and not by the
    // device's.
    static std::function<DateTime()> GameTime;

    // Answers from that one, by the clock of the game.
    static Task<HttpResponse> SendAsync(HttpRequest request);
    // A file to answer requests for offers with, whatever it holds, in place of those that come with the game. It is read
    // for each request, and stays over a reset.
    static std::string OffersFile;

    // On the main thread: it loads assets. A relative file lies in the data folder.
    explicit LocalGameServer(Files::Path file);
    ~LocalGameServer();

    // Only path and query of the address matter. From any thread.
    HttpResponse Handle(const HttpRequest& request, DateTime now);
    // The same for a LoopbackServer, which has to go first.
    LoopbackServer::Handler OverHttp();

private:
    HttpResponse Answer(const HttpRequest& request, DateTime now);

    std::mutex _mutex;
    Files::Path _file;
    std::string _authorization;  // that logins have to show
    std::unique_ptr<ServerWorld> _world;
    std::unique_ptr<ServerState> _state;
    std::string _written;  // the state as it stands in the file
};

}  // namespace ombrik
