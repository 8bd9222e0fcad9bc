#pragma once

#include <map>
#include <string>
#include <vector>

#include "playtest/levels/RunReport.h"
#include "playtest/players/Player.h"

namespace ombrik {

// How many runs of a level players of this skill should win, in percent.
struct FairShare {
    static FairShare Of(PlayerSkill skill, int level);
    static FairShare OfBoss(PlayerSkill skill, int level);  // counted on through the tiers
    static FairShare OfTower(PlayerSkill skill, int way);   // to the next checkpoint
    std::string ToText() const;
    bool operator==(const FairShare&) const = default;

    double Least = 0, Most = 100;
};

// Finds out how strong the enemies of a level should be, from runs against stronger and weaker ones.
class LevelFit {
public:
    // For the run of this number among so many: they are spread evenly from 1/widest to widest.
    static double EnemyPowerOf(int run, int runs, double widest);
    // How many of the runs would be won against enemies so much stronger, in percent.
    static double ExpectedShare(const std::vector<RunReport>& runs, double enemyPower);
    // The tables of that record in `LocalSdk.json` as they should be, with a factor for each of these entries.
    static void PrintPowers(const std::string& record, const std::map<std::size_t, double>& factors);

    void Add(FairShare fair, const std::vector<RunReport>& runs) { _runs.push_back({fair, runs}); }
    // The factor with which all shares are nearest to the fair ones.
    double Find(double widest) const;

private:
    struct Runs {
        FairShare Fair;
        std::vector<RunReport> Reports;
    };

    std::vector<Runs> _runs;
};

}  // namespace ombrik
