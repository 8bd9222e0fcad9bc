#include "modes/tower/TowerModeService.h"

#include <algorithm>

#include "common/utility/PackagedDocument.h"
#include "common/utility/UsefulExtensions.h"
#include "framework/BaseGameContext.h"
#include "framework/RemoteConfigService.h"
#include "items/gears/GearService.h"
#include "modes/tower/FactionPanel.h"
#include "modes/tower/TowerEnvironment.h"
#include "persistence/session/NakamaManager.h"
#include "platform/content/Assets.h"
#include "platform/data/Describe.h"
#include "run/generation/ChapterSettings.h"
#include "run/generation/TroopSetSO.h"
#include "run/hud/ATimerView.h"

namespace ombrik {

DESCRIBE(TowerModeSettings, TroopSets, ChapterSettings, FloorPrefabs, CheckpointPrefab, WaveTimerViewPrefab,
         FactionPanelPrefab, PerksEnabled, PerksEnabledOnlyOnCheckpoint, PerksSet, PerksSets)
DESCRIBE(TowerModeSave, CurrentFloor, BestFloorReached, DifficultySnapshot, TowerRewardsPerFloor,
         PendingRewards)
DESCRIBE(TowerModeService, _remoteConfigService)

TowerModeService::TowerModeService()
    : _settings(Assets::Load<TowerModeSettings>("campaign/tower/Settings")) {}

void TowerModeService::Activate(const std::string& feature) {
    _config = _remoteConfigService->GetRemoteConfiguration<ABTowerModeDifficulty>()
                  ->TowerModeNakamaConfig()
                  .Remote.TowerModeConfig;
    std::erase_if(_config.Chapters, [](const auto& chapter) { return chapter.Floors.empty(); });
    if (_config.Chapters.empty()) _config = ReadPackagedDocument<TowerModeConfig>("campaign/Tower.txt");
    for (auto& chapter : _config.Chapters) {
        if (chapter.Floors.empty()) throw FormatError("assets/campaign/Tower.txt: a chapter has no floors");
        chapter.Floors.back().IsCheckpoint = true;
    }

    auto& stored = GetData<LiveOpsSave>()->LiveFeatureSaves[feature].Known;
    _save = std::dynamic_pointer_cast<TowerModeSave>(stored);
    if (!_save) stored = _save = std::make_shared<TowerModeSave>();
    if (_save->DifficultySnapshot == 0) _save->DifficultySnapshot = GetGearService()->GetTopCardTotalPower(8);
    StoreSave();
    _isActive = true;
}

TowerModeSave& TowerModeService::Save() const {
    if (!_save) throw InvalidOperationError("There was no tower yet.");
    return *_save;
}

void TowerModeService::StoreSave() const { GetData<LiveOpsSave>()->Save(); }

std::vector<int> TowerModeService::GetNextFloorIndexes() const {
    const auto& floors = GetCurrentChapterData().Floors;
    std::vector<int> next;
    for (int floor = std::max(0, Save().CurrentFloor + 1); floor < std::ssize(floors); ++floor) {
        next.push_back(floor);
        if (floors[floor].IsCheckpoint) return next;
    }
    return {};
}

int TowerModeService::GetTier() const {
    const auto& tiers = GetCurrentChapterData().RewardTiers;
    const double power = Save().DifficultySnapshot;
    for (int tier = static_cast<int>(tiers.size()) - 1; tier > 0; --tier) {
        if (tiers[tier].DeckPowerMin <= power && power <= tiers[tier].DeckPowerMax) return tier;
    }
    return 0;
}

Ref<TroopSetSO> TowerModeService::GetTroopSetSo(int index) const {
    return UsefulExtensions::GetClamped(_settings->TroopSets->TroopSets, index);
}

void TowerModeService::AddTowerReward(int floor) {
    const auto& rewards = GetFloorData(floor).LevelRewards;
    if (rewards.empty()) return;
    Save().TowerRewardsPerFloor.push_back(UsefulExtensions::GetClamped(rewards, GetTier()).LevelRewards);
    StoreSave();
}

std::vector<PendingReward> TowerModeService::GetTowerRewardsPerFloor() const {
    std::vector<PendingReward> rewards;
    for (const auto& floor : std::exchange(Save().TowerRewardsPerFloor, {}))
        rewards.insert(rewards.end(), floor.begin(), floor.end());
    StoreSave();
    return rewards;
}

void TowerModeService::ClearTowerRewards() const {
    Save().TowerRewardsPerFloor.clear();
    StoreSave();
}

Ref<TowerModeService> GetTowerModeService() { return BaseGameContext::Get<TowerModeService>(); }

}  // namespace ombrik
