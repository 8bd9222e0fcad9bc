/*
 * Builds the stats of a gear at a given power from the components that the data provider has for
 * it. A missing component leaves out its stats, so callers should ask HasStat before they read
 * one.
 */
#include "battlefield/stats/StatCalculator.h"

#include "items/balancing/DataProvider.h"
#include "items/gears/Gear.h"
#include "platform/data/Numbers.h"

namespace ombrik {

StatsContainer StatCalculator::GetStats(const GearSerializer& gear, double power) {
    const EntityDataProvider& provider = GetDataProvider()->Gears();
    const auto id = static_cast<ItemNames>(gear.Id);
    StatsContainer stats;
    const auto add = [&](StatNames name, double value) { stats.Add(name, Stat(value)); };

    if (const auto* data = provider.TryGet<GearComponent>(id)) {
        add(StatNames::SPAWN_RATE, 1 / data->ProductionRequirement);
        add(StatNames::COOLDOWN, data->Cooldown);
    }
    // Stays 1 without a CombatComponent, so damage over time then equals the rounded multiplier.
    double damage = 1;
    if (const auto* combat = provider.TryGet<CombatComponent>(id)) {
        damage = provider.GetDamage(id, power);
        add(StatNames::DAMAGE, damage);
        add(StatNames::CRIT_CHANCE, combat->CritChance);
        add(StatNames::CRIT_MULTIPLIER, combat->CritMultiplier);
    }
    if (provider.TryGet<HealingComponent>(id)) add(StatNames::HEALING, provider.GetHealing(id, power));
    // Has to follow the combat part, because it uses that damage and replaces the DAMAGE stat: 40
    // with a multiplier of 0.2 becomes 8. IsPerSecond tests for the same component.
    if (const auto* overTime = provider.TryGet<DOTComponent>(id))
        add(StatNames::DAMAGE, Round(damage * overTime->DamagePerSecondMultiplier));
    if (provider.TryGet<TroopComponent>(id)) add(StatNames::HEALTH, provider.GetHealth(id, power));
    return stats;
}

bool StatCalculator::IsPerSecond(const GearSerializer& gear, StatNames stat) {
    const EntityDataProvider& provider = GetDataProvider()->Gears();
    return stat == StatNames::DAMAGE && provider.TryGet<DOTComponent>(static_cast<ItemNames>(gear.Id));
}

}  // namespace ombrik
