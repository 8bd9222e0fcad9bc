/*
 * Compares the runs whose decks held a card with the runs whose decks didn't, and prints the
 * difference for each rarity, best card first. A run counts by its surplus over the usual share of
 * its level, so easy and hard levels can be mixed. One pass over the runs sums up by card name; a
 * pass over the gears of each rarity then scales the sums and prints them.
 */
#include "playtest/levels/CardTable.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <map>

#include "common/names/ItemNames.h"
#include "items/ItemService.h"
#include "items/definitions/ScriptableGear.h"
#include "platform/content/Assets.h"

namespace ombrik {

namespace {

struct Worth {
    Ref<ScriptableGear> Card;
    double Runs = 0, Won = 0;
    double Points = 0;  // by which its runs were won more often than is usual in their levels
};

std::map<int, double> WonInEachLevel(const std::vector<RunReport>& runs) {
    std::map<int, std::pair<double, double>> sums;
    for (const RunReport& run : runs) {
        sums[run.Level].first += run.IsWon ? 100 : 0;
        ++sums[run.Level].second;
    }
    std::map<int, double> shares;
    for (const auto& [level, sum] : sums) shares[level] = sum.first / sum.second;
    return shares;
}

}  // namespace

void PrintCards(const std::vector<RunReport>& runs) {
    const auto usual = WonInEachLevel(runs);
    const double all = static_cast<double>(runs.size());
    double variance = 0;
    std::map<std::string, Worth> worths;
    for (const RunReport& run : runs) {
        // In a level that is won in 60 % of the runs, a victory counts +40 and a defeat -60, so
        // the surpluses of a level add up to 0.
        const double surplus = (run.IsWon ? 100 : 0) - usual.at(run.Level);
        variance += surplus * surplus / all;
        for (const std::string& name : run.Cards) {
            Worth& worth = worths[name];
            ++worth.Runs;
            worth.Won += run.IsWon;
            worth.Points += surplus;
        }
    }
    const auto gears = Assets::LoadAll<ScriptableGear>("items/Gears");
    for (const auto& rarity : Assets::Load<ItemServiceSO>("items/Catalogue")->Rarities) {
        std::vector<Worth> cards;
        double mean = 0;
        for (const auto& card : gears) {
            // This is a copy, so the sums in the map stay unscaled. For a card that no run had,
            // the lookup adds an entry with 0 runs, which is skipped below.
            Worth worth = worths[NameOf(card->Id)];
            // Of a card that all decks have, or none, nothing is known.
            if (card->Rarity != rarity || worth.Runs == 0 || worth.Runs == all) continue;
            worth.Card = card;
            // If the runs with the card sum up to S, the others sum up to -S, and the means differ
            // by S/n + S/(N-n). With S = 120 in 4 of 10 runs, that is 30 - (-20) = 50 points.
            worth.Points *= 1 / worth.Runs + 1 / (all - worth.Runs);  // all surplus together is 0
            mean += worth.Points;
            cards.push_back(worth);
        }
        if (cards.empty()) continue;
        std::ranges::sort(cards, std::greater(), &Worth::Points);
        fmt::print("\n{:<22}{:>5}{:>7}{:>+8.0f} points\n",
                   rarity->Path().substr(rarity->Path().rfind('/') + 1), "runs", "won %",
                   mean / static_cast<double>(cards.size()));
        for (const Worth& worth : cards)
            fmt::print("{:<22}{:>5}{:>7.0f}{:>+8.0f} ±{:.0f}\n", NameOf(worth.Card->Id), worth.Runs,
                       100 * worth.Won / worth.Runs, worth.Points,
                       std::sqrt(variance * (1 / worth.Runs + 1 / (all - worth.Runs))));
    }
}

}  // namespace ombrik
