/*
 * Gives several processes one clock and one game server. Make has to run before they are forked,
 * as only then do they inherit the same mapping. ServeAccount then turns its process into the
 * server, which takes its time from the World.
 */
#include "tools/shoppers/World.h"

#include <sys/mman.h>
#include <unistd.h>

#include <new>

#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "server_client/local/LocalGameServer.h"

namespace ombrik {

World& World::Make() {
    void* memory = mmap(nullptr, sizeof(World), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    if (memory == MAP_FAILED) throw Error("No memory is left.");
    return *new (memory) World;
}

void ServeAccount(World& world, const Files::Path& folder) {
    Log::SetPrintedLevel(LogLevel::Exception);
    Files::SetDataFolder(folder);
    Clock::ReplaceUtc(
        [&world] { return DateTime::UnixEpoch() + TimeSpan::FromSeconds(world.Seconds.load()); });
    LocalGameServer server("State.json");
    const LoopbackServer door([&world, answer = server.OverHttp(), asked = 0,
                               hasMerged = false](const LoopbackServer::Request& request) mutable {
        // Answers before it decides on the loss, so the server's state changes even if the device
        // hears nothing.
        auto text = answer(request);
        const Loss loss = world.Loses;
        hasMerged = loss == Loss::SinceMerge &&
                    (hasMerged || request.Target().find("/account/merge") != std::string::npos);
        // With Loss::Some the third, sixth and ninth answers are lost, and so on.
        const bool isLost = hasMerged || (loss == Loss::Some && ++asked % 3 == 0);
        return isLost ? std::string() : std::move(text);
    });
    // Set last, because a port other than 0 tells the others that the server can be reached.
    world.Port = door.Port();
    while (true) pause();
}

}  // namespace ombrik
