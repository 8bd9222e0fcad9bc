/*
 * Works out levels, tiers, locks and rewards of the bosses, and keeps the settings around them.
 * Positions are derived on demand from two saved numbers per boss, the victories in the tier and
 * the tier itself, combined with the boss table. A victory goes through IncrementBossLevel, which
 * may open the next tier and then refreshes the leaderboard score. InitializeAsync replaces the
 * packaged ticket values and tier count with the remote ones, in the same object that both
 * sub-services read, so it has to run before these are relied on.
 */
#include "modes/boss/BossModeService.h"

#include <algorithm>

#include "common/config/Difficulty.h"
#include "common/config/Tables.h"
#include "common/names/ItemNames.h"
#include "common/utility/PackagedDocument.h"
#include "common/utility/UsefulExtensions.h"
#include "framework/BaseGameContext.h"
#include "framework/RemoteConfigService.h"
#include "items/NumberExtension.h"
#include "items/config/RunSettings.h"
#include "items/currencies/CurrencyService.h"
#include "items/gears/GearService.h"
#include "modes/boss/BossSave.h"
#include "persistence/players/LeaderboardManager.h"
#include "persistence/session/NakamaManager.h"
#include "persistence/timers/Timer.h"
#include "platform/content/Assets.h"
#include "platform/data/Describe.h"
#include "platform/data/TextCase.h"
#include "platform/system/Device.h"
#include "progression/locks/FeatureUnlockerService.h"
#include "run/config/BossAndRevive.h"
#include "run/generation/ChapterSettings.h"
#include "sdk_bridge/AccessProcess.h"

