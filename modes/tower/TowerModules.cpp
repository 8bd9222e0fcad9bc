/*
 * Adapts the general battle rules and screens to the tower. The modules for health, coins,
 * rewards, progress and revives ask the tower service or the remote configuration at each call, so
 * they follow the current chapter and floor without a copy of their own. The two modules with a
 * view instead connect it to battle events in InitModule, once their base class has made the copy.
 */
#include "modes/tower/TowerModules.h"

#include <cmath>

#include "battlefield/stage/CharacterManagerContainer.h"
#include "battlefield/stage/GameStateManager.h"
#include "battlefield/units/TroopController.h"
#include "common/config/Tables.h"
#include "common/localization/Localization.h"
#include "framework/RemoteConfigService.h"
#include "items/ItemService.h"
#include "items/definitions/ScriptableGear.h"
#include "items/definitions/ScriptableTroop.h"
#include "items/rewards/RewardSystem.h"
#include "modes/tower/TowerMode.h"
#include "modes/tower/TowerModeService.h"
#include "platform/data/Describe.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/rules/GameplayService.h"

namespace ombrik {

DESCRIBE(TowerWinPopup)
DESCRIBE(TowerLosePopup)

void TowerLosePopup::Update() {
    const auto revive = CurrentMode()->TryGetModuleOfType<IReviveModeModule>();
    if (revive && revive->GetReviveOption() == ReviveOption::NO_REVIVE) HideReviveOffer();
}

int TowerLosePopup::WavesBeforeRun() const { return GetTowerModeService()->FloorsBelowRun(); }

int TowerPlayerHealthModeModule::GetPlayerHealth() const {
    return GetTowerModeService()->GetCurrentChapterData().PlayerStartingHealth;
}

int TowerCoinModeModule::GetStartingCoins() const {
    return GetTowerModeService()->GetCurrentChapterData().CoinsAtStart;
}

void TowerRewardModeModule::GivePendingRewards(float fightPercent) {
    const auto service = GetTowerModeService();
    // A fight percent of 0.99 still gives nothing. From 1 on it scales the amounts, rounded down:
    // a reward of 5 at 1.5 is 7.5 and gives 7.
    if (fightPercent < 1 || !service->IsActive()) return;
    for (const auto& reward : service->GetTowerRewardsPerFloor())
        GetItemService()->Reward().AddPending(reward.Id, std::floor(reward.Amount * fightPercent),
                                              TransactionLocation::TowerModeRewards);
}

std::string TowerProgressIndicatorModeModule::GetProgressText() const {
    // With 10 floors below the run, fight index 2 and 5 fights, the text gets 10 + 2 + 1 = 13 and
    // 10 + 5 = 15.
    const int below = GetTowerModeService()->FloorsBelowRun();
    const auto progress = GameProgressManager::Instance();
    return Format(Localization::GetTranslation(_localizationKey), below + progress->FightIndex() + 1,
                  below + progress->FightCount());
}

void TowerEndgameTitleModeModule::InitModule() {
    const auto service = GetTowerModeService();
    const auto floors = service->GetNextFloorIndexes();
    // No further floors also counts as the top; testing that first keeps back() from being called
    // on an empty list.
    _isForTop = floors.empty() || service->IsLastFloor(floors.back());
}

ReviveOption TowerModeReviveModeModule::GetReviveOption() const {
    const auto& config = GetRemoteConfiguration<ABTowerModeRevive>()->ReviveConfig();
    return config.ReviveEntries.empty() || _mode.IsEventOver() ? ReviveOption::NO_REVIVE
                                                               : config.ReviveOption;
}

int TowerModeReviveModeModule::GetPrice() const {
    const auto& entries = GetRemoteConfiguration<ABTowerModeRevive>()->ReviveConfig().ReviveEntries;
    if (entries.empty()) return 0;
    // The last row in table order whose floor isn't above the saved one wins, so the rows have to
    // ascend by floor. With rows for 0, 10 and 20, floor 15 takes the row for 10; a floor below
    // the first row still takes the first.
    const ReviveEntry* row = &entries.front();
    for (const auto& entry : entries) {
        if (entry.Floor <= GetTowerModeService()->Save().CurrentFloor) row = &entry;
    }
    return EntryAt(row->Costs, GameProgressManager::Instance()->FailCount());
}

void EndlessWaveTimerUiModeModule::InitModule() {
    UIInstantiationModeModule::InitModule();
    const auto view = Instance();
    // Without a template or a gameplay screen there is no copy, and nothing is connected.
    if (!view) return;
    const auto enemies = CharacterManagerContainer::Instance()->EnemyManager;
    enemies->WaveDelayUpdated.Add(&*view, &ATimerView::UpdateTimer);
    enemies->NewWaveStarted.Add(&*view, &ATimerView::OnTimerFinished);
    GameStateManager::Instance()->OnStateChanged.Add(&*view, &ATimerView::OnStateChanged);
    view->SetVisible(false);
}

void InGameFactionBonusUIModeModule::InitModule() {
    UIInstantiationModeModule::InitModule();
    const auto panel = Instance();
    if (!panel) return;
    const auto& modifiers = GetTowerModeService()->GetCurrentChapterData().FactionStatsModifiers;
    panel->Refresh(modifiers);
    panel->SetVisible(false);
    // Without modifiers the panel stays hidden for the whole battle, because neither handler is
    // added.
    if (modifiers.empty()) return;
    const auto show = [panel](GameState state) {
        panel->SetVisible(state == GameState::Combat || state == GameState::Store);
    };
    const auto highlight = [panel](const Ref<ITeamAffiliated>& attacker, const Ref<ITeamAffiliated>&) {
        // An attacker may be no troop, or a troop without gear or faction; each step passes null
        // on, and such a hit highlights nothing.
        const auto unit = attacker.As<TroopController>();
        const auto gear = unit && unit->Troop ? unit->Troop->ScriptableGear : nullptr;
        if (gear && gear->Faction) panel->PlayHighlightAnimation(gear->Faction);
    };
    GameStateManager::Instance()->OnStateChanged.Add(&*panel, show);
    CharacterManagerContainer::Instance()->EnemyManager->CharacterHitted.Add(&*panel, highlight);
}

}  // namespace ombrik
