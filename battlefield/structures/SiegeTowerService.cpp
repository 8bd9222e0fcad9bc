/*
 * Manages the player's tower during an attempt and the offers to heal it, first by video and then
 * for diamonds. StartAttempt stores the tower, resets the counters and subscribes to whatever may
 * change the offer; EndAttempt undoes all of this. Listeners of HealOptionChanged learn only that
 * something may have changed and have to ask GetAvailableHealOption again. Both ways of healing
 * count their use first and then meet in HealTower, which also makes the tower invulnerable for a
 * while.
 */
#include "battlefield/structures/SiegeTowerService.h"

#include <algorithm>
#include <utility>

#include "battlefield/stage/GameStateManager.h"
#include "battlefield/stage/IsInCombat.h"
#include "battlefield/statuses/Status.h"
#include "battlefield/structures/SiegeTowerPlayer.h"
#include "common/config/ABTestingHeroBuildingConfig.h"
#include "common/names/ItemNames.h"
#include "framework/BaseGameContext.h"
#include "framework/RemoteConfigService.h"
#include "items/currencies/CurrencyService.h"
#include "persistence/PlayerLevel.h"
#include "persistence/records/LocalSaves.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "sdk_bridge/Grindle.h"

namespace ombrik {

DESCRIBE(SiegeTowerService)
DESCRIBE(SiegeTowerHealConfig, Enabled, HealthThresholdPercent, MaxRvHeals, MaxDiamondHeals, BaseDiamondCost,
         DiamondCostIncrement, DiamondCostCap, InvulnerabilityDurationSeconds, MinLevel)

void SiegeTowerService::StartAttempt(Ref<SiegeTowerPlayer> playerTower) {
    // Ends a former attempt first, so that no subscription or status is left over from it.
    EndAttempt();
    _playerTower = playerTower;
    _towerClampOffset = GetRemoteConfiguration<ABTestingHeroBuildingConfig>()->TowerClampOffset;
    _healConfig = GetRemoteConfiguration<SiegeTowerHealConfig>();
    // The tower and its offset are already set here, so IsBehindPlayerTower and Remember work even
    // when healing isn't offered.
    if (!GetData<GameParams>() || !_healConfig->IsEnabled(PlayerLevel()))
        return;  // no records in a trial battle
    _isHealAttemptActive = true;
    _rvHealsUsed = _diamondHealsBought = 0;
    auto& health = *playerTower->HealthController;
    // The subscriptions are collected in _followed, so that EndAttempt can drop them together by
    // clearing it.
    _followed.emplace_back(
        health.OnHealthChanged.Add([this](TroopHealthController&, double) { HealOptionChanged.Raise(); }));
    _followed.emplace_back(
        health.OnKilled.Add([this](TroopHealthController&) { HealOptionChanged.Raise(); }));
    _followed.emplace_back(
        GameStateManager::Instance()->OnStateChanged.Add([this](GameState state) { StateChanged(state); }));
    _followed.emplace_back(GetWallet()->GetOnAmountChanged(ItemNames::Diamonds).Add([this](double) {
        HealOptionChanged.Raise();
    }));
    Grindle::SubscribeOnRewardedVideoLoaded(this, &SiegeTowerService::VideoLoaded);
    HealOptionChanged.Raise();
}

void SiegeTowerService::EndAttempt() {
    const bool wasActive = std::exchange(_isHealAttemptActive, false);
    _followed.clear();
    Grindle::UnSubscribeOnRewardedVideoLoaded(this, &SiegeTowerService::VideoLoaded);
    // Must come before the tower is forgotten, since the statuses are taken off through
    // _playerTower.
    RemoveStatuses();
    _playerTower = nullptr;
    // Raised last, when listeners already find no tower and no active attempt, and only if healing
    // was on offer before.
    if (wasActive) HealOptionChanged.Raise();
}

SiegeTowerMemory SiegeTowerService::Remember() const {
    if (!_playerTower) return {};
    return {_playerTower->HealthController->GetHealthPercentage(), _rvHealsUsed, _diamondHealsBought};
}

void SiegeTowerService::Recall(const SiegeTowerMemory& memory) {
    // Belongs after StartAttempt, which sets the tower and would zero the counters again. A memory
    // without health changes nothing.
    if (!_playerTower || memory.Health <= 0) return;
    _rvHealsUsed = memory.VideoHeals;
    _diamondHealsBought = memory.DiamondHeals;
    auto& health = *_playerTower->HealthController;
    // The remembered health is a share of the maximum: 0.4 of 500 gives 200, and anything above 1
    // counts as 1.
    health.Reinitialize(health.MaxHealth(), health.MaxHealth() * std::min(memory.Health, 1.0));
}

bool SiegeTowerService::IsBehindPlayerTower(float x) const {
    // The offset moves the border: with the tower at 5 and an offset of 1.5, everything below 6.5
    // is behind it.
    return _playerTower && x < _playerTower->Owner()->Position().X + _towerClampOffset;
}

// Healing

bool SiegeTowerService::IsVideoLeft() const {
    return _isHealAttemptActive && _playerTower && _playerTower->IsAlive() &&
           _rvHealsUsed < _healConfig->MaxRvHeals;
}

SiegeTowerHealOption SiegeTowerService::GetAvailableHealOption() const {
    if (!_isHealAttemptActive || !_playerTower || !IsInCombat()) return SiegeTowerHealOption::NONE;
    const auto& health = *_playerTower->HealthController;
    // The limit is configured in percent but the health is a fraction, hence the division. Health
    // exactly at the limit gets no offer.
    if (!health.IsAlive() || health.Health() <= 0 || health.MaxHealth() <= 0 ||
        health.GetHealthPercentage() >= _healConfig->HealthThresholdPercent / 100)
        return SiegeTowerHealOption::NONE;
    // A video goes before diamonds: they are offered only when no video is left or none is ready.
    if (IsVideoLeft() && Grindle::IsRewardedVideoAvailable()) return SiegeTowerHealOption::RV;
    const bool canBuy = _diamondHealsBought < _healConfig->MaxDiamondHeals &&
                        GetWallet()->GetAmount(ItemNames::Diamonds) >= GetCurrentDiamondCost();
    return canBuy ? SiegeTowerHealOption::DIAMOND : SiegeTowerHealOption::NONE;
}

int SiegeTowerService::GetCurrentDiamondCost() const {
    const auto config = GetRemoteConfiguration<SiegeTowerHealConfig>();
    // Each purchase makes the next one dearer, up to the cap: a base of 50, a step of 25 and a cap
    // of 90 give 50, 75, 90 and then 90 again.
    return std::min(config->BaseDiamondCost + config->DiamondCostIncrement * _diamondHealsBought,
                    config->DiamondCostCap);
}

void SiegeTowerService::HealWithRv() {
    // Asks less than GetAvailableHealOption does: the tower must be alive with a video heal left,
    // but neither its health nor the combat state is looked at again.
    if (!IsVideoLeft()) return;
    ++_rvHealsUsed;
    HealTower();
}

bool SiegeTowerService::TryHealWithDiamonds() {
    // The offer is checked first, so nothing is paid unless diamonds are the current option. If
    // the payment fails, neither the counter nor the tower changes.
    if (GetAvailableHealOption() != SiegeTowerHealOption::DIAMOND ||
        !GetWallet()->Consume(ItemNames::Diamonds, GetCurrentDiamondCost(),
                              TransactionLocation::SiegeTowerHeal))
        return false;
    // Counted only after the payment, because the price is worked out from this number.
    ++_diamondHealsBought;
    HealTower();
    return true;
}

void SiegeTowerService::HealTower() {
    _playerTower->HealToFull();
    const auto status = std::make_shared<InvulnerableStatus>(_healConfig->InvulnerabilityDurationSeconds);
    _playerTower->AddStatus(status);
    // Kept so that RemoveStatuses can take off this very object before its time is over.
    _invulnerableStatuses.push_back(status);
    HealOptionChanged.Raise();
}

void SiegeTowerService::RemoveStatuses() {
    // The list is emptied before the loop starts, so a call that came back here during a removal
    // would find nothing to remove twice.
    for (const auto& status : std::exchange(_invulnerableStatuses, {})) {
        if (_playerTower) _playerTower->RemoveStatus(status);
    }
}

void SiegeTowerService::StateChanged(GameState state) {
    // Invulnerability doesn't outlast the combat, even if some of its seconds are left.
    if (state != GameState::Combat) RemoveStatuses();
    HealOptionChanged.Raise();
}

Ref<SiegeTowerService> GetSiegeTowerService() { return BaseGameContext::Get<SiegeTowerService>(); }

}  // namespace ombrik
