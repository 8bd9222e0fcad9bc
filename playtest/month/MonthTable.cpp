/*
 * Sums the diaries of several players by day and prints the means as one table, then one block for
 * each currency and a list of errands. PrintMonth first gathers raw sums, which are divided only
 * when they are printed. A day is divided by the players who have it in their diaries, while the
 * totals of a currency are divided by all players.
 */
#include "playtest/month/MonthTable.h"

#include <fmt/format.h>

#include <algorithm>

#include "playtest/month/Errands.h"

namespace ombrik {

namespace {

using Flow = std::map<std::string, std::map<std::string, double>>;

void Add(Flow& all, const Flow& more) {
    for (const auto& [currency, places] : more)
        for (const auto& [place, amount] : places) all[currency][place] += amount;
}

double Sum(const Flow& flow, const std::string& currency) {
    double sum = 0;
    if (const auto found = flow.find(currency); found != flow.end())
        for (const auto& [place, amount] : found->second) sum += amount;
    return sum;
}

std::string Short(double amount) {
    // From 10'000 on the thousands are shown: 12'345 becomes "12K", while 9'999 stays as it is.
    return amount >= 10'000 ? fmt::format("{:.0f}K", amount / 1000) : fmt::format("{:.0f}", amount);
}

void PrintPlaces(const char* word, const Flow& flow, const std::string& currency, double players) {
    const auto found = flow.find(currency);
    if (found == flow.end()) return;
    // The map is ordered by name, so its entries are copied to a vector that can be sorted by
    // amount, largest first.
    std::vector<std::pair<std::string, double>> places(found->second.begin(), found->second.end());
    std::ranges::sort(places, std::greater{}, &std::pair<std::string, double>::second);
    fmt::print("  {:<4}", word);
    for (const auto& [place, amount] : places) fmt::print(" {} {}", place, Short(amount / players));
    fmt::print("\n");
}

void PrintErrands(const std::vector<MonthDiary>& players) {
    fmt::print("\n{:<28}first day   times  players\n", "errand");
    for (const Errands::Errand& errand : Errands::All()) {
        int first = 0, last = 0, times = 0, count = 0;
        for (const MonthDiary& player : players) {
            const auto deed = player.Deeds().find(errand.Name);
            if (deed == player.Deeds().end()) continue;
            // The first player found sets the value, since the initial 0 would otherwise win each
            // comparison.
            first = count == 0 ? deed->second.FirstDay : std::min(first, deed->second.FirstDay);
            last = std::max(last, deed->second.FirstDay);
            times += deed->second.Times;
            ++count;
        }
        // The column "times" is a mean over all players, also those who never did it, and is cut
        // to a whole number: 7 times among 3 players prints 2. The max avoids a division by zero
        // without players.
        fmt::print("{:<28}{:>9}{:>8}{:>9}\n", errand.Name,
                   count == 0      ? "never"
                   : first == last ? std::to_string(first)
                                   : fmt::format("{}-{}", first, last),
                   times / std::max<std::size_t>(1, players.size()), count);
    }
}

}  // namespace

void PrintMonth(const std::vector<MonthDiary>& players) {
    struct Total : MonthDiary::Day {
        int Players = 0;  // who came on that day
    };
    std::map<int, Total> days;
    Flow in, out;
    for (const MonthDiary& player : players) {
        for (const auto& [number, day] : player.ReadDays()) {
            Total& all = days[number];
            all.Level += day.Level;
            all.Minutes += day.Minutes;
            ++all.Players;
            Add(all.In, day.In);
            Add(all.Out, day.Out);
        }
    }
    for (const auto& [number, day] : days) Add(in, day.In), Add(out, day.Out);
    std::vector<std::string> currencies;
    for (const auto& [currency, places] : in) currencies.push_back(currency);
    fmt::print("{:<5}{:>6}{:>8}", "day", "level", "minutes");
    // Cutting names to 18 characters keeps a gap of two between columns of 20.
    for (const auto& currency : currencies) fmt::print("{:>20}", currency.substr(0, 18));
    fmt::print("\n");
    for (const auto& [number, day] : days) {
        // Being a double, it keeps the fraction of the level: a sum of 7 for 2 players gives 3.5.
        const double count = day.Players;
        fmt::print("{:<5}{:>6.1f}{:>8.0f}", number, day.Level / count, day.Minutes / count);
        for (const auto& currency : currencies)
            fmt::print("{:>20}", fmt::format("+{} -{}", Short(Sum(day.In, currency) / count),
                                             Short(Sum(day.Out, currency) / count)));
        fmt::print("\n");
    }
    for (const auto& currency : currencies) {
        fmt::print("\n{}: {} came in, {} went out\n", currency, Short(Sum(in, currency) / players.size()),
                   Short(Sum(out, currency) / players.size()));
        PrintPlaces("in", in, currency, players.size());
        PrintPlaces("out", out, currency, players.size());
    }
    PrintErrands(players);
}

}  // namespace ombrik
