/*
 * Builds the difficulty tables of the game modes. Constructors write built-in tables and texts,
 * then call OnRead, which parses the texts into the private members that the getters return.
 * ABDifficultyByLevel does more in its OnRead: it stretches the tables over later rounds, then
 * reads the replacement tables and the spawn modifiers. OnRead has to run again after a change of
 * the public texts, or the getters go on giving the earlier result.
 */
#include "common/config/Difficulty.h"

#include <algorithm>

#include "common/config/JsonText.h"
#include "common/config/Tables.h"
#include "platform/data/Numbers.h"

namespace ombrik {

DESCRIBE(WavePowerMultipler, Values)
DESCRIBE(LevelSpecificWavePowerMultipler, Level, Values)
DESCRIBE(EnemySpawnModifier, StartLevel, StartWave, ModifiersByWave)
DESCRIBE(ADifficultyByLevel, WavePowerMultiplerJson, LevelSpecificWavePowerMultiplerJson, RequiredPlayerPower,
         MinimumGearPower, MaximumGearPower, StartingCoin)
DESCRIBE(BossModeDifficultyByLevel)
DESCRIBE(ABDifficultyByLevel, EnemySpawnModifierJson, RerollCost, PowerThreshold, BoardsOfARound,
         LaterDeckPower, LaterEnemyPower, RequiredPlayerPowerJson, MinimumGearPowerJson, MaximumGearPowerJson)

void ADifficultyByLevel::OnRead() {
    ReadJsonText(*this, WavePowerMultiplerJson, _wavePowerMultipliers);
    // Reached with an empty text or an empty array, so there is at least one row to use.
    if (_wavePowerMultipliers.empty()) _wavePowerMultipliers = {{{1, 3.2f, 4.3f, 3.1f, 3.4f, 4.8f, 5}}};
    ReadJsonText(*this, LevelSpecificWavePowerMultiplerJson, _levelSpecificRows);
    // Rebuilt from the rows at each read, which also drops the copies that AddLaterRounds had put
    // in. Of two rows for one level, the later one wins.
    _levelSpecificWavePowerMultipliers.clear();
    for (const auto& row : _levelSpecificRows) _levelSpecificWavePowerMultipliers[row.Level] = row.Values;
}

BossModeDifficultyByLevel::BossModeDifficultyByLevel() {
    WavePowerMultiplerJson =
        R"([{"Values":[3,3.5,2,2.5,3,3,3.5,3,3.5,4.2,4.3,3.5]},
            {"Values":[3,3.5,2,2.5,3,2,2.5,3,4,4.5,4.3,3.5]},
            {"Values":[3,3.5,4,3.5,3.2,3.4,2.5,3,4.5,5,4,3.5]},
            {"Values":[3,2.5,3,3.5,3,3.2,3.5,2.5,4,4.8,4,4]},
            {"Values":[2,3.2,3.5,3.1,3.4,4.8,5,3.4,4.8,5,3.4,4.8]},
            {"Values":[3,3.2,3.3,3.1,3.4,3.7,3.5,4,4.5,4.8,4.2,3.6]},
            {"Values":[3,2.5,3.2,4.2,3.5,3.7,4.2,2.3,4.5,5.5,4.2,4.5]},
            {"Values":[3,3.2,3.5,3.1,3.4,3.8,4,3.1,4.5,5.5,2.5,4.5]},
            {"Values":[3,3.5,2,2.5,3.5,4,5,3,4.5,5.5,4.5,5]},
            {"Values":[3,3.2,1.5,3.1,3.4,4.8,5,3.4,4.8,5,3.4,4.8]},
            {"Values":[3,3.5,3,2.5,3.5,4,5,3,3.5,5,4.5,5]},
            {"Values":[3,3.2,1.5,3.1,3.4,4.8,5,3.4,4.8,5,3.4,4.8]}])";
    LevelSpecificWavePowerMultiplerJson = R"([{"Level":12,"Values":[1,1.5,2,2.5,3,2,2.5,4.2,4.5,4.2]}])";
    // The pairs are points with straight lines between them: from level index 4 to 47 the power
    // grows by 19660 over 43 levels, about 457 a level.
    RequiredPlayerPower = TableThrough("0:10800 1:11675 2:12550 3:13450 4:14500 47:34160 48:34590 49:34960");
    MinimumGearPower = TableThrough("0:469 1:507 2:590 3:633 4:630 47:1484 48:1502 49:1518");
    MaximumGearPower = TableThrough("0:563 1:608 2:767 3:823 4:756 47:1929 48:1953 49:1973");
    StartingCoin = {40, 40, 40, 34};
    OnRead();
}

