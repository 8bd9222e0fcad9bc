/*
 * Turns the spawn rules of a fight into enemies with start times, and keeps its power, kill count
 * and extra rules. OnRead checks the rules written in a level and throws on bad values, then lets
 * PopulateTacticWave append the enemies; that method itself only logs unknown units and goes on.
 * The appended enemies have no power yet, so SetPower has to come after they are in the list.
 */
#include "run/generation/FightDetail.h"

#include <algorithm>

#include "items/definitions/ScriptableTroop.h"
#include "platform/content/Assets.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "run/generation/ScriptableDifficultyProfile.h"

namespace ombrik {

DESCRIBE(SpawnRuleData, UnitId, Quantity, StartRuleDelay, BetweenUnitDelay)
DESCRIBE(EnemyDetail, Character, Power, Delay, IsBeast)
DESCRIBE(FightDetail, Enemies, SpawnRules, NameKey, Structure, StructureHealth, ValueOfFight, ForceBasicShop,
         _fightIndex, FightGearPower, ConfiguredPower, SkipProductionBasedDelayMultiplier, IsEndless,
         SpawnDelayOffset)

bool FightDetail::HasBoss() const {
    return HasStructure() && Structure->GetEnemyCategory() == TroopCategory::Boss;
}

void FightDetail::SetNumberKilled(int number) {
    _numberKilled = std::max(0, number);
    OnNumberKilledChanged.Raise(number);
}

void FightDetail::SetPower(double power) {
    FightGearPower = power;
    // Reaches only the enemies present now. With a power of 200 and an EnemyPower of 0.5, each of
    // them gets 100.
    for (auto& enemy : Enemies) enemy.Power = power * EnemyPower;
}

void FightDetail::PopulateTacticWave(const std::vector<SpawnRuleData>& rules,
                                     const std::string& nameForErrors) {
    if (rules.empty()) Log::Error(nameForErrors + " has no spawn rules.");
    // Runs on through all rules. Two units with a start delay of 1 and 2 between them, then a rule
    // of one unit with a start delay of 3, come at 1, 3 and 6 seconds. A rule with an unknown unit
    // adds no time.
    float time = 0;
    for (const auto& rule : rules) {
        const std::string path = "battle/troops/" + rule.UnitId;
        if (rule.UnitId.empty() || !Assets::Exists(path, "ScriptableTroop")) {
            Log::Error(nameForErrors + " references unknown unit '" + rule.UnitId + "'.");
            continue;
        }
        const auto unit = Assets::Load<ScriptableTroop>(path);
        time += rule.StartRuleDelay;
        // Enemies already in the list count too. With 3 places left, a quantity of 5 gives 3
        // enemies, and with none left the loop doesn't run.
        const int room = ScriptableDifficultyProfile::MostEnemies - static_cast<int>(Enemies.size());
        for (int i = 0; i < std::min(rule.Quantity, room); ++i) {
            if (i > 0) time += rule.BetweenUnitDelay;
            Enemies.push_back({.Character = unit, .Delay = time});
        }
    }
}

float FightDetail::StructureHealthMultiplier() const {
    const auto* rule = TryGetExtraFightRule<StructureHealthMultiplierComponent>();
    return rule ? rule->GetStructureHealthMultiplier() : 1;
}

// Before all others, because the first rule of a kind counts.
void FightDetail::SetStructureHealthMultiplier(float multiplier) {
    // An older multiplier stays in the list behind this one, but the lookup no longer gets to it.
    _extraFightRules.insert(_extraFightRules.begin(),
                            std::make_shared<StructureHealthMultiplierComponent>(multiplier));
}

// Planned enemies keep their times, however strong the board is.
void FightDetail::OnRead() {
    if (ValueOfFight < 0) throw JsonError("valueOfFight can't be below 0");
    // At 1 no rule is needed, since StructureHealthMultiplier returns 1 without one.
    if (StructureHealth != 1)
        AddExtraFightRule(std::make_shared<StructureHealthMultiplierComponent>(StructureHealth));
    if (SpawnRules.empty()) return;
    for (const auto& rule : SpawnRules) {
        Assets::Load<ScriptableTroop>("battle/troops/" + rule.UnitId);
        constexpr int most = ScriptableDifficultyProfile::MostEnemies;
        // Limits each rule by itself. Several valid rules can still exceed the maximum together,
        // and then PopulateTacticWave cuts off the rest.
        if (rule.Quantity < 1 || rule.Quantity > most)
            throw JsonError(
                Format("spawnRules: the quantity of {0} has to be from 1 to {1}", rule.UnitId, most));
        constexpr float longest = 300;  // nobody waits longer for an enemy
        for (const float delay : {rule.StartRuleDelay, rule.BetweenUnitDelay}) {
            // Written as a negated range so that NaN is refused as well: its comparisons are
            // false, and a plain test for too small or too large would let it through.
            if (!(delay >= 0 && delay <= longest))
                throw JsonError(
                    Format("spawnRules: the delays of {0} have to be from 0 to {1} s", rule.UnitId, longest));
        }
    }
    // Runs after every rule has passed the checks, so a bad rule throws before any enemy is added.
    PopulateTacticWave(SpawnRules, "A fight of a level");
    SkipProductionBasedDelayMultiplier = true;
}

}  // namespace ombrik
