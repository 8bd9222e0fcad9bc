#pragma once

#include <memory>
#include <span>
#include <vector>

#include "items/gears/GearService.h"
#include "platform/data/Described.h"

namespace ombrik {

// What a player has claimed at home.
struct Claims {
    DESCRIBED_RECORD(Claims)
    Claims& operator+=(const Claims& other) {
        Quests += other.Quests, Gifts += other.Gifts, Chests += other.Chests, Tiers += other.Tiers;
        return *this;
    }

    int Quests = 0, Chests = 0;
    int Gifts = 0;  // of the quests' tracks
    int Tiers = 0;  // of the passes
};

// Does what players do between two runs, but without the lobby: claims quests and tiers of the passes, opens chests,
// buys skills, summons gears, puts the best eight into the deck and feeds them with the others. It spends no money and
// uses no blessings.
class Collector {
public:
    // Careless players feed any gear, and not the one that gains most.
    explicit Collector(bool isCareless = false) : _isCareless(isCareless) {}

    static constexpr int RunsOfADay = 4;

    Claims Spend(int runs);  // `runs`: the number of all runs so far

private:
    using GearPointer = std::shared_ptr<Gear>;

    static void BeginDay();
    static void ClaimQuests(Claims& claims);
    static void OpenChests(Claims& claims);
    static void ClaimPasses(Claims& claims);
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