// Sets no wave texts, so the OnRead at the end falls back to the single built-in row of wave
// multipliers and leaves no rows for specific levels.
ABDifficultyByLevel::ABDifficultyByLevel() {
    RequiredPlayerPower =
        TableThrough("0:8000 1:4000 2:9300 75:12950 76:12990 141:15590 142:15620 677:31670");
    MinimumGearPower =
        TableThrough("0:578 1:330 2:336 3:338 4:340 10:351 50:423 100:505 200:628 500:954 677:1146");
    MaximumGearPower =
        TableThrough("0:867 1:800 2:504 3:507 4:510 10:527 50:635 100:758 200:942 500:1431 677:1719");
    StartingCoin = {15, 34, 22};
    LaterDeckPower =
        "49:19500 75:22800 100:25900 150:30000 200:33300 300:38000 400:42750 500:45600 600:46200 677:46200";
    // The small boards with which a round begins ask for more than those after them.
    LaterEnemyPower =
        "49:1 50:1.8 56:1.45 74:1.6 75:2.15 80:1.95 95:2.95 100:4.2 106:2.85 120:4.1 200:6.2 206:5.8 "
        "400:12.4 "
        "677:13.8";
    OnRead();
}

void ABDifficultyByLevel::OnRead() {
    // Has to come first: it refills the rows by level that AddLaterRounds then copies.
    ADifficultyByLevel::OnRead();
    AddLaterRounds();
    // Each of these three texts is an object with the table under the given name. An empty text
    // gives an empty table.
    ReadJsonText(*this, RequiredPlayerPowerJson, _requiredPlayerPower, "reqPlayerPower");
    ReadJsonText(*this, MinimumGearPowerJson, _minimumGearPower, "minGearPower");
    ReadJsonText(*this, MaximumGearPowerJson, _maximumGearPower, "maxGearPower");
    ReadJsonText(*this, EnemySpawnModifierJson, _enemySpawnModifiers);
    // Stable, so modifiers with the same StartLevel keep their order from the text.
    std::ranges::stable_sort(_enemySpawnModifiers, {}, &EnemySpawnModifier::StartLevel);
}

// Adds only levels past the end of each table, so a second call adds nothing to tables that
// already have their full length.
void ABDifficultyByLevel::AddLaterRounds() {
    const int boards = BoardsOfARound;
    const auto decks = TableThrough(LaterDeckPower);
    const auto enemies = TableThrough<double>(LaterEnemyPower);
    // The shorter table sets the limit, so that both can be indexed by any level below it.
    const int levels = static_cast<int>(std::min(decks.size(), enemies.size()));
    for (auto* powers : {&MinimumGearPower, &MaximumGearPower}) {
        const int written = static_cast<int>(powers->size());
        // A round of no boards cannot be repeated and would break the remainder below; a table
        // shorter than a round has nothing to repeat. Either ends the whole method, before the
        // deck powers and rows.
        if (boards <= 0 || written < boards) return;
        for (int level = written; level < levels; ++level) {
            // With 50 levels written and 25 boards, level 50 takes index 25, level 74 takes 49 and
            // level 75 takes 25 again. If the enemies are 1.8 times as strong at the new level and
            // 1 at the old, a power of 600 becomes 1080. The old level's factor is a divisor and
            // must not be 0.
            const int same = written - boards + (level - written) % boards;  // in the last written round
            powers->push_back(RoundToInt((*powers)[same] * enemies[level] / enemies[same]));
        }
    }
    for (int level = static_cast<int>(RequiredPlayerPower.size()); level < levels; ++level)
        RequiredPlayerPower.push_back(decks[level]);
    auto& rows = _levelSpecificWavePowerMultipliers;
    // Going upwards lets copies be copied in turn: with 25 boards, a row for level 30 reaches 55,
    // then 80. A level that has its own row keeps it, and rows below the second round aren't
    // carried into it.
    for (int level = 2 * boards; level < levels; ++level) {
        if (const auto before = rows.find(level - boards); before != rows.end())
            rows.try_emplace(level, before->second);
    }
}

}  // namespace ombrik
