/*
 * Estimates from reports of runs what players of each skill earn in a day, a week and a season.
 * PrintSeason first collects the quests that the runs advance, then prints rows with one column
 * for each skill. For each cell it makes a Habits object, which scales averages of a run to the
 * number of runs that fit in a day, and GemValues turns most of the results into gems. The rows of
 * the season come last, as they need a battle pass.
 */
#include "tools/pricing/SeasonTable.h"

#include <fmt/format.h>

#include <algorithm>
#include <functional>
#include <set>
#include <string>

#include "common/names/ItemNames.h"
#include "framework/RemoteConfigService.h"
#include "items/ItemService.h"
#include "items/currencies/CurrencySO.h"
#include "progression/battlepass/BattlePassService.h"
#include "progression/chests/ChestConfigs.h"
#include "progression/quests/ActivityService.h"
#include "progression/quests/QuestSO.h"
#include "tools/pricing/GemValues.h"

namespace ombrik {

namespace {

// Days here are days with play: a week has five of them, and the methods of Habits that take days
// expect this count, not that of the calendar.
constexpr double MinutesADay = 30, DaysAWeek = 5;

using Runs = std::vector<RunReport>;

// Needs at least one run, since it divides by their number.
double Mean(const Runs& runs, const std::function<double(const RunReport&)>& value) {
    double sum = 0;
    for (const RunReport& run : runs) sum += value(run);
    return sum / static_cast<double>(runs.size());
}
double Value(ItemNames item, double amount) { return GemValues::Of(GetItemService()->Get(item), amount); }

class Habits {
public:
    // Quests that no run can advance count as done, since players do them in the lobby.
    Habits(const Runs& runs, const std::set<std::string>& questsOfRuns)
        : _runs(runs), _questsOfRuns(questsOfRuns) {}

    // Runs of 6 minutes on average make 5 a day. Fractions of a run are kept, as all uses are
    // averages.
    double RunsADay() const {
        return MinutesADay / Mean(_runs, [](const auto& run) { return run.Minutes; });
    }
    // Counts only coins and gems. Quests and chests have their own rows, so adding them here would
    // count them twice.
    double Campaign() const {
        return RunsADay() * Mean(_runs, [](const auto& run) {
                   return Value(ItemNames::BlueCoins, run.BlueCoins) +
                          Value(ItemNames::GreenCoins, run.GreenCoins) + run.Gems;
               });
    }
    // The average value of the quests in a period of that many days.
    double Quests(const ActivityTrack& track, double days) const {
        // Each pool is valued as if it were the one on offer, and the mean over the pools is the
        // result. So the track must have at least one pool.
        double sum = 0;
        for (const auto& pool : track.QuestPools()) {
            int experience = 0;
            for (const auto& quest : pool->Quests)
                if (IsDone(*quest, RunsADay() * days)) experience += quest->XPReward;
            for (const ActivityMilestone& milestone : track.Milestones()) {
                // Every milestone up to the experience pays, not just the highest: 50 experience
                // collects those at 20 and 50, but not the one at 100. Rewards that aren't
                // currencies add nothing.
                if (milestone.XPThreshold > experience) continue;
                for (const MilestoneReward& reward : milestone.Rewards)
                    if (reward.IsCurrencyReward()) sum += GemValues::Of(reward.Currency, reward.Amount);
            }
        }
        return sum / static_cast<double>(track.QuestPools().size());
    }
    double ChestsADay() const {
        const auto config = GetRemoteConfiguration<DailyChestConfig>();
        const auto part = [&](const RunReport& run) {
            // The last checkpoint reached replaces the earlier ones, so the waves must ascend and
            // the rewards be totals. A defeat takes one fight off: with 20 percent at wave 5 and
            // 50 at wave 10, a run of 10 fights brings 50 if won, but 20 if lost.
            double percent = 0;
            for (std::size_t i = 0; i < config->ChestCheckpointWaves.size(); ++i)
                if (config->ChestCheckpointWaves[i] <= run.Fights - !run.IsWon)
                    percent = config->ChestCheckpointRewards.at(i);
            return percent / 100;
        };
        // Five runs that each fill half a chest make 2.5 chests, but never more than the slots
        // hold.
        return std::min<double>(config->SlotsDefault, RunsADay() * Mean(_runs, part));
    }
    int SeasonXP(double days) const {
        return static_cast<int>(days * RunsADay() *
                                Mean(_runs, [](const auto& run) { return run.SeasonXP; }));
    }

private:
    // Compares the expected progress with a whole quest: a quarter of it in each run makes 1.25 in
    // five runs, which is done, but 0.75 in three, which isn't. Runs that don't mention the quest
    // count as 0 and lower the average.
    bool IsDone(const QuestSO& quest, double runs) const {
        return !_questsOfRuns.contains(quest.ID) ||
               runs * Mean(_runs,
                           [&](const RunReport& run) {
                               const auto part = run.Quests.find(quest.ID);
                               return part == run.Quests.end() ? 0 : part->second;
                           }) >=
                   1;
    }

