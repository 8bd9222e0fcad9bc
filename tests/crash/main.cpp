// Simulates many devices whose game is killed at random moments, and checks that no saved value is lost:
//     ombrik_crash --lives 2000 [--seed N] [--only KIND]

#include <fmt/format.h>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <new>
#include <thread>

#include "persistence/session/NakamaServer.h"
#include "platform/content/Assets.h"
#include "platform/scene/Engine.h"
#include "platform/system/CommandLine.h"
#include "server_client/local/ServerContent.h"
#include "tests/crash/Story.h"
#include "trials/TemporaryFolder.h"

namespace ombrik::crash {
namespace {

// A worker finishes the story it has begun, so Lives is the number to reach and the total can end
// a little above it. An empty Only lets all kinds take their turns.
struct Options {
    int Lives = 300;
    int Seed = 1;
    std::string Only;
};

struct Count {
    std::atomic<int> Lives{0};
    std::atomic<int> Lost{0};
};

// Results, in memory that all workers share.
struct Board {
    // Counts up across all workers, so no two stories of a run get the same number or the same
    // seed.
    std::atomic<int> NextStory{0};
    std::atomic<int> Lives{0};
    // Indexed like Story::Kinds, which therefore can't have more than 16 entries.
    std::array<Count, 16> Counts;
};

template <class T>
T& Share() {
    // MAP_SHARED keeps the pages common to parent and children after a fork. With private pages
    // each worker would count for itself.
    void* memory = mmap(nullptr, sizeof(T), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    if (memory == MAP_FAILED) throw Error("No memory is left.");
    return *new (memory) T;
}

void Say(const std::string& line) {
    // A worker ends with _exit, which drops buffered output. Without the flush its lines could be
    // lost when stdout is a pipe.
    std::fputs((line + '\n').c_str(), stdout);
    std::fflush(stdout);
}

void TellStory(Board& board, const Options& options, int number, const TemporaryFolder& homes) {
    int kind = number % static_cast<int>(Story::Kinds.size());
    while (!options.Only.empty() && Story::Kinds[kind].Name != options.Only)
        kind = (kind + 1) % static_cast<int>(Story::Kinds.size());
    // Makes a loss repeatable: with --seed 1, story 41 gets seed 42. Run again with --seed 42
    // --lives 1, one worker tells story 0, whose seed is 42 again, and --only fixes the kind.
    const int seed = options.Seed + number;
    World& world = Share<World>();
    Story story(Story::Kinds[kind], seed, world, homes / std::to_string(seed));
    try {
        (story.*Story::Kinds[kind].Tell)();
    } catch (const std::exception& loss) {
        // Any exception counts as lost, not just a Loss, so a story that fails for another reason
        // can't pass unnoticed.
        ++board.Counts[kind].Lost;
        Say(fmt::format("LOST {}: {}\n  again: ombrik_crash --only {} --seed {} --lives 1",
                        Story::Kinds[kind].Name, loss.what(), Story::Kinds[kind].Name, seed));
    }
    board.Counts[kind].Lives += story.Lives();
    board.Lives += story.Lives();
    munmap(&world, sizeof(World));
}

int Run(const Options& options) {
    // Each life is a fork of this process, which has loaded all content and started no thread.
    Assets::Load<NakamaServer>("persistence/NakamaServer");
    Assets::Load<ServerContent>("server/Content");
    setenv("no_proxy", "*", 1);
    const TemporaryFolder homes;

    Board& board = Share<Board>();
    // hardware_concurrency may return 0 if it doesn't know, hence at least one worker.
    const int workers = std::min<int>(options.Lives, std::max(1u, std::thread::hardware_concurrency()));
    for (int i = 0; i < workers; ++i) {
        if (fork() != 0) continue;
        while (board.Lives < options.Lives) TellStory(board, options, board.NextStory++, homes);
        // Skips destructors, so the worker's copy of homes isn't destroyed while others still use
        // the folder.
        _exit(0);
    }
    // wait returns -1 once no child is left. Only then are the counts final.
    while (wait(nullptr) > 0) {
    }

    int lost = 0;
    for (std::size_t i = 0; i < Story::Kinds.size(); ++i) {
        if (board.Counts[i].Lives == 0) continue;
        lost += board.Counts[i].Lost;
        Say(fmt::format("{:<14}{:>6} lives, {} lost", Story::Kinds[i].Name, board.Counts[i].Lives.load(),
                        board.Counts[i].Lost.load()));
    }
    Say(fmt::format("{} lost", lost));
    return lost > 0 ? 1 : 0;
}

}  // namespace
}  // namespace ombrik::crash

int main(int count, char** values) {
    using namespace ombrik;
    try {
        crash::Options options;
        std::vector<std::string> kinds;
        for (const auto& kind : crash::Story::Kinds) kinds.emplace_back(kind.Name);
        CommandLine line("Usage: ombrik_crash [--lives N] [--seed N] [--only KIND]", count, values);
        if (!line.Read({{"--lives", [&] { options.Lives = line.Number(); }},
                        {"--seed", [&] { options.Seed = line.Number(); }},
                        {"--only", [&] { options.Only = line.OneOf(kinds); }}}))
            return 0;
        return Run(options);
    } catch (const std::exception& error) {
        fmt::print(stderr, "{}\n", error.what());
        return 2;
    }
}
