/*
 * Holds tunable numbers and switches of the item economy: coin rates for gems, experience from
 * sacrificed dummies, rank-up bonuses and a test of gear experience. The two coin classes inherit
 * their stored table and the arithmetic in both directions from one base, and add only their own
 * values and the currency that comes out. The other classes are mostly plain data whose defaults
 * stand here.
 */
#pragma once

#include <map>
#include <string>
#include <vector>

#include "common/config/IABTest.h"
#include "common/names/ItemId.h"
#include "items/currencies/ICurrencyConverter.h"

namespace ombrik {

// How many coins a gem is worth, by level.
class CoinsPerGemValue : public IRemoteConfig, public ICurrencyConverter {
    DESCRIBED_CLASS(CoinsPerGemValue, IRemoteConfig)

public:
    ItemNames InCurrency() const override;
    double GetAmountOut(double gems) const override;  // at the player's level
    double GetAmountOut(int level, double gems) const override;
    double GetAmountIn(double coins) const override;
    double GetAmountIn(int level, double coins) const override;

    std::vector<int> Values;

protected:
    // Protected because a table means nothing by itself: a subclass passes it in and also says
    // through OutCurrency which coins it is for.
    explicit CoinsPerGemValue(std::vector<int> values) : Values(std::move(values)) {}
};
class GreenCoinsPerGemValue : public CoinsPerGemValue {
    DESCRIBED_CLASS(GreenCoinsPerGemValue, CoinsPerGemValue)

public:
    GreenCoinsPerGemValue();
    ItemNames OutCurrency() const override;
};
class BlueCoinsPerGemValue : public CoinsPerGemValue {
    DESCRIBED_CLASS(BlueCoinsPerGemValue, CoinsPerGemValue)

public:
    BlueCoinsPerGemValue();
    ItemNames OutCurrency() const override;
};

// What a dummy of one rarity is worth when it is sacrificed, by its level.
struct DummiesExpValue {
    DESCRIBED_RECORD(DummiesExpValue)
    std::vector<int> Exp;
};

class DummySacrificeExpConfig : public IRemoteConfig {
    DESCRIBED_CLASS(DummySacrificeExpConfig, IRemoteConfig)

public:
    // From common to legendary.
    std::vector<DummiesExpValue> ToDummiesExpValue() const;

    // The lists differ in length: two levels for common, three for uncommon and rare, four for
    // epic and legendary. An index that is valid for Epic can be past the end of Common.
    std::vector<int> Common = {845, 2198};
    std::vector<int> Uncommon = {1642, 2995, 4853};
    std::vector<int> Rare = {2957, 4897, 7646};
    std::vector<int> Epic = {7353, 11254, 16632, 24048};
    std::vector<int> Legendary = {14377, 22016, 33041, 48954};
};

class RankUpPowerBonusConfig : public IRemoteConfig {
    DESCRIBED_CLASS(RankUpPowerBonusConfig, IRemoteConfig)

public:
    // By the rarities' names.
    const std::map<std::string, std::vector<int>>& RankUpPowerBonus() const { return _bonus; }
    void OnRead();

    std::string JsonString;

private:
    // Empty until it is filled. RankUpPowerBonus returns a reference to it, so the caller must not
    // keep that longer than this object lives.
    std::map<std::string, std::vector<int>> _bonus;
};

class GearGxpUpgradeSystem : public IABTest {
    DESCRIBED_CLASS(GearGxpUpgradeSystem, IABTest)

public:
    bool IsEnabled() const override { return Activate; }

    bool Activate = false;
    int MaxSimultaneousLevelUpgrades = 10;
    int BreakValuePct = 80;
    bool FactionIcons = true;
    bool ConvertGxpRare = false, ConvertGxpEpic = false, ConvertGxpLegendary = false;
    // The experience on a card.
    int GxpCardCommonMin = 340, GxpCardCommonMax = 505;
    // With these defaults the ranges of neighbouring rarities do not overlap: uncommon ends at
    // 1180 and rare starts at 1185.
    int GxpCardUncommonMin = 790, GxpCardUncommonMax = 1180;
    int GxpCardRareMin = 1185, GxpCardRareMax = 1775;
    int GxpCardEpicMin = 1960, GxpCardEpicMax = 2940;
    int GxpCardLegendaryMin = 3135, GxpCardLegendaryMax = 4705;
};

}  // namespace ombrik
