#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/core/Ref.h"

namespace ombrik {

class ScriptableTroop;

// A battle as developers write it down:
//     10 Viking, 5 BoneArcher | 14 InfectedRat, 2 ZombieBrute@150; Fireball 3
// The allies stand left of the line, @ gives a power (otherwise 100), and after the semicolon stand spells of the allies
// and how many seconds lie between them.
struct BattleText {
    struct Units {
        int Number = 1;
        Ref<ScriptableTroop> Troop;
        double Power = 100;
    };
    struct Spell {
        std::string Name;
        float Seconds = 0;
    };
    std::vector<Units> Allies, Enemies;
    std::vector<Spell> Spells;

    // Raises a FormatError that shows the part which it doesn't understand, a NotFoundError for an unknown unit.
    static BattleText Parse(std::string_view text);
};

}  // namespace ombrik
