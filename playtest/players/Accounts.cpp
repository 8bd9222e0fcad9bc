/*
 * Makes accounts by letting a real game win level after level without a fight, so that rewards,
 * quests, chests and purchases go through the game's own services. GrowingAccount owns that game
 * and its data folder. Its constructor waits until the services are there, Win moves the account
 * on by one level, and CopyTo saves the state and copies the folder. The functions at the end
 * choose how many levels are won and what is prepared for a boss or the tower. SpendPayOf does
 * without GrowingAccount and pays a player in the game that is already running.
 */
#include "playtest/players/Accounts.h"

#include <algorithm>
#include <atomic>
#include <functional>

#include "actions/perks/Perk.h"
#include "common/config/MainBattlePassRemoteConfig.h"
#include "common/names/ItemNames.h"
#include "framework/BaseGameContext.h"
#include "framework/Realtime.h"
#include "framework/RemoteConfigService.h"
#include "items/ItemService.h"
#include "items/balancing/DataProvider.h"
#include "items/currencies/CurrencyService.h"
#include "items/definitions/ScriptableGear.h"
#include "items/gears/GearService.h"
#include "items/rewards/RewardSystem.h"
#include "modes/boss/BossModeService.h"
#include "modes/boss/BossSave.h"
#include "modes/tower/TowerModeService.h"
#include "persistence/DataManager.h"
#include "persistence/PlayerLevel.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/data/Numbers.h"
#include "platform/data/Random.h"
#include "platform/system/Files.h"
#include "playtest/lessons/LessonPlan.h"
#include "playtest/players/Collector.h"
#include "playtest/players/Powers.h"
#include "progression/battlepass/BattlePassService.h"
#include "progression/chests/DailyChestService.h"
#include "progression/quests/ActivityService.h"
#include "progression/quests/QuestSO.h"
#include "run/bookkeeping/BattlePassXPCalculator.h"
#include "run/bookkeeping/ChapterRewardsManager.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/rules/GameplayService.h"
#include "run/rules/IMode.h"
#include "sdk_bridge/age/MinorRestrictionService.h"

namespace ombrik {

namespace {

// Adds what a run contributes to quests, chests and the season, if the player's level has unlocked them.
void DoWhatRunsDo(int level) {
    constexpr int opensQuests = 6, opensSeason = 10, runsForDailyQuests = 3, runsForWeeklyQuests = 20;
    if (level >= opensQuests) {
        const auto quests = GetActivityService();
        if (quests->AreQuestsLocked()) quests->UnlockQuests();  // or his next lobby would begin all anew
        quests->EnableQuests();
        for (const auto& track : quests->GetTracks()) {
            // Each call adds a share of the goal, rounded up so that the goal is reached after
            // that many runs at the latest. A daily goal of 10 gets (10 + 2) / 3 = 4 for a run,
            // which makes 12 after three; a goal of 1 still gets 1.
            const int runs =
                track->LegacyGroupType() == QuestGroupType::Daily ? runsForDailyQuests : runsForWeeklyQuests;
            for (const auto& quest : track->ActiveQuestGroup()->Quests)
                quest->AddProgression((quest->GoalAmount + runs - 1) / runs);
        }
    }
    // The same list of fights feeds both the chests and the season. Chest progress depends on no
    // level here, unlike quests and the season.
    const auto& fights = GameProgressManager::Instance()->AllFights();
    GetDailyChestService()->EarnChestProgress(static_cast<int>(fights.size()), true);
    if (level >= opensSeason)
        GetBattlePassService()->AddMainProgress(BattlePassXPCalculator::ComputeXPFromFightDetails(
            fights, *GetRemoteConfiguration<MainBattlePassRemoteConfig>()));
}

// A running game whose player wins level after level without playing.
class GrowingAccount {
public:
    // The comma expression installs the observer before the game is constructed, so that files
    // written during its start are counted too. Lessons are switched off because nobody is there
    // to follow them.
    GrowingAccount(const std::filesystem::path& folder, int seed, const PlaytestOptions& options)
        : _seed(seed),
          _power(options.Power),
          _game((Files::Observe([this](const std::filesystem::path&) { ++_writes; }), folder), seed,
                WithoutLessons(options.ForGame())) {
        WaitUntil([] {
            return GetBattlePassService()->Get(BattlePassService::MAIN_BP_ID) ||
                   BaseGameContext::Get<MinorRestrictionService>()->IsMinor();  // who gets none
        });
        WaitUntil([] { return Realtime::Source().IsInitialized(); });  // no day begins before that
    }