namespace ombrik {

DESCRIBE(BossModeService, _remoteConfigService)

BossModeService::BossModeService()
    : _missions(Assets::Load<BossMissionSettingsSO>("campaign/bosses/Missions")),
      _config(ReadPackagedDocument<BossesConfig>("campaign/Bosses.txt", {.RefuseUnknown = true})) {
    // Looks up each mission once so that a missing table entry throws here and not in the middle
    // of play. The sub-service is ready by now, as members are initialised before the constructor
    // body runs.
    for (const auto& mission : _missions->AllBossMissions) _progressionSubService.GetBossInfo(*mission);
}

namespace {

// The entry for foreshadowed missions, which GetBossInfo returns without looking into the table.
// It is built on first use and kept, so the reference stays valid. It has ten levels and no reward
// rows.
const BossInfo& ComingSoon() {
    static const BossInfo boss = [] {
        BossInfo made{.Name = "Default", .NextChapterUnlockLevel = 10};
        for (int level = 1; level <= 10; ++level)
            made.Levels.push_back({.Level = level, .NumberOfFights = 10});
        return made;
    }();
    return boss;
}

}  // namespace

const BossInfo& BossModeProgressionSubService::GetBossInfo(const BossMissionSO& mission) const {
    if (mission.IsForeshadowed) return ComingSoon();
    const auto* boss = _config.TryGetBoss(mission.LevelID);
    if (!boss) throw NotFoundError("assets/campaign/Bosses.txt has no boss " + mission.LevelID + ".");
    return *boss;
}

int BossModeProgressionSubService::GetCurrentLevel(const BossMissionSO& mission) const {
    if (IsLock(mission)) return -1;
    // Example with 10 levels per tier: 12 saved victories on the last tier give 9, its last level.
    // The inner max keeps the upper bound from falling below 0, since std::clamp needs its bounds
    // in order.
    return std::clamp(GetData<BossSave>()->GetLevel(mission.LevelID), 0,
                      std::max(0, GetBossInfo(mission).NbLevelsPerHardcoreMode - 1));
}

// A locked boss counts as level 0 here, not -1. Example: level 3 of tier 2 with 10 levels per tier
// gives 3 + 2 * 10 = 23.
int BossModeProgressionSubService::GetLevelThroughTiers(const BossMissionSO& mission) const {
    return std::max(0, GetCurrentLevel(mission)) +
           GetHardModeLevel(mission) * GetBossInfo(mission).NbLevelsPerHardcoreMode;
}

const BossLevel& BossModeProgressionSubService::GetBossLevelOfTier(const BossMissionSO& mission) const {
    return UsefulExtensions::GetClamped(GetBossInfo(mission).Levels, GetLevelThroughTiers(mission));
}

// Reads by the level within the tier, so ticket prices and refills repeat in later tiers: level 3
// of tier 2 reads row 3, while GetBossLevelOfTier asks for row 23. The clamp turns the -1 of a
// locked boss into the first row.
const BossLevel& BossModeProgressionSubService::GetBossLevel(const BossMissionSO& mission) const {
    const auto& levels = GetBossInfo(mission).Levels;
    return levels.at(std::clamp(GetCurrentLevel(mission), 0, static_cast<int>(levels.size()) - 1));
}

int BossModeProgressionSubService::GetHardModeLevel(const BossMissionSO& mission) const {
    return GetData<BossSave>()->GetHardModeLevel(mission.LevelID);
}

// The victories aren't reset on the last tier, so reaching the level count there adds that tier,
// too. Example with four tiers of 10 levels: tier 3 with 9 victories gives 3, with 10 victories 4.
int BossModeProgressionSubService::GetFinishedTiers(const BossMissionSO& mission) const {
    const int levels = GetBossInfo(mission).NbLevelsPerHardcoreMode;
    return GetHardModeLevel(mission) + (GetData<BossSave>()->GetLevel(mission.LevelID) >= levels ? 1 : 0);
}

int BossModeProgressionSubService::GetBossLevelIndex(const BossMissionSO& mission) const {
    const auto& all = _missions->AllBossMissions;
    // Compares addresses, so a copy of a mission isn't found and yields 0, the same as the first
    // boss.
    const auto found = std::ranges::find_if(all, [&](const auto& each) { return each == &mission; });
    return found == all.end() ? 0 : static_cast<int>(found - all.begin());
}

int BossModeProgressionSubService::GetLastUnlockedBossLevelIndex() const {
    const auto& all = _missions->AllBossMissions;
    const auto locked = std::ranges::find_if(all, [&](const auto& mission) { return IsLock(*mission); });
    // Without a locked boss the search stops at the end, which gives the last index. Example: if
    // the fourth boss is the first locked one, 3 - 1 = 2. If the very first is locked, -1 is
    // raised to 0.
    return std::max(0, static_cast<int>(locked - all.begin()) - 1);
}

// One boss further weighs as much as one tier further. Example with 10 levels per tier: boss index
// 2, tier 1 and level 3 give 3 + 10 * (2 + 1) = 33. A locked boss brings in -1 and so lands one
// below its first level.
int BossModeProgressionSubService::GetLevelEquivalent(const BossMissionSO& mission) const {
    return GetCurrentLevel(mission) + GetBossInfo(mission).NbLevelsPerHardcoreMode *
                                          (GetBossLevelIndex(mission) + GetHardModeLevel(mission));
}

int BossModeProgressionSubService::GetLockDuration(const BossMissionSO& mission) const {
    return GetBossInfo(mission).LockedDuration;
}

bool BossModeProgressionSubService::IsLock(const BossMissionSO& mission) const {
    // Foreshadowing has to be tested by itself, because IsPreviousBossCompleted returns true for a
    // boss that it can't find in the table.
    return mission.IsForeshadowed || !IsPreviousBossCompleted(GetBossInfo(mission));
}

// Follows the order of the table, not that of the mission list. The first boss has no predecessor
// and is open from the start.
bool BossModeProgressionSubService::IsPreviousBossCompleted(const BossInfo& boss) const {
    const auto& all = _config.BossInfo;
    const auto own =
        std::ranges::find_if(all, [&](const auto& each) { return EqualIgnoringCase(each.Name, boss.Name); });
    if (own == all.begin() || own == all.end()) return true;
    const auto& previous = own[-1];
    const auto save = GetData<BossSave>();
    if (previous.Levels.empty() || !save->BossProgress.contains(previous.Name)) return false;
    // Entering a tier resets the victories, so a tier above 0 has to count as completed by itself.
    // Otherwise the next boss would lock again.
    return save->GetHardModeLevel(previous.Name) > 0 ||
           save->GetLevel(previous.Name) >= previous.NextChapterUnlockLevel;
}

// Also true once the saved tier reaches the configured number of tiers, as can happen when that
// number is lowered. A number of 0 switches this first test off.
bool BossModeProgressionSubService::IsMaxLevel(const BossMissionSO& mission) const {
    const int tiers = _config.MaxHardModeLevel;
    return (tiers >= 1 && GetHardModeLevel(mission) >= tiers) ||
           GetData<BossSave>()->GetLevel(mission.LevelID) >= GetBossInfo(mission).NbLevelsPerHardcoreMode;
}

std::vector<IReward> BossModeProgressionSubService::GetRewards(const BossMissionSO& mission,
                                                               bool isWin) const {
    const auto& boss = GetBossInfo(mission);
    if (GetCurrentLevel(mission) < 0) return {};
    // The index stops at the last level of the table, so a position beyond it keeps paying what
    // that level pays.
    return boss.GetRewards(isWin,
                           std::min(GetLevelThroughTiers(mission), static_cast<int>(boss.Levels.size()) - 1));
}

std::vector<std::vector<IReward>> BossModeProgressionSubService::GetAllRewardsListForCurrentHardModeLevel(
    const BossMissionSO& mission) const {
    const auto& boss = GetBossInfo(mission);
    std::vector<std::vector<IReward>> rewards;
    for (int level = 0; level < boss.NbLevelsPerHardcoreMode; ++level) {
        // Not capped by the level table, unlike GetRewards: tier 1 with 10 levels asks for rows 10
        // to 19, and rows that don't exist give empty lists.
        rewards.push_back(
            boss.GetRewards(true, GetHardModeLevel(mission) * boss.NbLevelsPerHardcoreMode + level));
    }
    return rewards;
}

std::vector<IReward> BossModeProgressionSubService::GetNextRewards(const BossMissionSO& mission) const {
    const auto levels = GetAllRewardsListForCurrentHardModeLevel(mission);
    // The -1 of a locked boss has to be raised before the cast. As an unsigned number it would be
    // huge, and the result would be empty.
    const auto next = static_cast<std::size_t>(std::max(GetCurrentLevel(mission), 0));
    return next < levels.size() ? levels[next] : std::vector<IReward>();
}

void BossModeProgressionSubService::IncrementBossLevel(const BossMissionSO& mission) {
    GetData<BossSave>()->IncrementBossLevel(mission.LevelID);
    // Reads the count that was just raised. With 10 levels per tier, the tenth victory on tier 0
    // opens tier 1 and resets the count, so the equality below fails. On the last tier the count
    // stays at 10 and the equality holds.
    if (IsMaxLevel(mission)) IncrementBossHardModeLevel(mission);
    // No tier follows the last one, but its end is celebrated, too.
    if (GetData<BossSave>()->GetLevel(mission.LevelID) == GetBossInfo(mission).NbLevelsPerHardcoreMode)
        _lastHardModeUnlockedBossMission = Ref(&mission);
    // Comes last so that the score includes this victory.
    GetBossModeService()->UpdateLeaderboard();
}

void BossModeProgressionSubService::IncrementBossHardModeLevel(const BossMissionSO& mission) {
    // Tiers count from 0, so with a maximum of 4 the last one is 3: 3 + 1 >= 4 returns here and
    // leaves the victories as they are.
    if (GetHardModeLevel(mission) + 1 >= _config.MaxHardModeLevel) return;
    GetData<BossSave>()->IncrementHardModeLevel(mission.LevelID);
    GetData<BossSave>()->ResetBossLevel(mission.LevelID);
    _lastHardModeUnlockedBossMission = Ref(&mission);
}

// A true answer clears the mark, so asking again gives false. One boss is remembered at a time,
// and a new tier of another boss replaces it.
bool BossModeProgressionSubService::GetHardModeRecentlyUnlocked(const BossMissionSO& mission) {
    if (_lastHardModeUnlockedBossMission != &mission) return false;
    _lastHardModeUnlockedBossMission = nullptr;
    return true;
}

// Raises a boss by at most one tier per call, since the victories are reset along with it. A boss
// that moves up is also marked as recently unlocked.
void BossModeProgressionSubService::MigrateHardMode() {
    for (const auto& mission : _missions->AllBossMissions) {
        if (GetHardModeLevel(*mission) < _config.MaxHardModeLevel &&
            GetData<BossSave>()->GetLevel(mission->LevelID) >= GetBossInfo(*mission).NbLevelsPerHardcoreMode)
            IncrementBossHardModeLevel(*mission);
    }
}

Task<> BossModeService::InitializeAsync() {
    const auto remote = _remoteConfigService->GetRemoteConfiguration<BossLevelConfigurationData>();
    _config.MaxTicketCapping = remote->MaxTicketCapping;
    _config.InitialAmountOfTickets = remote->InitialAmountOfTickets;
    _config.FreeTicketIntervalHours = remote->FreeTicketIntervalHours;
    _config.FreeTicketIntervalMinutes = remote->FreeTicketIntervalMinutes;
    _config.FreeTicketIntervalSeconds = remote->FreeTicketIntervalSeconds;
    _config.MaxHardModeLevel = remote->MaxHardModeLevel;
    // Needs the MaxHardModeLevel set above, which decides whether there is a next tier.
    _progressionSubService.MigrateHardMode();
    // Another player brings another save, so the check is repeated for it.
    NakamaManager::OnPlayerChanged().Add(this, [this] { _progressionSubService.MigrateHardMode(); });
    // Handed over as a function so that it can be evaluated against later progress. A locked boss
    // with levels left is enough to make it true, as locks aren't tested here.
    GetWallet()->SetUse(ItemNames::BossModeTicket, [this] {
        return IsUnlocked() && AB_BossTicketSystemActivated() &&
               std::ranges::any_of(GetBossMissions(), [this](const auto& mission) {
                   return !mission->IsForeshadowed && !_progressionSubService.IsMaxLevel(*mission);
               });
    });
    UpdateLeaderboard();
    return Service::InitializeAsync();
}

const ABTesting_BossModeImprovement& BossModeService::BossModeImprovementConfig() const {
    return *_remoteConfigService->GetRemoteConfiguration<ABTesting_BossModeImprovement>();
}

bool BossModeService::AB_BossTicketSystemActivated() const {
    return BossModeImprovementConfig().NewBossTicketSystem;
}
bool BossModeService::AB_BossReviveSystemActivated() const {
    return BossModeImprovementConfig().NewBossReviveSystem;
}
bool BossModeService::AB_BossUIActivated() const { return BossModeImprovementConfig().NewBossUI; }

bool BossModeService::IsUnlocked() const { return GetFeatureUnlockerService()->IsUnlocked("BossesUnlock"); }

// The table runs through bosses and tiers in one sequence, so a later tier of an early boss shares
// its entries with the bosses after it.
int BossModeService::GetRequiredPlayerPower(const BossMissionSO& mission) const {
    return EntryAt(
        _remoteConfigService->GetRemoteConfiguration<BossModeDifficultyByLevel>()->RequiredPlayerPower,
        _progressionSubService.GetLevelEquivalent(mission));
}

bool BossModeService::ShouldDisplayNotif(const BossMissionSO& mission) const {
    const auto& progression = _progressionSubService;
    if (progression.IsLock(mission) || progression.IsMaxLevel(mission)) return false;
    // Without the ticket system, a timer under the chapter's ID holds the notification back, and
    // neither tickets nor gear power matter.
    if (!AB_BossTicketSystemActivated()) return !Timer::TryGet(mission.ChapterSettings->ID);
    return GetWallet()->GetAmount(ItemNames::BossModeTicket) >=
               progression.GetBossLevel(mission).TicketCost &&
           !NumberExtension::ReadsLess(GetGearService()->GetTotalPower(), GetRequiredPlayerPower(mission));
}

bool BossModeService::ShouldDisplayNotif() const {
    return std::ranges::any_of(GetBossMissions(),
                               [&](const auto& mission) { return ShouldDisplayNotif(*mission); });
}

void BossModeService::UpdateLeaderboard() const {
    if (!_remoteConfigService->GetRemoteConfiguration<ABLeaderboard>()->Activate) return;
    // Computed anew from the save, so a later successful call makes up for a score that wasn't
    // sent.
    const int score = GetData<BossSave>()->GetNumberBossKilled(_config);
    const auto server = NakamaManager::Instance();
    const bool isOnline = Device::IsInternetReachable() && !server->UserId().empty();
    if (score <= 0 || !isOnline) return;  // the score will be sent after the next start
    // Forget lets the request run without waiting for it, so a victory isn't held up by the
    // network.
    server->LeaderboardManager()->SetPersonalLeaderboardRecord(score, "boss_killed_leaderboard").Forget();
}

void BossModeService::Cheat_ResetFirstTimePlayed() const {
    if (!AccessProcess::IsGranted()) return;
    GetData<BossSave>()->FirstTimePlaying = false;
    GetData<BossSave>()->Save();
}

Ref<BossModeService> GetBossModeService() { return BaseGameContext::Get<BossModeService>(); }

}  // namespace ombrik
