/*
 * Runs an account's server and its two devices as child processes and lets them act strictly in
 * turn. The clock, the server's port and the loss of answers are in memory that all of them share.
 * Deeds go to a device through one pipe as raw structs, and its reports come back through another
 * as lines of text. After a deed, Listen reads and books these lines until the device says that it
 * is done. A device must be started before it can do anything; deeds for one that isn't running
 * are dropped.
 */
#include "tools/shoppers/PlayedAccount.h"

#include <fmt/format.h>
#include <signal.h>
#include <sys/mman.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <memory>
#include <thread>
#include <utility>

#include "trials/ChildProcess.h"

namespace ombrik {

namespace {

// Goes on in two processes, as Fork does. The new one ends with this one.
pid_t ForkCompanion() {
    // Output still in the buffers would be copied by the fork and then be written twice.
    std::fflush(nullptr);
    const pid_t id = Fork();
    if (id == 0) prctl(PR_SET_PDEATHSIG, SIGKILL);
    return id;
}

}  // namespace

PlayedAccount::PlayedAccount(Files::Path folder, int seed, double now)
    : _folder(std::move(folder)), _seed(seed) {
    _world.Seconds = now;
    _server = ForkCompanion();
    // The new process must never come back from ServeAccount, or it would go on as a second owner
    // of the account. The old one waits for the port, which devices need to connect.
    if (_server == 0) ServeAccount(_world, _folder / "server");
    while (_world.Port == 0) std::this_thread::sleep_for(std::chrono::milliseconds(1));
}

PlayedAccount::~PlayedAccount() {
    for (int device = 0; device < 2; ++device) Kill(device);
    kill(_server, SIGKILL);
    waitpid(_server, nullptr, 0);
    munmap(&_world, sizeof(_world));
}

void PlayedAccount::Replace(int device) {
    Kill(device);
    for (const Files::Path& file : Files::List(_folder / AccountBook::Names[device]))
        if (file.filename() != "purchases.json") std::filesystem::remove_all(file);
}

void PlayedAccount::Start(int device, bool isConnected) {
    int deeds[2], reports[2];
    if (pipe(deeds) != 0 || pipe(reports) != 0) throw Error("No pipe is left.");
    const pid_t id = ForkCompanion();
    if (id == 0) {
        close(deeds[1]);
        close(reports[0]);
        EndHangAfter(10);
        try {
            RunDevice(_world, _folder / AccountBook::Names[device], _seed, isConnected, deeds[0],
                      LifeReport(reports[1]));
        } catch (const std::exception& error) {
            LifeReport(reports[1]).Write("fails", error.what());
            _exit(1);
        }
    }
    ++_seed;
    close(deeds[0]);
    // If this end stayed open here, Listen would never see the end of the reports when a device
    // dies, and would wait forever.
    close(reports[1]);
    _games[device] = {id, deeds[1], fdopen(reports[0], "r")};
    Listen(device);
}

void PlayedAccount::Kill(int device) {
    Game& game = _games[device];
    if (game.Id == 0) return;
    kill(game.Id, SIGKILL);
    waitpid(game.Id, nullptr, 0);
    close(game.Deeds);
    std::fclose(game.Reports);
    game = {};
}

// The other device goes on only after the first stands still again, so that it can react to what
// has changed.
void PlayedAccount::Do(int device, Deed::Kind what, double seconds) {
    Order(device, {what, seconds});
    Order(1 - device, {Deed::Kind::GoOn});
}

void PlayedAccount::Pass(double seconds) {
    _world.Seconds = _world.Seconds + seconds;
    for (const int device : {0, 1}) Order(device, {Deed::Kind::GoOn});
}

void PlayedAccount::Order(int device, const Deed& deed) {
    if (!IsRunning(device)) return;
    if (write(_games[device].Deeds, &deed, sizeof(deed)) == sizeof(deed)) Listen(device);
}

void PlayedAccount::Listen(int device) {
    char* text = nullptr;
    std::size_t room = 0;
    const auto free = [](char** line) { std::free(*line); };
    // Holds the address of the pointer and not the buffer, because getline may move the buffer as
    // it grows. So the last one is freed, also when an error is thrown.
    const std::unique_ptr<char*, decltype(free)> owner(&text, free);
    while (getline(&text, &room, _games[device].Reports) > 0) {
        const std::string line(text, std::string_view(text).find('\n'));
        // The first word is skipped. "x begins a quest" gives "begins" and "a quest"; "x done"
        // gives "done" and an empty rest, as both positions are limited to the line's length.
        const auto first = line.find(' ') + 1, second = std::min(line.find(' ', first), line.size());
        const std::string word = line.substr(first, second - first);
        const std::string rest = line.substr(std::min(second + 1, line.size()));
        if (word == "done") return;
        if (word == "fails") throw Error(fmt::format("the {}: {}", AccountBook::Names[device], rest));
        if (word == "begins") Story.push_back(fmt::format("{}: {}", AccountBook::Names[device], rest));
        Book.Read(device, word, rest);
    }
    int status = 0;
    // The reports ended without "done", so the process is gone. Its id is cleared, so that Kill
    // won't later signal a process that isn't this game.
    waitpid(std::exchange(_games[device].Id, 0), &status, 0);
    throw Error(fmt::format("the {}: {}", AccountBook::Names[device], HowItEnded(status)));
}

}  // namespace ombrik
