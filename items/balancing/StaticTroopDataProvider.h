#pragma once

#include <vector>

#include "platform/content/Asset.h"

namespace ombrik {

// What troops cost, deal and endure at each level, from 0 on.
class StaticTroopDataProvider : public Asset {
    DESCRIBED_CLASS(StaticTroopDataProvider, Asset)

public:
    static constexpr int LevelCount = 2009;

    StaticTroopDataProvider();
    void CreateSingleton();  // does nothing if there is one
    static Ref<StaticTroopDataProvider> Instance();

    std::vector<double> costValues;
    std::vector<int> damageValues;
    std::vector<int> healthValues;
};

}  // namespace ombrik
