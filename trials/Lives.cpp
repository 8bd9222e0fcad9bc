/*
 * Plays many lives of many players and counts the players that lost something. PlayLives divides
 * the lives among players, and CountLosers divides the players among worker processes. Each life
 * is a process forked by Play, which writes its LifeReport into a pipe and must end by killing
 * itself. The lines then go to one Ledger for each purse. A player's lives share a home folder and
 * the ledgers, so each life is checked against what the ones before it left.
 */
#include "trials/Lives.h"

#include <fmt/format.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <map>
#include <sstream>
#include <thread>
#include <vector>

#include "platform/core/Error.h"
#include "trials/ChildProcess.h"
#include "trials/Ledger.h"
#include "trials/TemporaryFolder.h"

namespace ombrik {

namespace {

using LiveFunction = std::function<void(const std::filesystem::path&, int, const LifeReport&)>;

struct Line {
    std::string Purse, Word, Rest;
};

std::vector<Line> Play(const std::filesystem::path& home, int seed, const LiveFunction& live) {
    int ends[2];
    if (pipe(ends) != 0) throw Error("No pipe is left.");
    const pid_t id = Fork();
    if (id == 0) {
        close(ends[0]);
        EndHangAfter(10);
        try {
            live(home, seed, LifeReport(ends[1]));
        } catch (const std::exception& error) {
            fmt::print(stderr, "{}\n", error.what());
            // Any end but SIGKILL makes the parent raise an Error, so this counts as a loss.
            _exit(1);
        }
        Die();
    }
    // While the parent holds this end too, read would wait for ever after the child's death.
    close(ends[1]);
    std::string text;
    char part[4096];
    // Read to the end before waitpid: a child that fills the pipe blocks until someone reads, and
    // would not end.
    for (ssize_t size; (size = read(ends[0], part, sizeof(part))) > 0;) text.append(part, size);
    close(ends[0]);
    int status = 0;
    waitpid(id, &status, 0);
    if (!WIFSIGNALED(status) || WTERMSIG(status) != SIGKILL) throw Error(HowItEnded(status));
    std::vector<Line> lines;
    std::istringstream stream(text);
    // Drops the one space after the word, so the rest is empty for a line like "saved".
    for (Line line; stream >> line.Purse >> line.Word && stream.ignore() && std::getline(stream, line.Rest);)
        lines.push_back(line);
    return lines;
}

// Plays all lives of a player. Returns whether nothing was lost.
bool PlayALongTime(const std::filesystem::path& home, int firstSeed, int lives, const LiveFunction& live) {
    // Kept across lives. Between them only EndLife is called, which settles an order that was
    // still open.
    std::map<std::string, Ledger> ledgers;  // by the name of the purse
    for (int life = 0; life < lives; ++life) {
        try {
            for (const Line& line : Play(home, firstSeed + life, live))
                ledgers[line.Purse].Read(line.Word, line.Rest);
            for (auto& [purse, ledger] : ledgers) ledger.EndLife();
        } catch (const std::exception& loss) {
            fmt::print("LOST by player {} in life {}: {}\n", home.filename().string(), life + 1, loss.what());
            return false;
        }
    }
    return true;
}

}  // namespace

int CountLosers(int players, const std::function<bool(int player)>& play) {
    const int workers = std::min<int>(players, std::max(1u, std::thread::hardware_concurrency()));
    // Otherwise each worker would inherit the text still in the buffers and print it again.
    std::fflush(nullptr);
    for (int worker = 0; worker < workers; ++worker) {
        if (Fork() != 0) continue;
        int lost = 0;
        // Each worker takes every player at a distance of `workers`: of 10 players and 3 workers,
        // the first plays 0, 3, 6 and 9.
        for (int player = worker; player < players; player += workers) lost += !play(player);
        std::fflush(stdout);
        // An exit status only holds eight bits, so 256 losers would look like none. From 100 on
        // the count is a lower bound.
        _exit(std::min(lost, 100));
    }
    int lost = 0;
    // Waits for all children of this process, so the caller must not have others running. A worker
    // that crashed counts as one loser.
    for (int status; ::wait(&status) > 0;) lost += WIFEXITED(status) ? WEXITSTATUS(status) : 1;
    return lost;
}

int PlayLives(int lives, int seed, const LiveFunction& live, int livesOfEach) {
    const TemporaryFolder homes;
    // Rounds up: 10 lives with 4 for each make 3 players, and the last one gets the 2 that remain.
    const int players = (lives + livesOfEach - 1) / livesOfEach;
    const int lost = CountLosers(players, [&](int player) {
        const int own = std::min(livesOfEach, lives - player * livesOfEach);
        // Gives each life a seed of its own: with seed 5 and 4 lives for each, player 0 has 20 to
        // 23 and player 1 has 24 to 27.
        return PlayALongTime(homes / std::to_string(player), (seed + player) * livesOfEach, own, live);
    });
    fmt::print("{} lives, {} players lost something\n", lives, lost);
    return lost > 0 ? 1 : 0;
}

// SIGKILL can't be caught, so no destructor or exit handler gets to save anything. Play takes it
// as the proper end of a life.
[[noreturn]] void Die() {
    kill(getpid(), SIGKILL);
    _exit(1);
}

void LifeReport::Write(const char* word, const std::string& rest) const {
    const std::string line = fmt::format("{} {} {}\n", _purse, word, rest);
    // Written without a buffer, so the line is in the pipe even if the game is killed right after
    // it. If it can't be written in full, the life ends with a status that Play rejects.
    if (write(_pipe, line.data(), line.size()) != static_cast<ssize_t>(line.size())) _exit(2);
}

}  // namespace ombrik
