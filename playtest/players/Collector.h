#pragma once

#include <memory>
#include <span>
#include <vector>

#include "items/gears/GearService.h"

namespace ombrik {

// Takes and spends what a player's runs have paid, as he does between them: he claims quests and tiers of the passes, opens his
// chests, buys skills, takes the free summons, spends gems and tokens on more, puts the best eight gears into his deck and feeds
// them with the others. He pays no money, and has no blessings.
class Collector {
public:
    // Careless ones feed whoever comes first.
    explicit Collector(bool isCareless = false) : _isCareless(isCareless) {}

    static constexpr int RunsOfADay = 4;

    void Spend(int runs);  // after so many in all

private:
    using GearPointer = std::shared_ptr<Gear>;

    static void BeginDay();
    static void ClaimQuests();
    static void OpenChests();
    static void ClaimPasses();
    static void BuySkills();
    static void Summon(bool isStuck);
    static void Draw(std::span<const double> rates);
    void TakeBetterGears() const;
    void TryOthers() const;
    void FeedTheRest() const;
    void RankUp() const;

    Deck<Gear>& CurrentDeck() const { return *_gears.Deckbuilding().CurrentDeck(); }
    bool IsInDeck(const Gear& gear) const;
    std::vector<GearPointer> Outside() const;
    GearPointer ToFeed() const;

    const bool _isCareless;
    GearService& _gears = *GetGearService();
    GearUpgradeSystem& _upgrades = _gears.UpgradeSystem();
};

}  // namespace ombrik
