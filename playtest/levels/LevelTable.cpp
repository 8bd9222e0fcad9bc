/*
 * Condenses reports into the texts of fixed-width tables and prints them. `PrintHeader` and
 * `PrintRow` both pass their texts to `PrintColumns`, so their order has to match. The tables of
 * shares take their columns from the skills of the first level and expect the same skills in the
 * others. Medians are the element at half the size of a sorted list, so of an even number of
 * values the upper middle one is shown.
 */
#include "playtest/levels/LevelTable.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <functional>
#include <iterator>
#include <map>

#include "platform/data/Numbers.h"

namespace ombrik {

namespace {

// `value` may be a pointer to a member or a function, since `std::invoke` takes both. Flags count
// as 0 or 1, so the mean of `IsWon` is the share of victories.
template <class Value>
double Mean(const std::vector<RunReport>& runs, Value value) {
    double sum = 0;
    for (const RunReport& run : runs) sum += static_cast<double>(std::invoke(value, run));
    return runs.empty() ? 0 : sum / static_cast<double>(runs.size());
}

// The shortest, the median and the longest duration of the won runs, or of all runs if none was won.
std::string Minutes(const std::vector<RunReport>& runs) {
    std::vector<double> minutes;
    for (const RunReport& run : runs) {
        if (run.IsWon) minutes.push_back(run.Minutes);
    }
    if (minutes.empty()) std::ranges::transform(runs, std::back_inserter(minutes), &RunReport::Minutes);
    std::ranges::sort(minutes);
    // Needs at least one run, as there is no first or last element otherwise. Victories of 12, 15,
    // 20 and 31 minutes give "12.0 20.0 31.0".
    return fmt::format("{:.1f} {:.1f} {:.1f}", minutes.front(), minutes[minutes.size() / 2], minutes.back());
}

// The number of enemies that reached the castle in each fight, and the two kinds that did so most often.
std::string Crossings(const std::vector<RunReport>& runs) {
    std::vector<int> fights;
    std::map<std::string, int> kinds;
    for (const RunReport& run : runs) {
        // Grows to the longest run so far and doesn't shrink for a shorter one; new fights begin
        // at 0. Fights are counted from 1, and `at` raises an exception for a crossing in a fight
        // beyond this size.
        fights.resize(std::max(fights.size(), static_cast<std::size_t>(run.Fights)));
        for (const RunReport::Crossing& crossing : run.Crossings) {
            ++fights.at(static_cast<std::size_t>(crossing.Fight) - 1);
            ++kinds[crossing.Kind];
        }
    }
    // The counts are negated so that sorting upwards puts the largest first, and equal counts in
    // the order of their names. The result looks like "3 0 4: ogre 5, wolf 2".
    std::vector<std::pair<int, std::string>> most;
    for (const auto& [name, count] : kinds) most.emplace_back(-count, name);
    std::ranges::sort(most);
    std::string text = fmt::format("{}", fmt::join(fights, " "));
    for (std::size_t i = 0; i < std::min<std::size_t>(most.size(), 2); ++i)
        text += fmt::format("{} {} {}", i == 0 ? ":" : ",", most[i].second, -most[i].first);
    return text;
}

// The median of each fight, among the runs that came so far.
std::string Seconds(const std::vector<RunReport>& runs) {
    std::vector<std::vector<double>> fights;
    for (const RunReport& run : runs) {
        // A list is added only when a run has a time for that fight, so none stays empty and the
        // median below exists. Runs that ended sooner simply don't count in later fights.
        fights.resize(std::max(fights.size(), run.FightSeconds.size()));
        for (std::size_t i = 0; i < run.FightSeconds.size(); ++i) fights[i].push_back(run.FightSeconds[i]);
    }
    std::vector<std::string> texts;
    for (std::vector<double>& seconds : fights) {
        std::ranges::sort(seconds);
        texts.push_back(fmt::format("{:.0f}", seconds[seconds.size() / 2]));
    }
    return fmt::format("{}", fmt::join(texts, " "));
}

// The number of runs that ended in each fight without a victory.
std::string Losses(const std::vector<RunReport>& runs) {
    std::vector<int> fights;
    for (const RunReport& run : runs) {
        // Runs that were won widen the list too, so a fight in which nobody lost shows as 0. A
        // lost run with 3 fights counts at index 2, and one without fights counts nowhere.
        fights.resize(std::max(fights.size(), static_cast<std::size_t>(run.Fights)));
        if (!run.IsWon && run.Fights > 0) ++fights[static_cast<std::size_t>(run.Fights) - 1];
    }
    return fmt::format("{}", fmt::join(fights, " "));
}

// The times of one fight, taken over the runs that report a finale for it. `ToText` prints them in
// the order in which the last part of the header names them.
struct FinaleTimes {
    double Median = 0, Shortest = 0, Came = 0;  // Came is a mean
    double Deserted = 0, LongestDeserted = 0;   // the median and the most
    std::string ToText() const {
        return fmt::format("{:.0f} {:.0f} {:.1f} {:.0f} {:.0f}", Median, Shortest, Came, Deserted,
                           LongestDeserted);
    }
};

// By the number of the fight.
std::map<int, FinaleTimes> TimeFinales(const std::vector<RunReport>& runs) {
    std::map<int, std::vector<RunReport::Finale>> all;
    for (const RunReport& run : runs)
        for (const RunReport::Finale& finale : run.Finales) all[finale.Fight].push_back(finale);
    std::map<int, FinaleTimes> times;
    for (auto& [fight, finales] : all) {
        double came = 0;
        for (const RunReport::Finale& finale : finales) came += finale.Came;
        FinaleTimes& each = times[fight];
        each.Came = came / static_cast<double>(finales.size());
        // The list is sorted twice, by different members, so the values of `Deserted` have to be
        // read before the second sort. The two medians may therefore come from different runs.
        std::ranges::sort(finales, {}, &RunReport::Finale::Deserted);
        each.Deserted = finales[finales.size() / 2].Deserted;
        each.LongestDeserted = finales.back().Deserted;
        std::ranges::sort(finales, {}, &RunReport::Finale::Seconds);
        each.Median = finales[finales.size() / 2].Seconds;
        each.Shortest = finales.front().Seconds;
    }
    return times;
}

std::string Finales(const std::vector<RunReport>& runs) {
    std::vector<std::string> texts;
    for (const auto& [fight, times] : TimeFinales(runs))
        texts.push_back(fmt::format("{}: {}", fight, times.ToText()));
    return fmt::format("{}", fmt::join(texts, ", "));
}

void PrintColumns(const std::vector<std::string>& texts) {
    // One width for each column, so there can't be more texts than widths. A longer text isn't cut
    // but pushes the rest of its line to the right. The last column needs no padding.
    constexpr int widths[] = {6, 5, 6, 8, 14, 19, 8, 7, 5, 22, 33, 21, 37, 31, 0};
    std::string line;
    for (std::size_t i = 0; i < texts.size(); ++i) line += fmt::format("{:<{}} ", texts[i], widths[i]);
    // Removes the padding at the end. In a line of nothing but spaces the search gives `npos`, and
    // `npos` + 1 is 0, so the whole line is erased.
    line.erase(line.find_last_not_of(' ') + 1);
    fmt::print("{}\n", line);
}

// Needs at least one level. The skills come out in the order of the map, which is also the order
// in `PrintShareRow`, and both pad to 20, which keeps the columns aligned.
void PrintShareHeader(const char* first, const std::vector<LevelShares>& levels) {
    std::string line = fmt::format("{:<20}", first);
    for (const auto& [skill, won] : levels.front().Won)
        line += fmt::format("{:<20}", fmt::format("{}, %", NameOf(skill)));
    fmt::print("{}\n", line);
}

void PrintShareRow(const std::string& first, const LevelShares& level) {
    std::string line = fmt::format("{:<20}", first);
    // Gives texts such as "67 (60-80)". Each skill in `Won` needs an entry in `Fair`, or `at`
    // raises an exception.
    for (const auto& [skill, won] : level.Won)
        line += fmt::format("{:<20}", fmt::format("{:.0f} ({})", won, level.Fair.at(skill).ToText()));
    fmt::print("{}\n", line);
}

}  // namespace

void LevelTable::PrintHeader() {
    PrintColumns({"level", "runs", "won %", "fair", "minutes", "coins: in out left", "rerolls", "hearts",
                  "gap", "home: blue green gems", "seconds in each fight", "shops with purchases",
                  "keep, boss or last fight: s min came, without enemies: s max", "lost in each fight",
                  "crossed the edge in each fight"});
}

void LevelTable::PrintRow(int level, const FairShare& fair, const std::vector<RunReport>& runs) {
    const auto mean = [&](auto value) { return Mean(runs, value); };
    std::vector<RunReport> won;
    // The hearts are averaged over the won runs alone, and without a victory the column shows "-".
    std::ranges::copy_if(runs, std::back_inserter(won), &RunReport::IsWon);
    // Not all columns are means: the gap is the longest of any run, which needs at least one run.
    // The shops are a quotient of two means, so 3 with purchases out of 4 give 75%; the divisor is
    // at least 1, so runs without shops give 0%.
    PrintColumns({std::to_string(level), std::to_string(runs.size()),
                  fmt::format("{:.0f}", 100 * mean(&RunReport::IsWon)), fair.ToText(), Minutes(runs),
                  fmt::format("{:.0f} {:.0f} {:.0f}", mean(&RunReport::CoinsIn), mean(&RunReport::CoinsOut),
                              mean(&RunReport::CoinsLeft)),
                  fmt::format("{:.1f}", mean(&RunReport::Rerolls)),
                  won.empty() ? "-" : fmt::format("{:.1f}", Mean(won, &RunReport::Health)),
                  fmt::format("{:.1f}", std::ranges::max(runs, {}, &RunReport::LongestGap).LongestGap),
                  fmt::format("{:.0f} {:.0f} {:.0f}", mean(&RunReport::BlueCoins),
                              mean(&RunReport::GreenCoins), mean(&RunReport::Gems)),
                  Seconds(runs),
                  fmt::format("{:.0f}%", 100 * mean(&RunReport::ShopsWithPurchases) /
                                             std::max(mean(&RunReport::Shops), 1.0)),
                  Finales(runs), Losses(runs), Crossings(runs)});
}

void LevelTable::PrintFinales(const std::string& level, PlayerSkill skill,
                              const std::vector<RunReport>& runs) {
    // The finale of the highest fight is printed without its number, an earlier one with it, such
    // as "Level 8:5".
    const int last = std::ranges::max(runs, {}, &RunReport::FightCount).FightCount;
    for (const auto& [fight, times] : TimeFinales(runs))
        fmt::print("{}{} {} {}\n", level, fight == last ? "" : fmt::format(":{}", fight), NameOf(skill),
                   times.ToText());
}

void LevelTable::PrintShares(const std::vector<LevelShares>& levels) {
    fmt::print("\n");
    PrintShareHeader("levels", levels);
    for (auto first = levels.begin(); first != levels.end();) {
        // Joins neighbouring levels whose fair shares are equal for all skills, so levels 11 to 15
        // of the campaign become the row "11-15". The first level equals itself, so `end` lies
        // beyond it and the loop moves on.
        const auto end = std::find_if(first, levels.end(),
                                      [&](const LevelShares& level) { return level.Fair != first->Fair; });
        // Copies the first level for its skills and fair shares, which hold for the whole group;
        // the won shares are then set to 0 and summed anew. Each level weighs the same, so 40, 50
        // and 60 give 50.
        LevelShares mean = *first;
        for (auto& [skill, won] : mean.Won) {
            won = 0;
            for (auto level = first; level != end; ++level)
                won += level->Won.at(skill) / static_cast<double>(end - first);
        }
        const int last = std::prev(end)->Level;
        PrintShareRow(first->Level == last ? std::to_string(last) : fmt::format("{}-{}", first->Level, last),
                      mean);
        first = end;
    }
}

// Expects `Won` to hold the shares at `EnemyPower` already. The widths of 6 put the numbers below
// the words "level power deck" of the header.
void LevelTable::PrintFit(const std::vector<LevelShares>& levels) {
    PrintShareHeader("level power deck", levels);
    for (const LevelShares& level : levels)
        PrintShareRow(fmt::format("{:<6}{:<6.2f}{:.0f}", level.Level, level.EnemyPower, level.Deck), level);
}

void LevelTable::PrintQuests(const std::map<PlayerSkill, std::vector<RunReport>>& runs) {
    // Sums up to the mean for a run: parts of 0.5 and 1 in two runs give 0.75. The division
    // happens only while going through the reports, so a skill without any causes no division by
    // 0.
    std::map<std::string, std::map<PlayerSkill, double>> parts;
    std::string line = fmt::format("\n{:<22}", "done in a run");
    for (const auto& [skill, reports] : runs) {
        line += fmt::format("{:>10}", NameOf(skill));
        for (const RunReport& report : reports)
            for (const auto& [quest, part] : report.Quests)
                parts[quest][skill] += part / static_cast<double>(reports.size());
    }
    // The header is ready by now but is printed only if some run reports a quest.
    if (parts.empty()) return;
    fmt::print("{}\n", line);
    for (auto& [quest, bySkill] : parts) {
        line = fmt::format("{:<22}", quest);
        // Goes through the skills of `runs`, as the header does, so the columns match. A skill
        // that has no part in the quest gets a new entry here and shows 0.00.
        for (const auto& [skill, reports] : runs) line += fmt::format("{:>10.2f}", bySkill[skill]);
        fmt::print("{}\n", line);
    }
}

}  // namespace ombrik
