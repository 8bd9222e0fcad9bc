/*
 * Builds a unit's stats from balancing data, combat data and the player's skills, then passes
 * later changes on to the health controller and the AI. The order in the constructor matters:
 * starting values go to the health controller by hand, then the listener is attached, and faction
 * modifiers come last. Provider, HealthController and the unit's data must be ready before.
 */
#include "battlefield/units/TroopStatsModule.h"

#include "battlefield/units/TroopAIModule.h"
#include "battlefield/units/TroopController.h"
#include "framework/BaseGameContext.h"
#include "items/balancing/EntityDataProvider.h"
#include "items/definitions/FactionService.h"
#include "items/definitions/ScriptableTroop.h"
#include "items/skills/CurrencyService.h"
#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"

namespace ombrik {

DESCRIBE(TroopStatsModule)

TroopStatsModule::TroopStatsModule(TroopController& troop) : _troop(troop) {
    const EntityDataProvider& provider = *troop.Provider;
    const ItemNames id = troop.ItemID();
    const auto add = [this](StatNames name, double value) { _stats.Add(name, Stat(value)); };
    // The bonus of the skill tree, for allies only.
    const auto bonus = [&](SkillID skill) {
        return troop.IsAlly() ? GetCurrencyService()->GetSkillPower(skill) : 0;
    };
    TroopHealthController& health = *troop.HealthController;

    add(StatNames::DAMAGE, provider.GetDamage(id, troop.Power) + bonus(SkillID::Damage));
    add(StatNames::HEALING, provider.GetHealing(id, troop.Power));
    add(StatNames::SPEED, troop.Data.MovementSpeedMultiplier);
    add(StatNames::CRIT_CHANCE, troop.CombatData.CritChance);
    add(StatNames::CRIT_MULTIPLIER, troop.CombatData.CritMultiplier);
    add(StatNames::COOLDOWN, 0);
    add(StatNames::ATTACK_RANGE, 1);
    add(StatNames::DODGE_CHANCE, bonus(SkillID::Dodge));
    // Passed on by hand, because the listener that does this for later changes is not attached
    // yet.
    health.SetDodge(_stats[StatNames::DODGE_CHANCE].Value());
    add(StatNames::HEALTH, Round(provider.GetHealth(id, troop.Power)));
    if (troop.IsAlly()) {
        _stats.AddModifier(StatNames::HEALTH,
                           std::make_shared<StatModifier>(bonus(SkillID::CharacterHealth)));
    }
    // Comes after the skill modifier, so allies start with that bonus already in their health.
    health.Initialize(_stats[StatNames::HEALTH].Value());
    add(StatNames::LIFESTEAL, 0);
    add(StatNames::MELEE_CLEAVE_RANGE, troop.Data.MeleeCleaveRange);
    add(StatNames::MELEE_CLEAVE_MAX_TARGETS, troop.Data.MaxNumberOfEnemiesHitInMeleeCleave);

    // AIModule is tested at each event, as it may not exist when the stats are built.
    _stats.onStatChanged.Add([this](StatNames name, double value) {
        auto& health = *_troop.HealthController;
        if (name == StatNames::DODGE_CHANCE) health.SetDodge(value);
        if (name == StatNames::HEALTH) health.SetMaxHealth(value);
        if (name == StatNames::COOLDOWN && _troop.AIModule) _troop.AIModule->OnCooldownChanged();
    });
    AddFactionModifiers();
}

// Changes the stats without raising their events, so that the unit keeps the health with which it begins.
void TroopStatsModule::AddFactionModifiers() {
    const auto factions = BaseGameContext::TryGet<FactionService>();  // none in a battle without a game
    const auto gear = _troop.Troop ? _troop.Troop->ScriptableGear : nullptr;
    if (!factions || !gear || !gear->Faction) return;
    const FactionName faction = gear->Faction->ID;
    // Enemies without a faction get nothing, while such allies still receive whatever is listed
    // for NOT_ASSIGNED.
    if (!_troop.IsAlly() && faction == FactionName::NOT_ASSIGNED) return;
    for (const FactionStatModifierData& data : factions->Modifiers(faction))
        _stats[data.StatName].AddModifier(std::make_shared<StatModifier>(data));
}

// Both values come from the health controller and not from the HEALTH stat, which faction
// modifiers can move away from it.
double TroopStatsModule::Health() const { return _troop.HealthController->Health(); }
double TroopStatsModule::MaxHealth() const { return _troop.HealthController->MaxHealth(); }

}  // namespace ombrik
