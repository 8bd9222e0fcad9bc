#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "platform/core/Announcement.h"
#include "platform/core/Ref.h"
#include "platform/data/Described.h"
#include "run/generation/FightRules.h"

namespace ombrik {

class ScriptableTroop;

// An enemy that a fight sends.
struct EnemyDetail {
    DESCRIBED_RECORD(EnemyDetail)
    Ref<ScriptableTroop> Character;
    double Power = 0;  // written before the wave begins
    float Delay = 0;   // in seconds after the start of the fight
    bool IsBeast = false;
};

// One fight of a run: who comes and when, what it pays, and the rules of its own. The run holds it by shared pointer, and
// writes into it how the fight goes.
class FightDetail : public Described {
    DESCRIBED_CLASS(FightDetail, Described)

public:
    FightDetail() = default;
    FightDetail(int valueOfFight, int fightIndex) : ValueOfFight(valueOfFight), _fightIndex(fightIndex) {}
    FightDetail(const FightDetail& authored, int fightIndex) : FightDetail(authored) {
        _fightIndex = fightIndex;
    }

    Announcement<int> OnNumberKilledChanged;  // with the number as it was set, also a negative one

    int FightIndex() const { return _fightIndex; }
    bool HasStructure() const { return bool(Structure); }
    int NumberKilled() const { return _numberKilled; }
    void SetNumberKilled(int number);
    void SetPower(double power);  // also that of its enemies

    void AddExtraFightRule(std::shared_ptr<const IFightComponent> rule) {
        _extraFightRules.push_back(std::move(rule));
    }
    void AddExtraFightRules(const std::vector<std::shared_ptr<const IFightComponent>>& rules) {
        _extraFightRules.insert(_extraFightRules.end(), rules.begin(), rules.end());
    }
    // The first of exactly that type, or null.
    template <class T>
    const T* TryGetExtraFightRule() const {
        return TryGetExtraRule<T>(_extraFightRules);
    }

    std::vector<EnemyDetail> Enemies;
    Ref<ScriptableTroop> Structure;  // or boss or mini-boss: it stands there before the others come
    int ValueOfFight = 0;            // run coins
    bool ForceBasicShop = false;     // even before a structure
    double FightGearPower = 0;
    std::optional<double> ConfiguredPower;
    bool SkipProductionBasedDelayMultiplier = false;
    bool IsEndless = false;
    float SpawnDelayOffset = 0;  // before the first spawn

private:
    int _numberKilled = 0;
    int _fightIndex = 0;
    std::vector<std::shared_ptr<const IFightComponent>> _extraFightRules;
};

}  // namespace ombrik
