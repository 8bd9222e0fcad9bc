/*
 * Plays lives that end with the game being killed at a random moment, and checks at each start
 * that the right place opens. PlayKilledRuns prepares an account if progress is needed, and Live
 * starts the game on the home of the player. After each frame the run's ledger and the books look
 * first, and only then Death counts down. It kills by a number of frames or, from within the
 * observer of files, at a chosen write.
 */
#include "playtest/players/KilledRuns.h"

#include <fmt/format.h>

#include <atomic>

#include "battlefield/stage/GameStateManager.h"
#include "persistence/PlayerLevel.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/scene/Scene.h"
#include "platform/system/Files.h"
#include "platform/system/MainThread.h"
#include "playtest/Processes.h"
#include "playtest/lessons/LessonSight.h"
#include "playtest/lessons/Newcomer.h"
#include "playtest/players/Accounts.h"
#include "playtest/players/Bookkeeper.h"
#include "playtest/players/RunLedger.h"
#include "run/flow/Gameplay.h"
#include "trials/Lives.h"
#include "trials/TemporaryFolder.h"

namespace ombrik {

namespace {

// Decides when the game is killed.
class Death {
public:
    // With `isInLessons` the game is only killed while a lesson runs.
    Death(Random& random, bool isInLessons) : _random(random), _isInLessons(isInLessons) {
        const int kind = random.Below(4);
        // Other kinds leave the count at 0. The observer then counts from -1 downwards and doesn't
        // strike.
        if (kind == 0) _writes = 1 + random.Below(isInLessons ? 20 : 100);
        _frames = isInLessons ? random.Below(700) : kind == 1 ? random.Below(10'000) : 100'000;
        Files::Observe([this](const std::filesystem::path&) {
            // Writes count only while death is near, which for newcomers means during a lesson.
            if (!_isNear || --_writes != 0) return;
            // Writes may come from other threads, and the last will reads what the main thread
            // changes. It is also still empty while the game starts.
            if (MainThread::IsCurrent() && LastWill) LastWill();
            Bookkeeper::KillAtAWrite();
        });
    }
    // Called in the middle of a frame, before a write that the game doesn't survive.
    std::function<void()> LastWill;
    void Watch(GameState state) {
        if (_isInLessons) {
            // some levels later, so that all lessons are reached
            if (_level < 0) _level = PlayerLevel() + _random.Below(3);
            _isNear = LessonSight::Now().Lesson && PlayerLevel() >= _level;
            // Frames between lessons don't count, so the countdown can go on in a later lesson.
            if (_isNear && --_frames < 0) Bookkeeper::KillSoon();
            return;
        }
        if (!_hasSeenEnd && GameStateManager::IsLevelEnd(state)) {
            _hasSeenEnd = true;
            // This can only bring death closer: with 100,000 frames left and a draw of 250, 250
            // remain, but 50 stay 50.
            _frames = std::min(_frames, _random.Below(400));
        }
        if (--_frames < 0) Bookkeeper::KillSoon();
    }

private:
    Random& _random;
    const bool _isInLessons;
    int _level = -1;
    std::atomic<int> _writes = 0;
    // Initialized from _isInLessons, which therefore has to be declared before it.
    std::atomic<bool> _isNear = !_isInLessons;
    int _frames;
    bool _hasSeenEnd = false;
};

void CheckThatTheRightPlaceOpens() {
    const bool isNew = PlayerLevel() == 0 && !GetData<GameVariables>()->FirstTutorial;
    if (Scenes::FindFirst<Gameplay>()->IsActive() != isNew)
        throw Error(isNew ? "A new player isn't in his first run." : "The lobby doesn't open.");
}

// The last game of a player isn't killed: with it he must get through.
bool IsLastLife(int seed, const PlaytestOptions& options) {
    // Each player has a block of LivesOfAPlayer seeds, and the last block may be cut short. If
    // that were 5, with Seed 2 and 12 kills, seed 21 would belong to player 4. The players before
    // him use 10 lives, 2 are left, and 21 % 5 + 1 = 2 is his last.
    const int others = (seed / LivesOfAPlayer - options.Seed) * LivesOfAPlayer;
    return seed % LivesOfAPlayer + 1 == std::min(LivesOfAPlayer, options.Kills - others);
}

void Live(const std::filesystem::path& home, int seed, const LifeReport& report,
          const PlaytestOptions& options) {
    Random random(static_cast<std::uint64_t>(seed));
    const bool isNewcomer = !options.Walk.empty();
    const bool isImmortal = isNewcomer && IsLastLife(seed, options);
    Death death(random, isNewcomer);
    auto settings = options.ForGame();
    settings.HasRaces = true;
    PlayedGame game(home, seed, std::move(settings));
    CheckThatTheRightPlaceOpens();
    Bookkeeper books(report, random);
    RunLedger run(report);
    death.LastWill = [&] { run.Tell(); };
    GameState state{};
    game.AfterFrame = [&] {
        const auto phase = GameStateManager::Instance();
        if (NakamaManager::ReloadingGame() || !phase) return;
        if (std::exchange(state, phase->CurrentGameState()) != state) report.Write("begins", NameOf(state));
        run.Watch();
        books.Watch();
        // Death comes last, so that the report already holds this frame when the game is killed.
        if (!isImmortal) death.Watch(state);
    };
    if (!options.Pictures.empty())  // one picture, if something goes wrong
        game.Photographer.emplace(options.Pictures, fmt::format("Life{}", seed));
    if (isNewcomer) return game.Play([&] { LearnEverything(game, seed); });
    // These players have no last run: they play on until a kill or an Error ends the process.
    const auto player = Player::Create(options.Skills.front(), game.Hand, seed);
    player->Boss = options.Boss;
    player->ClimbsTower = options.IsTower;
    while (true) player->PlayRun();
}

}  // namespace

int PlayKilledRuns(const PlaytestOptions& options) {
    // Players begin with new accounts, but those of later levels, bosses and the tower need some progress.
    const TemporaryFolder accounts;
    const bool needsProgress =
        !options.Boss.empty() || options.IsTower || (options.Walk.empty() && options.Levels.front() > 1);
    if (needsProgress && !RunInProcess([&] { MakeAccounts(accounts / "", PlayerSkill::plain, 1, options); }))
        return 1;
    return PlayLives(options.Kills, options.Seed,
                     [&](const std::filesystem::path& home, int seed, const LifeReport& report) {
                         const auto account = accounts / std::to_string(options.Levels.front());
                         // Only a player's first life gets the account. Later ones find their home
                         // and go on with what the kill left there.
                         if (std::filesystem::exists(account) && !std::filesystem::exists(home))
                             std::filesystem::copy(account, home, std::filesystem::copy_options::recursive);
                         Live(home, seed, report, options);
                     });
}

}  // namespace ombrik
