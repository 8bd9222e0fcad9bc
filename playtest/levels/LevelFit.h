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

    double Least = 0, Most = 100;
};

// Finds out how strong the enemies of a level should be, from runs against stronger and weaker ones.
class LevelFit {
public:
    explicit LevelFit(int level) : _level(level) {}
    static void PrintHeader(const std::vector<PlayerSkill>& skills);
    // The tables of that record in `LocalSdk.json` as they should be, with a factor for each of these entries.
    static void PrintPowers(const std::string& record, const std::map<std::size_t, double>& factors);
    // For the run of this number among so many: they are spread evenly from 1/widest to widest.
    static double EnemyPowerOf(int run, int runs, double widest);

    void Add(PlayerSkill skill, FairShare fair, const std::vector<RunReport>& runs);
    // The factor with which the shares of all skills are nearest to the fair ones; prints it, and what shares it expects.
    double Find(double widest) const;

private:
    struct Runs {
        PlayerSkill Skill;
        FairShare Fair;
        std::vector<RunReport> Reports;
    };

    int _level;
    std::vector<Runs> _runs;
};

}  // namespace ombrik
