#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "actions/perks/APerkSO.h"
#include "debug/scenes/CombatSpawnerTestController.h"

namespace ombrik {

// A battle as developers write it down:
//     10 Viking, 5 BoneArcher | 14 InfectedRat, 2 ZombieBrute@150; Fireball 3
// The allies stand left of the line, @ gives a power (otherwise 100), and after the semicolon stand spells of the allies
// and how many seconds lie between them, or their perks and abilities with a level from 1: Perk_AttackAll:2,
// AbilityLifesteal:1. While they fight, the keys 1 to 9 send the allies of that place in the text once more, A to I the
// enemies.
struct BattleText {
    struct Spell {
        std::string Name;
        float Seconds = 0;
    };
    struct Power {
        Ref<APerkSO> Definition;
        int Level = 0;  // an index
    };
    std::vector<CombatSpawnerTestController::SpawnDetail> Allies, Enemies;
    std::vector<Spell> Spells;
    std::vector<Power> Powers;

    // Raises a FormatError that shows the part which it doesn't understand, a NotFoundError for an unknown unit.
    static BattleText Parse(std::string_view text);
};

}  // namespace ombrik
