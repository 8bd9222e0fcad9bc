#pragma once

#include "battlefield/stats/Stat.h"
#include "board/gear/AGearModule.h"

namespace ombrik {

// The numbers of a gear that skills and perks can change.
class GearStatModule : public AGearModule, public IStatHolder {
public:
    explicit GearStatModule(GearController& gear);

    double Health() const override { return 0; }  // gears have none
    double MaxHealth() const override { return 0; }
    StatsContainer& Stats() override { return _stats; }

private:
    StatsContainer _stats;
};

}  // namespace ombrik
