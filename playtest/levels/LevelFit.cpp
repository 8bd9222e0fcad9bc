/*
 * Holds the wanted shares of victories and finds the enemies' power that comes nearest to them.
 * `Find` tries powers on a logarithmic grid and asks `ExpectedShare` for the share at each, which
 * is inferred from runs against other powers. The same spacing, `EnemyPowerOf`, serves for the
 * grid and for spreading the runs. The factors found this way can then be handed to `PrintPowers`.
 */
#include "playtest/levels/LevelFit.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <cmath>
#include <span>

#include "platform/content/Assets.h"
#include "platform/data/Numbers.h"
#include "sdk_bridge/LocalGrindleBackend.h"

namespace ombrik {

namespace {

// A row holds for the levels after the row before it, up to and including `LastLevel`. Rows have
// to ascend by `LastLevel`, because they are searched by halving.
struct Row {
    int LastLevel;
    FairShare Hasty, Lazy, Careless, Plain, Good;
};

// `assets/campaign/README.md` has the same table.
constexpr Row FairShares[] = {{1, {80, 100}, {95, 100}, {95, 100}, {100, 100}, {100, 100}},
                              {2, {0, 10}, {60, 85}, {65, 85}, {95, 100}, {100, 100}},
                              {3, {0, 10}, {40, 70}, {45, 70}, {95, 100}, {100, 100}},
                              {5, {0, 10}, {0, 30}, {30, 55}, {85, 100}, {98, 100}},
                              {10, {0, 5}, {0, 10}, {15, 45}, {75, 90}, {95, 100}},
                              {15, {0, 5}, {0, 10}, {10, 35}, {60, 80}, {90, 100}},
                              {25, {0, 5}, {0, 10}, {5, 25}, {45, 65}, {80, 95}}};

FairShare ShareIn(std::span<const Row> rows, PlayerSkill skill, int level) {
    // Takes the first row whose `LastLevel` isn't below the level: level 4 gets the row of 5. A
    // level beyond the last row would give the end of the table, which must not be dereferenced,
    // so the callers wrap or cap it first.
    const Row& row = *std::ranges::lower_bound(rows, level, {}, &Row::LastLevel);
    switch (skill) {
        case PlayerSkill::idle:
            return {0, 0};
        case PlayerSkill::hasty:
            return row.Hasty;
        case PlayerSkill::lazy:
            return row.Lazy;
        case PlayerSkill::careless:
            return row.Careless;
        case PlayerSkill::plain:
            return row.Plain;
        case PlayerSkill::good:
            return row.Good;
    }
    return {};
}

}  // namespace

FairShare FairShare::Of(PlayerSkill skill, int level) {
    // Level 25 stays 25, and level 26 becomes 1 again.
    return ShareIn(FairShares, skill, (level - 1) % LevelsOfARound + 1);
}

FairShare FairShare::OfBoss(PlayerSkill skill, int level) {
    constexpr Row bosses[] = {{3, {0, 100}, {0, 100}, {55, 80}, {80, 95}, {95, 100}},
                              {7, {0, 100}, {0, 100}, {35, 60}, {65, 85}, {90, 100}},
                              {10, {0, 100}, {0, 100}, {15, 45}, {45, 65}, {80, 95}}};
    constexpr int levelsOfATier = 10;
    // Level 13 is the third of the second tier, 12 % 10 + 1 = 3, and so gets the first row.
    return ShareIn(bosses, skill, (level - 1) % levelsOfATier + 1);
}

FairShare FairShare::OfTower(PlayerSkill skill, int way) {
    constexpr Row ways[] = {{1, {0, 100}, {0, 100}, {55, 80}, {80, 95}, {95, 100}},
                            {2, {0, 100}, {0, 100}, {30, 55}, {60, 80}, {85, 95}},
                            {3, {0, 100}, {0, 100}, {10, 35}, {40, 60}, {70, 90}}};
    return ShareIn(ways, skill, std::min(way, 3));
}

std::string FairShare::ToText() const {
    return Least == Most ? fmt::format("{}", Most) : fmt::format("{}-{}", Least, Most);
}

// Assumes that the chance to win falls along a logistic curve, and takes the mean of all such curves, weighted by how
// likely they make the results of these runs.
double LevelFit::ExpectedShare(const std::vector<RunReport>& runs, double enemyPower) {
    double sum = 0, weights = 0;
    // `middle` is the logarithm of the power at which half of the runs are won. It covers powers
    // from about 0.02 to 55, and each pair of middle and slope has the same weight until the runs
    // are looked at.
    for (double middle = -4; middle <= 4; middle += 0.1) {
        for (const double slope : {1.0, 1.5, 2.2, 3.3, 5.0}) {
            const auto chance = [&](double power) {
                return 1 / (1 + std::exp(slope * (std::log(power) - middle)));
            };
            // The product of the chances that this curve gives to what really happened. A curve
            // that makes a victory 90 % likely and a defeat 20 % likely gets 0.9 * 0.2 = 0.18 from
            // one of each.
            double weight = 1;
            for (const RunReport& run : runs)
                weight *= run.IsWon ? chance(run.EnemyPower) : 1 - chance(run.EnemyPower);
            sum += weight * chance(enemyPower);
            weights += weight;
        }
    }
    return 100 * sum / weights;
}

void LevelFit::PrintPowers(const std::string& record, const std::map<std::size_t, double>& factors) {
    const auto settings = Assets::Load<LocalSdkSettings>("sdk/LocalSdk");
    for (const char* name : {"MinimumGearPower", "MaximumGearPower"}) {
        std::vector<int> table;
        for (const Json& power : settings->RemoteItems.At(record).At(name).AsArray()) {
            // The size of the table so far is the index of the entry being read, so the lookup has
            // to come before `push_back`. Entries without a factor are multiplied by 1.
            const auto factor = factors.find(table.size());
            table.push_back(RoundToInt(power.AsDouble() * (factor == factors.end() ? 1 : factor->second)));
        }
        fmt::print("\"{}\": [{}]\n", name, fmt::join(table, ", "));
    }
}

double LevelFit::EnemyPowerOf(int run, int runs, double widest) {
    // With `widest` 4 and three runs, the exponents are -1, 0 and 1, and the powers 1/4, 1 and 4.
    // A single run gets power 1, which also avoids a division by 0.
    return std::pow(widest, runs > 1 ? 2.0 * run / (runs - 1) - 1 : 0);
}

double LevelFit::Find(double widest) const {
    constexpr double narrowest = 5;  // in percent; closer ranges can't be hit
    const auto misfit = [&](double power) {
        double sum = 0;
        for (const Runs& runs : _runs) {
            const FairShare& fair = runs.Fair;
            const double off = ExpectedShare(runs.Reports, power) - (fair.Least + fair.Most) / 2;
            // Measures the distance from the middle of the range in halves of its width, so a miss
            // weighs more in a narrow range. Being off by 10 in 80-100 counts 1, and so does being
            // off by 5 in 100-100, where `narrowest` takes the place of 0.
            sum += std::pow(off / std::max((fair.Most - fair.Least) / 2, narrowest), 2);
        }
        return sum;
    };
    constexpr int steps = 40;
    // Starts with the unchanged power and replaces it only by a strictly better one, so the factor
    // stays 1 if nothing fits better.
    double best = 1, least = misfit(1);
    for (int i = 0; i <= steps; ++i) {
        const double power = EnemyPowerOf(i, steps + 1, widest);
        if (const double value = misfit(power); value < least)
            std::tie(best, least) = std::pair(power, value);
    }
    return best;
}

}  // namespace ombrik
