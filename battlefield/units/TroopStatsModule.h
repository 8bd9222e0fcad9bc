#pragma once

#include "battlefield/stats/Stat.h"

namespace ombrik {

class TroopController;

// The numbers of a unit, made from its data, its power, the skill tree and the mode that is played.
class TroopStatsModule : public Object, public IStatHolder {
    DESCRIBED_CLASS(TroopStatsModule, Object)

public:
    explicit TroopStatsModule(TroopController& troop);

    double Health() const override;
    double MaxHealth() const override;
    StatsContainer& Stats() override { return _stats; }

private:
    void AddFactionModifiers();

    TroopController& _troop;  // owns this
    StatsContainer _stats;
};

}  // namespace ombrik
