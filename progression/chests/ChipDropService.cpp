/*
 * Rolls for a boss gem when an enemy is killed in a run, and pays it out at once. OnGameplayStart
 * decides whether the run takes part and subscribes to the kills, HandleEnemyKilled filters and
 * rolls, and OnGameplayEnd disconnects. The counters live in the save, so they carry over from run
 * to run.
 */
#include "progression/chests/ChipDropService.h"

#include "battlefield/stage/CharacterManager.h"
#include "battlefield/stage/CrowdView.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopHelper.h"
#include "common/names/ItemNames.h"
#include "framework/RemoteConfigService.h"
#include "items/ItemService.h"
#include "items/flight/FlyingCurrencyService.h"
#include "items/rewards/RewardSystem.h"
#include "persistence/PlayerLevel.h"
#include "persistence/session/NakamaManager.h"
#include "platform/data/Describe.h"
#include "platform/data/Random.h"
#include "platform/scene/SceneObject.h"
#include "progression/chests/ChestConfigs.h"
#include "progression/chests/ChipDropSave.h"

namespace ombrik {

DESCRIBE(ChipDropService)

const ChipDropConfig& ChipDropService::Config() { return *GetRemoteConfiguration<ChipDropConfig>(); }
ChipDropSave& ChipDropService::Save() { return *GetData<ChipDropSave>(); }

void ChipDropService::OnGameplayStart(std::function<int()> fightIndex) {
    _fightIndex = std::move(fightIndex);
    _analyticsTracking = PlayerLevel();
    const auto enemies = TroopHelper::GetCharacterManager(false);
    if (!Config().Enable || _analyticsTracking < Config().ChipDropActivationLevel || !enemies) return;
    // Runs at the same player level share one count of gems; it starts again only when the level
    // differs from the saved one.
    if (Save().ChipDropLevelIndex != _analyticsTracking) {
        Save().ChipDropLevelCount = 0;
        Save().ChipDropLevelIndex = _analyticsTracking;
        Save().Save();
    }
    _kills = enemies->OnCharacterKilled.Add([this](TroopController& enemy) { HandleEnemyKilled(enemy); });
}

void ChipDropService::OnGameplayEnd() { _kills.Disconnect(); }

bool ChipDropService::IsActiveForCurrentWave() const {
    // Only the activation level itself has to wait for the wave. With the defaults, level 7 needs
    // a fight index of at least 1, while level 8 gets gems from the start.
    return _analyticsTracking > Config().ChipDropActivationLevel ||
           _fightIndex() >= Config().ChipDropActivationWave;
}

void ChipDropService::HandleEnemyKilled(TroopController& enemy) {
    if (enemy.HasGotThrough()) return;           // nobody has beaten it
    if (NakamaManager::ReloadingGame()) return;  // the account has been left in the run
    ChipDropSave& save = Save();
    if (!IsActiveForCurrentWave() || save.ChipDropLevelCount >= Config().ChipDropLimitPerLevel) return;
    const bool isFirst = !std::exchange(save.ChipFtueDone, true);
    // With a base of 250, the chance is 1 in 250 after a gem and 1 in 50 after 200 kills without
    // one. A base lowered below the saved counter gives zero or less, which grants the gem without
    // a roll.
    const int left = Config().ChipDropBaseRate - save.ChipPityCounter;
    if (isFirst || left <= 0 || Random::Shared().Below(left) == 0)
        GrantChip(enemy, isFirst);
    else
        ++save.ChipPityCounter;
    // Also stores what GrantChip has changed, since that doesn't save by itself.
    save.Save();
    if (isFirst) OnFirstChip.Raise();
}

void ChipDropService::GrantChip(const TroopController& enemy, bool isFirst) {
    Save().ChipPityCounter = 0;
    ++Save().ChipDropLevelCount;
    GetItemService()->Reward().Claim(ItemNames::BossGem, 1, TransactionLocation::RandomEnemy);
    const auto flight = FlyingCurrencyService::Instance();
    if (flight && !isFirst)  // that one flies from the popup that explains it
        flight->BurstCurrency(1, CrowdView::OnScreen(*enemy.Owner()), ItemNames::BossGem);
}

}  // namespace ombrik
