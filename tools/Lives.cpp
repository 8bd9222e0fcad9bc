/*
 * Plays games in forked processes that die by SIGKILL, and checks that each start finds a state
 * which the life before could have left on the disk. PlayLives shares the players out among worker
 * processes. A player keeps one folder and one Ledger for all his lives, which therefore run one
 * after the other. In each life the game writes lines into a pipe, Play collects them until the
 * process is gone, and the Ledger compares what was loaded with what it remembers. The first
 * failure ends that player's lives, and the workers hand their counts back as exit codes.
 */
#include "tools/Lives.h"

#include <fmt/format.h>
#include <fmt/ranges.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <iterator>
#include <sstream>
#include <thread>
#include <vector>

#include "platform/core/Error.h"

namespace ombrik {

namespace {

using LiveFunction = std::function<void(const std::filesystem::path&, int, const LifeReport&)>;

struct Line {
    std::string Word;
    double Gems = 0;
    std::string Rest;
};

// What may be on the disk: everything that was owned between two purchases since it was saved for certain.
class Ledger {
public:
    // Raises an Error that names the purchase when the game found anything else.
    void Read(const std::vector<Line>& lines) {
        double paying = 0;
        for (const Line& line : lines) {
            if (line.Word == "loaded") {
                // The very first life has nothing to be compared with, so whatever it loads is
                // accepted.
                if (!_possible.empty() && std::ranges::none_of(_possible, [&](const State& state) {
                        return state.Gems == line.Gems && state.Owned == line.Rest;
                    }))
                    throw Error(Explain(line));
                _possible = {{line.Gems, line.Rest, "the start"}};
            } else if (line.Word == "begins") {
                _purchase = line.Rest;
            } else if (line.Word == "owns") {
                _possible.push_back({line.Gems, line.Rest, _purchase});
            } else if (line.Word == "sold") {
                _possible = {{line.Gems, line.Rest, _purchase}};
            } else if (line.Word == "saved") {
                // Needs a state to keep, so a "loaded" or "owns" has to come before the first
                // "saved".
                _possible = {_possible.back()};
            } else if (line.Word == "pays") {
                paying = line.Gems;
            } else if (line.Word == "charged") {
                // The goods are owed from now on, whichever state the disk turns out to have: 80
                // and 70 with 50 charged become 130 and 120.
                for (State& state : _possible) state.Gems += line.Gems;
                paying = 0;
            }
        }
        if (paying == 0) return;
        // The game died between "pays" and "charged", so the payment may count or not: with 80
        // owned and 50 being paid, both 80 and 130 are possible next time. The loop goes over a
        // copy because push_back can move the elements.
        for (State state : std::vector(_possible)) {
            state.Gems += paying;
            _possible.push_back(state);
        }
    }

private:
    struct State {
        double Gems;
        std::string Owned;
        std::string Purchase;  // that led to it
    };

    static std::vector<std::string> Words(double gems, const std::string& owned) {
        std::istringstream stream(fmt::format("Diamonds={} {}", gems, owned));
        std::vector<std::string> words(std::istream_iterator<std::string>(stream), {});
        // set_difference in Explain needs both lists in order.
        std::ranges::sort(words);
        return words;
    }

    // Compares with the state that is most like it.
    std::string Explain(const Line& found) const {
        const auto now = Words(found.Gems, found.Rest);
        std::string closest;
        std::size_t fewest = std::string::npos;
        for (std::size_t i = 0; i < _possible.size(); ++i) {
            const auto then = Words(_possible[i].Gems, _possible[i].Owned);
            std::vector<std::string> missing, added;
            std::ranges::set_difference(then, now, std::back_inserter(missing));
            std::ranges::set_difference(now, then, std::back_inserter(added));
            if (missing.size() + added.size() > fewest) continue;  // of equal ones the last
            fewest = missing.size() + added.size();
            // If the game fell back to state i, the change that got lost is the one that led to
            // state i + 1. After the last state it is the purchase that was begun last.
            const auto& during = i + 1 < _possible.size() ? _possible[i + 1].Purchase : _purchase;
            closest = fmt::format("{}: {} became {}", during, fmt::join(missing, " "), fmt::join(added, " "));
        }
        return closest;
    }

