/*
 * Adds up the levels of a rarity's ranks and checks the table of rarities before anything is
 * computed from it. The check goes through the rarities in order and returns at the first problem,
 * so mending one may bring up the next. Each message after the size check starts with the index of
 * the rarity, counted from 0.
 */
#include "items/gears/UpgradeInfos.h"

#include "platform/data/Describe.h"
#include "platform/data/Format.h"

namespace ombrik {

DESCRIBE(RankUpgradeInfos, MaxLevel, LevelupPrice, RankupCharmPrice, RankupBlueCoinsPrice)
DESCRIBE(UpgradeInfos, RankInfos, StartUpgradeXPCost, FinalUpgradeXPCost, StartSellingXPValue, StartPower,
         FinalPower)
DESCRIBE(DeckbuildingInfos, RarityUpgradeInfos, SameFactionXPBonus)

int UpgradeInfos::TotalLevels() const {
    int total = 0;
    for (const RankUpgradeInfos& rank : RankInfos) total += rank.MaxLevel;
    return total;
}

std::string DeckbuildingInfos::Problem() const {
    if (RarityUpgradeInfos.size() != 5) return "RarityUpgradeInfos: there have to be five rarities";
    for (std::size_t i = 0; i < RarityUpgradeInfos.size(); ++i) {
        const UpgradeInfos& infos = RarityUpgradeInfos[i];
        const std::string place = Format("RarityUpgradeInfos[{0}]", i);
        // One rank with a MaxLevel of 1 totals 1 and is refused; two such ranks total 2 and pass.
        if (infos.RankInfos.empty() || infos.TotalLevels() < 2)
            return place + ": there have to be ranks and levels";
        // Asking for "above 0" and negating the whole also refuses NaN, which "<= 0" would let
        // through.
        if (!(infos.StartUpgradeXPCost > 0 && infos.FinalUpgradeXPCost > 0 && infos.StartPower > 0 &&
              infos.FinalPower > 0)) {
            return place + ": costs and powers have to be above 0";
        }
        for (const RankUpgradeInfos& rank : infos.RankInfos) {
            // The total can hide a bad rank: 5 and -1 make 4 and pass the check above, but the -1
            // is caught here.
            if (rank.MaxLevel < 1 || rank.MaxLevel == 2) return place + ": MaxLevel has to be 1, 3 or more";
            if (!(rank.LevelupPrice >= 0 && rank.RankupCharmPrice >= 0 && rank.RankupBlueCoinsPrice >= 0)) {
                return place + ": there are no prices below 0";
            }
        }
    }
    return {};
}

}  // namespace ombrik
