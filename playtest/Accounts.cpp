/*
 * Brings an account up level by level without fights and leaves a copy of its files for each level
 * asked for. MakeAccounts keeps one game running in "own", where a declared win alternates with
 * spending, and copies that folder once its files are at rest. TemporaryFolder provides a place on
 * disk and removes it in its destructor.
 */
#include "playtest/Accounts.h"

#include <atomic>
#include <chrono>
#include <thread>

#include "framework/OmbrikContext.h"
#include "items/ItemService.h"
#include "items/rewards/RewardSystem.h"
#include "modes/GameplayService.h"
#include "modes/IMode.h"
#include "persistence/session/NakamaManager.h"
#include "platform/system/Files.h"
#include "playtest/Collector.h"

namespace ombrik {

namespace {

// Without playing it.
void Win() {
    const auto mode = BaseGameContext::Get<GameplayService>()->GetCurrentMode();
    mode->OnWinFight();
    mode->TryGetModuleOfType<IRewardModeModule>()->GivePendingRewards(1);
    GetItemService()->Reward().ClaimPendingRewards(true);
}

}  // namespace

TemporaryFolder::TemporaryFolder() {
    std::string name = std::filesystem::temp_directory_path() / "ombrik-playtest-XXXXXX";
    // mkdtemp writes the final name over the six X in place, so it needs a string of its own.
    if (!mkdtemp(name.data())) throw Error("There is no place for temporary files.");
    _path = name;
}

TemporaryFolder::~TemporaryFolder() {
    std::error_code ignored;
    std::filesystem::remove_all(_path, ignored);
}

void MakeAccounts(const std::filesystem::path& folder, PlayerSkill skill, const PlaytestOptions& options) {
    std::filesystem::create_directories(folder / "1");  // somebody new
    if (options.LastLevel == 1) return;
    const auto own = folder / "own";
    std::atomic<int> writes = 0;
    Files::Observe([&](const std::filesystem::path&) { ++writes; });
    PlayedGame game(own, options.Seed, options.ForGame());
    // With FirstLevel 3 and LastLevel 5 there are four wins, and the folders 3, 4 and 5 are
    // written.
    for (int level = 1; level < options.LastLevel;) {
        Win();
        Collector(skill == PlayerSkill::careless).Spend(level - 1);
        if (++level < options.FirstLevel) continue;
        NakamaManager::Instance()->SavePendingDataNow();
        // Mirrors and the server's own records follow on other threads.
        for (int before = -1; before != writes;) {
            // Starting from -1 forces at least one wait; the loop ends when a whole wait passes
            // without a write.
            before = writes;
            game.Hand.Wait(0.5);
            std::this_thread::sleep_for(std::chrono::milliseconds(30));
        }
        std::filesystem::copy(own, folder / std::to_string(level), std::filesystem::copy_options::recursive);
    }
    // The observer refers to a local counter, so it has to go before that does.
    Files::Observe({});
}

}  // namespace ombrik
