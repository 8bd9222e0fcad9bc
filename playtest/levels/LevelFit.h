#pragma once

#include <map>
#include <string>
#include <vector>

#include "playtest/levels/RunReport.h"
#include "playtest/players/Player.h"

namespace ombrik {

constexpr int LevelsOfARound = 25;  // after them the campaign begins anew, as hard as before

// The share of runs that players of a skill should win, in percent.
struct FairShare {
    static FairShare Of(PlayerSkill skill, int level);
    static FairShare OfBoss(PlayerSkill skill, int level);  // `level` counts on through the tiers
    static FairShare OfTower(PlayerSkill skill, int way);   // `way`: the one to that checkpoint
    std::string ToText() const;
    bool operator==(const FairShare&) const = default;

    double Least = 0, Most = 100;
};

// Finds the enemies' power at which players win the wanted shares, from runs against stronger and weaker enemies.
class LevelFit {
public:
    // The enemies' power in a run, if the runs are spread evenly from 1/widest to widest.
    static double EnemyPowerOf(int run, int runs, double widest);
    // The share of runs, in percent, that would be won against enemies with that power.
    static double ExpectedShare(const std::vector<RunReport>& runs, double enemyPower);
    // Prints the tables of a record in `LocalSdk.json` with new values: the old ones, multiplied by the factor for
    // their entry.
    static void PrintPowers(const std::string& record, const std::map<std::size_t, double>& factors);

    void Add(FairShare fair, const std::vector<RunReport>& runs) { _runs.push_back({fair, runs}); }
    // The factor that brings all shares as near as possible to the wanted ones.
    double Find(double widest) const;

private:
    struct Runs {
        FairShare Fair;
        std::vector<RunReport> Reports;
    };

    std::vector<Runs> _runs;
};

}  // namespace ombrik
