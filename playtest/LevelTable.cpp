/*
 * Sums up the runs of a level as one line of text, padded to stand under the header. PrintRow
 * works out its cells as means, counts and short texts, and PrintColumns pads and prints them. The
 * header, the row and the widths are three lists in the same order, so a new column has to go into
 * all three at the same place.
 */
#include "playtest/LevelTable.h"

#include <fmt/format.h>

#include <algorithm>
#include <functional>
#include <iterator>
#include <map>

#include "platform/data/Numbers.h"

namespace ombrik {

namespace {

// The value may be a field or a method of the report, as std::invoke takes either. The cast lets
// whole numbers be summed without cutting the mean.
template <class Value>
double Mean(const std::vector<RunReport>& runs, Value value) {
    double sum = 0;
    for (const RunReport& run : runs) sum += static_cast<double>(std::invoke(value, run));
    return runs.empty() ? 0 : sum / static_cast<double>(runs.size());
}

// The shortest, the middle and the longest of the won runs, or of all when none was won.
std::string Minutes(const std::vector<RunReport>& runs) {
    std::vector<double> minutes;
    for (const RunReport& run : runs) {
        if (run.IsWon) minutes.push_back(run.Minutes);
    }
    // With no won run the lengths of all runs step in, so the picks below find something. At least
    // one run must be given.
    if (minutes.empty()) std::ranges::transform(runs, std::back_inserter(minutes), &RunReport::Minutes);
    std::ranges::sort(minutes);
    // Of an even number it takes the upper of the two in the middle: 3, 5, 8 and 9 print as 3.0
    // 8.0 9.0.
    return fmt::format("{:.1f} {:.1f} {:.1f}", minutes.front(), minutes[minutes.size() / 2], minutes.back());
}

// The two kinds that came through most often, and where most of them did.
std::string Crossings(const std::vector<RunReport>& runs) {
    std::map<std::string, std::map<int, int>> fightsByKind;
    for (const RunReport& run : runs) {
        for (const RunReport::Crossing& crossing : run.Crossings)
            ++fightsByKind[crossing.Kind][crossing.Fight];
    }
    struct Kind {
        int Count = 0;
        std::string Text;
    };
    std::vector<Kind> kinds;
    for (const auto& [name, fights] : fightsByKind) {
        int count = 0;
        for (const auto& [fight, number] : fights) count += number;
        // Of equal fights the earliest is named. Two crossings in fight 3 and two in fight 7 give
        // a count of 4 and "fight 3".
        const int worst =
            std::ranges::max_element(fights, {}, [](const auto& fight) { return fight.second; })->first;
        kinds.push_back({count, fmt::format("{} {} (fight {})", name, count, worst)});
    }
    // Kinds with equal counts stay in the map's order, by name, so the same runs print the same
    // text.
    std::ranges::stable_sort(kinds, std::greater(), &Kind::Count);
    std::string text;
    for (std::size_t i = 0; i < std::min<std::size_t>(kinds.size(), 2); ++i)
        text += (text.empty() ? "" : ", ") + kinds[i].Text;
    return text;
}

void PrintColumns(const std::vector<std::string>& texts) {
    // A longer text isn't cut but pushes the rest of its line to the right. The last column needs
    // no padding.
    constexpr int widths[] = {7, 6, 5, 14, 20, 9, 8, 23, 9, 22, 0};
    std::string line;
    for (std::size_t i = 0; i < texts.size(); ++i) line += fmt::format("{:<{}}", texts[i], widths[i]);
    line.erase(line.find_last_not_of(' ') + 1);
    fmt::print("{}\n", line);
    std::fflush(stdout);
}

}  // namespace

void LevelTable::PrintHeader() {
    PrintColumns({"level", "runs", "won", "minutes", "coins: in out left", "rerolls", "health",
                  "home: blue green gems", "s/fight", "shops with purchases", "crossed the edge"});
}

void LevelTable::PrintRow(int level, const std::vector<RunReport>& runs) {
    const auto mean = [&](auto value) { return Mean(runs, value); };
    // The last two ratios divide mean by mean, which weighs long runs more. Runs of 100 s in 10
    // fights and 60 s in 2 give 80 / 6, about 13, not 20. The floor of 1 keeps a level without
    // fights or shops from dividing by zero.
    PrintColumns(
        {std::to_string(level), std::to_string(runs.size()),
         std::to_string(std::ranges::count(runs, true, &RunReport::IsWon)), Minutes(runs),
         fmt::format("{:.0f} {:.0f} {:.0f}", mean(&RunReport::CoinsIn), mean(&RunReport::CoinsOut),
                     mean(&RunReport::CoinsLeft)),
         fmt::format("{:.1f}", mean(&RunReport::Rerolls)), fmt::format("{:.1f}", mean(&RunReport::Health)),
         fmt::format("{:.0f} {:.0f} {:.0f}", mean(&RunReport::BlueCoins), mean(&RunReport::GreenCoins),
                     mean(&RunReport::Gems)),
         fmt::format("{:.0f}", mean(&RunReport::CombatSeconds) / std::max(mean(&RunReport::Fights), 1.0)),
         fmt::format("{:.0f}%",
                     100 * mean(&RunReport::ShopsWithPurchases) / std::max(mean(&RunReport::Shops), 1.0)),
         Crossings(runs)});
}

}  // namespace ombrik
