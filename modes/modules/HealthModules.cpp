#include "modes/modules/HealthModules.h"

#include <algorithm>
#include <cmath>

#include "actions/blessings/BlessingsService.h"
#include "battlefield/structures/SiegeTowerPlayer.h"
#include "battlefield/units/TroopHealthController.h"
#include "items/skills/CurrencyService.h"
#include "platform/data/Numbers.h"

namespace ombrik {

void HeroBuildingHealthModeModule::InitializeTowerHP(const Ref<SiegeTowerPlayer>& playerTower, int baseHP) {
    _playerTower = playerTower;
    _baseHP = baseHP;
    const double skill = GetCurrencyService()->GetSkillPower(SkillID::PlayerHealth);
    _maxHP = FloorToInt(GetBlessingsService()->Increase(BlessingType::Health, skill + baseHP));
    _towerHPAtFightStart = _maxHP;
    playerTower->InitializeForFight(_maxHP);
}

void HeroBuildingHealthModeModule::Revive() {
    if (_playerTower) _playerTower->ReviveStructure(_maxHP, std::ceil(_maxHP * 0.5));
}

void HeroBuildingHealthModeModule::OnFightStarted() {
    _towerHPAtFightStart = _playerTower ? _playerTower->HealthController->Health() : _maxHP;
}

float HeroBuildingHealthModeModule::GetRemainingHealthRatio() const {
    if (!_playerTower || _playerTower->HealthController->MaxHealth() <= 0) return 1;
    return static_cast<float>(std::clamp(_playerTower->HealthController->GetHealthPercentage(), 0.0, 1.0));
}

float HeroBuildingHealthModeModule::GetLivesLostLastFight() const {
    if (!_playerTower || _playerTower->HealthController->MaxHealth() <= 0) return 0;
    const auto& health = *_playerTower->HealthController;
    return static_cast<float>(std::max(0.0, _towerHPAtFightStart - health.Health()) / health.MaxHealth()) *
           10;
}

}  // namespace ombrik
