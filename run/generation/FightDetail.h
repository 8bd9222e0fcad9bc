#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "platform/core/Announcement.h"
#include "platform/core/Ref.h"
#include "platform/data/Described.h"
#include "run/generation/FightRules.h"

namespace ombrik {

class ScriptableTroop;

// Several enemies of one kind, one after the other.
struct SpawnRuleData {
    DESCRIBED_RECORD(SpawnRuleData)
    std::string UnitId;  // the name of its asset
    int Quantity = 0;
    float StartRuleDelay = 0;  // seconds after the last enemy of the rule before
    float BetweenUnitDelay = 0;
};

// An enemy of a fight.
struct EnemyDetail {
    DESCRIBED_RECORD(EnemyDetail)
    Ref<ScriptableTroop> Character;
    double Power = 0;  // written before the wave begins
    float Delay = 0;   // in seconds after the start of the fight
    bool IsBeast = false;
};

// One fight of a run: its enemies and their times, its coins, and its special rules. The run holds it by
// shared pointer, and stores the progress of the fight in it.
class FightDetail : public Described {
    DESCRIBED_CLASS(FightDetail, Described)

public:
    FightDetail() = default;
    FightDetail(int valueOfFight, int fightIndex) : ValueOfFight(valueOfFight), _fightIndex(fightIndex) {}
    FightDetail(const FightDetail& authored, int fightIndex) : FightDetail(authored) {
        _fightIndex = fightIndex;
    }

    Announcement<int> OnNumberKilledChanged;  // with the number that was set, even if it is negative

    int FightIndex() const { return _fightIndex; }
    bool HasStructure() const { return bool(Structure); }
    bool HasBoss() const;  // who stands there in place of a building
    int NumberKilled() const { return _numberKilled; }
    void SetNumberKilled(int number);
    void SetPower(double power);  // also sets the power of its enemies
    // An unknown unit is left out, with an error that begins with that name.
    void PopulateTacticWave(const std::vector<SpawnRuleData>& rules, const std::string& nameForErrors);
    void OnRead();  // adds the enemies of its own rules

    void AddExtraFightRule(std::shared_ptr<const IFightComponent> rule) {
        _extraFightRules.push_back(std::move(rule));
    }
    void AddExtraFightRules(const std::vector<std::shared_ptr<const IFightComponent>>& rules) {
        _extraFightRules.insert(_extraFightRules.end(), rules.begin(), rules.end());
    }
    // What multiplies the health of its structure.
    float StructureHealthMultiplier() const;
    void SetStructureHealthMultiplier(float multiplier);
    // The first rule of exactly this type, or null.
    template <class T>
    const T* TryGetExtraFightRule() const {
        return TryGetExtraRule<T>(_extraFightRules);
    }

    std::vector<EnemyDetail> Enemies;
    std::vector<SpawnRuleData> SpawnRules;  // how levels write their enemies
    std::string NameKey;                    // what is special about it, told in the shop before; may be empty
    Ref<ScriptableTroop> Structure;  // may also be a boss or mini-boss; stands there when the fight begins
    float StructureHealth = 1;       // beyond its usual one: 0.5 is half as much again, 1 nothing
    int ValueOfFight = 0;            // run coins
    bool ForceBasicShop = false;     // even before a fight with a structure
    double FightGearPower = 0;
    double EnemyPower = 1;  // as a part of that
    std::optional<double> ConfiguredPower;
    bool SkipProductionBasedDelayMultiplier = false;
    bool IsEndless = false;
    float SpawnDelayOffset = 0;  // added to the delay before the first enemy

private:
    int _numberKilled = 0;
    int _fightIndex = 0;
    std::vector<std::shared_ptr<const IFightComponent>> _extraFightRules;
};

}  // namespace ombrik