    // This runs before the members are destroyed. The observer holds `this`, so it must be gone
    // before _game closes and _writes ends.
    ~GrowingAccount() { Files::Observe({}); }

    // Wins the next level, and spends the pay unless told otherwise.
    void Win(bool isCareless, bool spends = true) {
        // makes the result independent of what was done before
        Random::Shared().Seed(static_cast<std::uint64_t>(_seed) * 1000 + _level);
        // The order matters: the win comes first, then its rewards are made pending, and then they
        // are claimed. Spending comes last, when all pay of this level has arrived.
        const auto mode = CurrentMode();
        mode->OnWinFight();
        mode->TryGetModuleOfType<IRewardModeModule>()->GivePendingRewards(1);
        GetItemService()->Reward().ClaimPendingRewards(true);
        if (GetData<ChapterSave>()->ChapterRewardsPending > 0) ChapterRewardsManager::Instance()->PayOut();
        // Raised before the quests and the season are served, so they see the new level: quests
        // open with the win that makes it 6, the season with the one that makes it 10.
        ++_level;
        DoWhatRunsDo(_level);
        if (spends) Collector(isCareless).Spend(_level);
    }
    // As it is for new players before their lesson.
    static void EmptyHalfOfDeck() {
        auto& decks = GetGearService()->Deckbuilding();
        // This is a copy, so unequipping can't change what the loop walks over. The first half
        // stays: of 8 slots, those with index 4 to 7 are emptied.
        const auto slots = decks.CurrentDeck()->Slots;
        for (std::size_t slot = slots.size() / 2; slot < slots.size(); ++slot) {
            if (!slots[slot].IsEmpty()) decks.Unequip(slots[slot].Content());
        }
    }
    // Wins levels until the deck has the power that this level of the boss requires. `level` counts on through the
    // tiers.
    void MeetBoss(const std::string& boss, int level, bool isCareless) {
        const auto& service = *GetBossModeService();
        const auto& missions = service.GetBossMissions();
        const auto mission = std::ranges::find(missions, boss, &BossMissionSO::LevelID);
        if (mission == missions.end()) throw Error("There is no boss " + boss + ".");
        const auto save = GetData<BossSave>();
        // Bosses listed before this one are marked as far enough along to unlock their successors.
        // The loop stops at the wanted boss, whose own progress is set below.
        for (const BossInfo& other : service.Config().BossInfo) {
            if (other.Name == boss) break;
            save->BossProgress[other.Name] = other.NextChapterUnlockLevel;
        }
        // Splits the continuous level into a tier and a place within it, both from zero. If a tier
        // had 10 levels, level 13 would give tier 12 / 10 = 1 and progress 12 % 10 = 2.
        const int levels = service.ProgressionSubService().GetBossInfo(**mission).NbLevelsPerHardcoreMode;
        save->BossHardModeLevel[boss] = (level - 1) / levels;
        save->BossProgress[boss] = (level - 1) % levels;
        save->FirstTimePlaying = true;
        save->Save();
        GetItemService()->Reward().Claim(ItemNames::BossModeTicket, 100, TransactionLocation::Freebies);
        constexpr int opensAt = 8, tooLong = 1000;
        // At least 8 levels are won, however low the requirement is. An account that is strong
        // enough already wins none, and it keeps what earlier calls have won, so a series of boss
        // levels should rise.
        while (_level < opensAt ||
               GetGearService()->GetTotalPower() < _power * service.GetRequiredPlayerPower(**mission)) {
            if (_level > tooLong) throw Error("Nobody gets strong enough for " + boss + ".");
            Win(isCareless);
        }
    }
    // Prepares the way to that checkpoint of the tower, in an event that begins today.
    void ReachTower(int part) {
        const auto tower = GetTowerModeService();
        WaitUntil([&] { return tower->IsActive(); });
        auto& save = tower->Save();
        // Part 1 starts from the bottom and leaves the floors alone. Part 2 takes the first
        // checkpoint, part 3 the second; a part beyond the list makes at() throw.
        if (part > 1) save.CurrentFloor = save.BestFloorReached = tower->GetAllCheckpoints().at(part - 2);
        // Dividing here has the effect of multiplying the requirement: with a deck of 1000 and a
        // _power of 1.25 the tower is told 800.
        save.DifficultySnapshot = GetGearService()->GetTopCardTotalPower(8) / _power;
        save.FirstTimePlaying() = true;
        save.Save();
        GetItemService()->Reward().Claim(ItemNames::TowerModeTicket, 100, TransactionLocation::Freebies);
    }
    // Claims one of each gear and ability, and much of each currency.
    void TakeAll() {
        auto& rewards = GetItemService()->Reward();
        for (const auto& gear : GetItemService()->GetAll<ScriptableGear>())
            if (gear->IsCollected()) rewards.Claim(Ref<ItemSO>(gear), 1, TransactionLocation::Freebies);
        for (const auto& ability : GetItemService()->GetAll<GearPerkSO>())
            rewards.Claim(Ref<ItemSO>(ability), 1, TransactionLocation::Freebies);
        for (const auto& currency : GetWallet()->Currencies)
            rewards.Claim(currency->Id, 100'000, TransactionLocation::Freebies);
    }
    // Returns when the disk has everything, including the records of the local server. All lessons but `missing` are
    // marked as learnt.
    void Save(const std::vector<TutorialId>& missing = {}) {
        LessonPlan::MarkAsLearnt(_level, missing);
        // Must come before the pending data is saved, or the disk would keep the full deck.
        if (std::ranges::find(missing, TutorialId::Deck) != missing.end()) EmptyHalfOfDeck();
        NakamaManager::Instance()->SavePendingDataNow();
        // Ends only after half a second without a write. Starting from -1 forces at least one
        // wait. If 40 writes grow to 43 during a wait, it waits again, until the count stays at
        // 43.
        for (int before = -1; before != _writes;) {
            before = _writes;
            _game.Hand.Wait(0.5);
        }
    }

    void CopyTo(const std::filesystem::path& folder) {
        // The game keeps running in its own folder and can win further levels after the copy.
        // Existing files aren't overwritten: copying twice to the same folder raises an error.
        Save();
        std::filesystem::copy(Files::DataFolder(), folder, std::filesystem::copy_options::recursive);
    }

private:
    void WaitUntil(const std::function<bool()>& isThere) {
        // The condition is asked first, so nothing is waited for if it holds already. Waiting goes
        // through the game's hand, so _game must be constructed before this is called.
        for (const StartPatience patience; !isThere(); patience.Check()) {
            _game.Witness.HavePatience();
            _game.Hand.Wait(0.1);
        }
    }
    static PlayedGame::Settings WithoutLessons(PlayedGame::Settings settings) {
        settings.HasLessons = false;
        return settings;
    }

    // Stands before _game because members are initialized in this order and the observer may count
    // while the game is being constructed. It is atomic since files may be written on other
    // threads.
    std::atomic<int> _writes = 0;
    const int _seed;
    const double _power;  // multiplies the power that bosses and the tower require
    PlayedGame _game;
    int _level = 0;
};

}  // namespace

void MakeAccounts(const std::filesystem::path& folder, PlayerSkill skill, int number,
                  const PlaytestOptions& options) {
    if (!options.Boss.empty()) {
        // One account serves all levels and is copied on the way. The seed keeps players apart:
        // seed 2 and number 7 give 2007, as long as numbers stay below 1000.
        GrowingAccount account(folder / "own", options.Seed * 1000 + number, options);
        for (const int level : options.Levels) {
            account.MeetBoss(options.Boss, level, skill == PlayerSkill::careless);
            account.CopyTo(folder / std::to_string(level));
        }
        return;
    }
    if (options.IsTower) {
        constexpr int opensAt = 12;
        GrowingAccount account(folder / "own", options.Seed * 1000 + number, options);
        // These wins come before the first part only; later parts reuse the same account and just
        // move its checkpoint.
        for (int level = 0; level < opensAt; ++level) account.Win(skill == PlayerSkill::careless);
        for (const int part : options.Levels) {
            account.ReachTower(part);
            account.CopyTo(folder / std::to_string(part));
        }
        return;
    }
    std::filesystem::create_directories(folder / "1");  // a new player
    // Levels must be filled and ascending: the last one is taken as the highest, and the binary
    // search below relies on the order. If only level 1 is wanted, no game is started.
    if (options.Levels.back() == 1) return;
    GrowingAccount account(folder / "own", options.Seed * 1000 + number, options);
    // The folder of a level holds one win less than its name. For levels 3 and 5 there are four
    // wins, with copies after the second and the fourth.
    for (int level = 2; level <= options.Levels.back(); ++level) {
        account.Win(skill == PlayerSkill::careless);
        if (std::ranges::binary_search(options.Levels, level)) account.CopyTo(folder / std::to_string(level));
    }
}

void SpendPayOf(int victories, bool isCareless) {
    // Read once, so each victory pays as one of this level; only the number passed to the
    // Collector goes up.
    const int level = PlayerLevel();
    for (int won = 1; won <= victories; ++won) {
        GetDataProvider()->Rewards().GivePendingLevelReward(level, true,
                                                            TransactionLocation::LevelWinningRewards);
        GetItemService()->Reward().ClaimPendingRewards(true);
        DoWhatRunsDo(level);
        Collector(isCareless).Spend(level + won);
    }
}

void LeaveAccount(const std::filesystem::path& folder, const std::string& kind,
                  const PlaytestOptions& options) {
    // Without --account these are the stops of a walk.
    const auto missing =
        options.Account.empty() ? std::vector<TutorialId>() : LessonPlan::Named(options.Stops);
    const bool isRich = kind == "rich";
    GrowingAccount account(folder, options.Seed, options);
    for (int level = isRich ? 12 : ParseInt(kind).value(); level > 0; --level) account.Win(false);
    // Comes before the gifts of "rich", so the levels on the way to the boss are won and spent
    // with an ordinary deck.
    if (!options.Boss.empty()) account.MeetBoss(options.Boss, options.Levels.back(), false);
    if (isRich) account.TakeAll();
    Powers().Give(options.With);
    // Or else the server would list all seasons since the playtests' day, in case his records name them.
    NakamaManager::Instance()->Data()->SendPendingData().Forget();
    account.Save(missing);
}

void LeaveAccount(const std::filesystem::path& folder, int level, const std::vector<TutorialId>& missing,
                  const PlaytestOptions& options) {
    std::filesystem::create_directories(folder);
    if (level == 0) return;  // a new player
    GrowingAccount account(folder, options.Seed, options);
    // The first lessons are about spending: who has done it by himself has had them.
    const bool spends = level > LessonPlan::LevelOf(TutorialId::SkillTree);
    // The wins themselves are the same either way. Without spending, the pay stays in the account
    // for the lessons that are still to come.
    for (int won = 0; won < level; ++won) account.Win(false, spends);
    account.Save(missing);
}

}  // namespace ombrik
