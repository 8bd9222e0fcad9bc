/*
 * Converts between gems and coins at a rate that depends on the level, and holds the settings for
 * sacrifices and rank bonuses. The green and blue variants differ only in their table and in the
 * currency they give out; the arithmetic is shared in CoinsPerGemValue. The overloads without a
 * level use the player's present one.
 */
#include "items/config/Economy.h"

#include <algorithm>
#include <cmath>

#include "common/config/JsonText.h"
#include "common/config/Tables.h"
#include "common/names/ItemNames.h"
#include "persistence/PlayerLevel.h"
#include "platform/data/Numbers.h"

namespace ombrik {

DESCRIBE(CoinsPerGemValue, Values)
DESCRIBE(GreenCoinsPerGemValue)
DESCRIBE(BlueCoinsPerGemValue)
DESCRIBE(DummiesExpValue, Exp)
DESCRIBE(DummySacrificeExpConfig, Common, Uncommon, Rare, Epic, Legendary)
DESCRIBE(RankUpPowerBonusConfig, JsonString)
DESCRIBE(GearGxpUpgradeSystem, Activate, MaxSimultaneousLevelUpgrades, BreakValuePct, FactionIcons,
         ConvertGxpRare, ConvertGxpEpic, ConvertGxpLegendary, GxpCardCommonMin, GxpCardCommonMax,
         GxpCardUncommonMin, GxpCardUncommonMax, GxpCardRareMin, GxpCardRareMax, GxpCardEpicMin,
         GxpCardEpicMax, GxpCardLegendaryMin, GxpCardLegendaryMax)

ItemNames CoinsPerGemValue::InCurrency() const { return ItemNames::Diamonds; }
ItemNames GreenCoinsPerGemValue::OutCurrency() const { return ItemNames::GreenCoins; }
ItemNames BlueCoinsPerGemValue::OutCurrency() const { return ItemNames::BlueCoins; }

double CoinsPerGemValue::GetAmountOut(double gems) const { return GetAmountOut(PlayerLevel(), gems); }

double CoinsPerGemValue::GetAmountOut(int level, double gems) const {
    return Round(EntryAt(Values, level) * gems);
}

double CoinsPerGemValue::GetAmountIn(double coins) const { return GetAmountIn(PlayerLevel(), coins); }

double CoinsPerGemValue::GetAmountIn(int level, double coins) const {
    // Rounded up so that the gems always cover the price: at 3 coins per gem, 10 coins cost 4
    // gems, which buy 12. An entry of 0 is taken as 1 to avoid dividing by it.
    return std::ceil(coins / std::max(EntryAt(Values, level), 1));
}

// The rate doesn't rise throughout: 1975 at level 518 is followed by 1967 at 519.
GreenCoinsPerGemValue::GreenCoinsPerGemValue()
    : CoinsPerGemValue(TableThrough("0:1 8:1 9:2 10:3 20:10 50:59 100:189 200:532 300:943 500:1881 518:1975 "
                                    "519:1967 677:2797")) {}

BlueCoinsPerGemValue::BlueCoinsPerGemValue()
    : CoinsPerGemValue(
          TableThrough("0:133 1:160 2:187 3:205 4:225 10:305 20:383 50:527 62:569 63:564 100:654 "
                       "200:830 300:956 500:1174 677:1316")) {}

std::vector<DummiesExpValue> DummySacrificeExpConfig::ToDummiesExpValue() const {
    // Callers get the values by position, from Common at 0 to Legendary at 4.
    return {{Common}, {Uncommon}, {Rare}, {Epic}, {Legendary}};
}

// The bonus comes as JSON inside a text member, so it needs a second reading once JsonString is
// filled.
void RankUpPowerBonusConfig::OnRead() { ReadJsonText(*this, JsonString, _bonus, "rankUpPowerBonus"); }

}  // namespace ombrik