    // Both are references, so the reports and the set must outlive the object. In PrintSeason they
    // do, since each Habits lasts only for one call.
    const Runs& _runs;
    const std::set<std::string>& _questsOfRuns;
};

double ValueOfTrack(const TrackData& track, int tiers) {
    double sum = 0;
    // Reaching 3 tiers pays those with index 0 to 2. The smaller of both numbers is the limit, as
    // there may be more tiers than rewards in a track.
    for (int tier = 0; tier < std::min<int>(tiers, std::ssize(track.TrackRewards)); ++tier)
        for (const auto& reward : track.TrackRewards[tier].TierRewards)
            sum += Value(reward.Id, reward.Amount);
    return sum;
}

}  // namespace

void PrintSeason(const std::map<PlayerSkill, std::vector<RunReport>>& runs) {
    // Holds the quests of all skills together. A quest that only better players advance thus
    // counts as undone for the others, rather than as one for the lobby.
    std::set<std::string> questsOfRuns;
    for (const auto& [skill, reports] : runs)
        for (const RunReport& report : reports)
            for (const auto& [quest, part] : report.Quests) questsOfRuns.insert(quest);
    // Goes through the same map as the heading, which keeps each value under the name of its
    // skill.
    const auto print = [&](const char* what, const std::function<double(const Habits&)>& value) {
        fmt::print("{:<24}", what);
        for (const auto& [skill, reports] : runs)
            fmt::print("{:>10.1f}", value(Habits(reports, questsOfRuns)));
        fmt::print("\n");
    };
    fmt::print("\n{:<24}", "worth in gems");
    for (const auto& [skill, reports] : runs) fmt::print("{:>10}", NameOf(skill));
    fmt::print("\n");
    const auto daily = GetActivityService()->GetTrack(QuestGroupType::Daily);
    const auto weekly = GetActivityService()->GetTrack(QuestGroupType::Weekly);
    print("a day: runs", &Habits::RunsADay);
    print("  campaign", &Habits::Campaign);
    print("  quests", [&](const Habits& player) { return player.Quests(*daily, 1); });
    print("  chests (number)", &Habits::ChestsADay);
    print("a week: campaign", [](const Habits& player) { return DaysAWeek * player.Campaign(); });
    // Daily quests start over, so the value of one day is multiplied by five. Those of the week
    // get the runs of all five days to be finished, so the days go in as the period.
    print("  quests of its days", [&](const Habits& player) { return DaysAWeek * player.Quests(*daily, 1); });
    print("  quests of the week", [&](const Habits& player) { return player.Quests(*weekly, DaysAWeek); });

    const auto pass = GetBattlePassService()->Get(BattlePassService::MAIN_BP_ID);
    if (!pass) return;
    // 26 * 5 / 7 is about 18.6 days with play. DaysAWeek is a double, so the division keeps its
    // fraction.
    constexpr double daysOfASeason = 26 * DaysAWeek / 7;  // without its last days, only for claiming
    const auto& config = pass->Config();
    const auto tiers = [&](const Habits& player) {
        // Counts the thresholds that the experience reaches, an equal one included: with 0, 100
        // and 250, an experience of 100 gives 2 tiers. The search needs them in ascending order.
        return static_cast<int>(std::ranges::upper_bound(config.Tiers, player.SeasonXP(daysOfASeason)) -
                                config.Tiers.begin());
    };
    print(fmt::format("a season: tiers of {}", config.Tiers.size()).c_str(), tiers);
    for (const TrackData& track : config.Tracks)
        print(("  " + track.ID).c_str(),
              [&](const Habits& player) { return ValueOfTrack(track, tiers(player)); });
}

}  // namespace ombrik
