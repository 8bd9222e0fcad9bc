#include "modes/boss/BossModeService.h"

#include <algorithm>

#include "common/utility/PackagedDocument.h"
#include "common/utility/UsefulExtensions.h"
#include "framework/BaseGameContext.h"
#include "framework/RemoteConfigService.h"
#include "modes/boss/BossSave.h"
#include "persistence/session/NakamaManager.h"
#include "platform/content/Assets.h"
#include "platform/data/Describe.h"
#include "platform/data/TextCase.h"
#include "run/config/BossAndRevive.h"

namespace ombrik {

DESCRIBE(BossModeService, _remoteConfigService)

BossModeService::BossModeService()
    : _missions(Assets::Load<BossMissionSettingsSO>("campaign/bosses/Missions")) {}

namespace {

int ValueOf(const OrderedMap<std::string, int>& values, const std::string& key) {
    return values.contains(key) ? values.at(key) : 0;
}

BossInfo ComingSoon() {
    BossInfo boss{.Name = "Default", .NextChapterUnlockLevel = 10};
    for (int level = 1; level <= 10; ++level) boss.Levels.push_back({.Level = level, .NumberOfFights = 10});
    return boss;
}

}  // namespace

BossInfo BossModeProgressionSubService::GetBossInfo(const BossMissionSO& mission) const {
    if (mission.IsForeshadowed) return ComingSoon();
    const auto* boss = _config.TryGetBoss(mission.LevelID);
    if (!boss) throw NotFoundError("The bosses' configuration has no " + mission.LevelID + ".");
    return *boss;
}

int BossModeProgressionSubService::GetCurrentLevel(const BossMissionSO& mission) const {
    if (IsLock(mission)) return -1;
    return std::clamp(ValueOf(GetData<BossSave>()->BossProgress, mission.LevelID), 0,
                      std::max(0, GetBossInfo(mission).NbLevelsPerHardcoreMode - 1));
}

BossLevel BossModeProgressionSubService::GetBossLevel(const BossMissionSO& mission) const {
    return UsefulExtensions::GetClamped(GetBossInfo(mission).Levels, GetCurrentLevel(mission));
}

int BossModeProgressionSubService::GetHardModeLevel(const BossMissionSO& mission) const {
    return ValueOf(GetData<BossSave>()->BossHardModeLevel, mission.LevelID);
}

int BossModeProgressionSubService::GetBossLevelIndex(const BossMissionSO& mission) const {
    const auto& all = _missions->AllBossMissions;
    const auto found = std::ranges::find_if(all, [&](const auto& each) { return each == &mission; });
    return found == all.end() ? 0 : static_cast<int>(found - all.begin());
}

int BossModeProgressionSubService::GetLevelEquivalent(const BossMissionSO& mission) const {
    return GetCurrentLevel(mission) + GetBossInfo(mission).NbLevelsPerHardcoreMode *
                                          (GetBossLevelIndex(mission) + GetHardModeLevel(mission));
}

int BossModeProgressionSubService::GetLockDuration(const BossMissionSO& mission) const {
    return GetBossInfo(mission).LockedDuration;
}

bool BossModeProgressionSubService::IsLock(const BossMissionSO& mission) const {
    return mission.IsForeshadowed || !IsPreviousBossCompleted(GetBossInfo(mission));
}

bool BossModeProgressionSubService::IsPreviousBossCompleted(const BossInfo& boss) const {
    const auto& all = _config.BossInfo;
    const auto own =
        std::ranges::find_if(all, [&](const auto& each) { return EqualIgnoringCase(each.Name, boss.Name); });
    if (own == all.begin() || own == all.end()) return true;
    const auto& previous = own[-1];
    const auto save = GetData<BossSave>();
    if (previous.Levels.empty() || !save->BossProgress.contains(previous.Name)) return false;
    return ValueOf(save->BossHardModeLevel, previous.Name) > 0 ||
           ValueOf(save->BossProgress, previous.Name) >= previous.NextChapterUnlockLevel;
}

bool BossModeProgressionSubService::IsMaxLevel(const BossMissionSO& mission) const {
    const int tiers = _config.MaxHardModeLevel;
    return (tiers >= 1 && GetHardModeLevel(mission) >= tiers) ||
           ValueOf(GetData<BossSave>()->BossProgress, mission.LevelID) >=
               GetBossInfo(mission).NbLevelsPerHardcoreMode;
}

std::vector<BossRewardData> BossModeProgressionSubService::GetRewards(const BossMissionSO& mission,
                                                                      bool isWin) const {
    const auto boss = GetBossInfo(mission);
    const int level = GetCurrentLevel(mission);
    if (level < 0) return {};
    const int index = level + GetHardModeLevel(mission) * boss.NbLevelsPerHardcoreMode;
    return boss.GetRewards(isWin, std::min(index, static_cast<int>(boss.Levels.size()) - 1));
}

void BossModeProgressionSubService::IncrementBossLevel(const BossMissionSO& mission) {
    const auto save = GetData<BossSave>();
    ++save->BossProgress[mission.LevelID];
    if (IsMaxLevel(mission) && GetHardModeLevel(mission) + 1 < _config.MaxHardModeLevel) {
        ++save->BossHardModeLevel[mission.LevelID];
        save->BossProgress[mission.LevelID] = 0;
    }
    save->Save();
}

Task<> BossModeService::InitializeAsync() {
    _config = ReadPackagedDocument<BossesConfig>("campaign/Bosses.txt");
    const auto remote = _remoteConfigService->GetRemoteConfiguration<BossLevelConfigurationData>();
    _config.MaxTicketCapping = remote->MaxTicketCapping;
    _config.InitialAmountOfTickets = remote->InitialAmountOfTickets;
    _config.FreeTicketIntervalHours = remote->FreeTicketIntervalHours;
    _config.FreeTicketIntervalMinutes = remote->FreeTicketIntervalMinutes;
    _config.FreeTicketIntervalSeconds = remote->FreeTicketIntervalSeconds;
    _config.MaxHardModeLevel = remote->MaxHardModeLevel;
    return Service::InitializeAsync();
}

bool BossModeService::AB_BossTicketSystemActivated() const {
    return _remoteConfigService->GetRemoteConfiguration<ABTesting_BossModeImprovement>()->NewBossTicketSystem;
}

bool BossModeService::AB_BossReviveSystemActivated() const {
    return _remoteConfigService->GetRemoteConfiguration<ABTesting_BossModeImprovement>()->NewBossReviveSystem;
}

Ref<BossModeService> GetBossModeService() { return BaseGameContext::Get<BossModeService>(); }

}  // namespace ombrik