    std::vector<State> _possible;
    std::string _purchase;
};

std::vector<Line> Play(const std::filesystem::path& home, int seed, const LiveFunction& live) {
    int ends[2];
    if (pipe(ends) != 0) throw Error("No pipe is left.");
    const pid_t id = fork();
    if (id == 0) {
        close(ends[0]);
        alarm(600);  // for one that hangs
        try {
            live(home, seed, LifeReport(ends[1]));
        } catch (const std::exception& error) {
            fmt::print(stderr, "{}\n", error.what());
            _exit(1);
        }
        Die();
    }
    // As long as this process held the writing end too, read would never report the end of the
    // pipe.
    close(ends[1]);
    std::string text;
    char part[4096];
    // Reads everything before waiting for the process: a game that fills the pipe would block in
    // write and never die.
    for (ssize_t size; (size = read(ends[0], part, sizeof(part))) > 0;) text.append(part, size);
    close(ends[0]);
    int status = 0;
    waitpid(id, &status, 0);
    // Only SIGKILL is the planned end. An exception gives exit code 1, a failed report 2, and the
    // alarm another signal, and each of them counts as a failure.
    if (!WIFSIGNALED(status) || WTERMSIG(status) != SIGKILL)
        throw Error(fmt::format("The game ended by itself ({:#x}).", status));
    std::vector<Line> lines;
    std::istringstream stream(text);
    for (Line line; stream >> line.Word >> line.Gems && stream.ignore() && std::getline(stream, line.Rest);)
        lines.push_back(line);
    return lines;
}

// Returns whether nothing was lost.
bool PlayALongTime(const std::filesystem::path& home, int firstSeed, int lives, const LiveFunction& live) {
    Ledger ledger;
    for (int life = 0; life < lives; ++life) {
        try {
            ledger.Read(Play(home, firstSeed + life, live));
        } catch (const std::exception& loss) {
            fmt::print("LOST by player {} in life {}: {}\n", home.filename().string(), life + 1, loss.what());
            return false;
        }
    }
    return true;
}

}  // namespace

int PlayLives(int lives, int seed, const LiveFunction& live, int livesOfEach) {
    std::string folder = std::filesystem::temp_directory_path() / "ombrik-lives-XXXXXX";
    if (!mkdtemp(folder.data())) throw Error("There is no place for temporary files.");
    // Rounds up, and the last player gets the rest: 50 lives at 20 each make 3 players with 20, 20
    // and 10.
    const int players = (lives + livesOfEach - 1) / livesOfEach;
    const int workers = std::min<int>(players, std::max(1u, std::thread::hardware_concurrency()));
    for (int worker = 0; worker < workers; ++worker) {
        if (fork() != 0) continue;
        int lost = 0;
        for (int player = worker; player < players; player += workers) {
            const int own = std::min(livesOfEach, lives - player * livesOfEach);
            const auto home = std::filesystem::path(folder) / std::to_string(player);
            // No two players share a seed: with seed 3 and 20 lives each, player 1 has 80 to 99.
            // Starting with seed 4 gives the same ones to player 0.
            lost += !PlayALongTime(home, (seed + player) * livesOfEach, own, live);
        }
        std::fflush(stdout);
        // An exit code has only 8 bits, so 256 losses would look like none. Leaving by _exit also
        // keeps the worker out of the parent's loop and clean-up.
        _exit(std::min(lost, 100));
    }
    int lost = 0;
    for (int status; ::wait(&status) > 0;) lost += WIFEXITED(status) ? WEXITSTATUS(status) : 1;
    std::filesystem::remove_all(folder);
    fmt::print("{} lives, {} players lost something\n", lives, lost);
    return lost > 0 ? 1 : 0;
}

// SIGKILL can't be caught, so no destructor runs and no buffer is flushed, as when a player's game
// is killed.
[[noreturn]] void Die() {
    kill(getpid(), SIGKILL);
    _exit(1);
}

// Writes straight to the pipe without a buffer, so a line that was reported outlives the kill that
// may follow at once. Neither text may contain a line break, and the word no space, or Play would
// split them wrongly.
void LifeReport::Write(const char* word, double gems, const std::string& rest) const {
    const std::string line = fmt::format("{} {} {}\n", word, gems, rest);
    if (write(_pipe, line.data(), line.size()) != static_cast<ssize_t>(line.size())) _exit(2);
}

}  // namespace ombrik
