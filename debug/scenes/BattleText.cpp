#include "debug/scenes/BattleText.h"

#include <algorithm>

#include "common/names/ItemNames.h"
#include "items/definitions/ScriptableTroop.h"
#include "platform/content/Assets.h"
#include "platform/core/Error.h"
#include "platform/data/Numbers.h"
#include "platform/data/Split.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

namespace {

// Returns the text before the separator, and keeps in `text` what follows it.
std::string_view Take(std::string_view& text, char separator) {
    const auto end = text.find(separator);
    const std::string_view part = TrimView(text.substr(0, end));
    text = end == std::string_view::npos ? std::string_view() : TrimView(text.substr(end + 1));
    return part;
}

std::vector<CombatSpawnerTestController::SpawnDetail> ParseSide(std::string_view text, KeyCode firstKey) {
    std::vector<CombatSpawnerTestController::SpawnDetail> side;
    while (!text.empty()) {
        const std::string_view part = Take(text, ',');
        std::string_view name = part;
        const auto number = ParseInt(Take(name, ' '));
        const std::string_view unit = Take(name, '@');
        const auto power = name.empty() ? 100 : ParseInt(name);
        const bool isOne = !unit.empty() && unit.find(' ') == std::string_view::npos;
        if (!number || *number < 1 || !isOne || !power || !(*power > 0)) {
            throw FormatError("\"" + std::string(part) +
                              "\" is no part of an army: write \"10 Viking, 5 Tribe\", or \"10 Viking@50\" "
                              "for their power.");
        }
        const std::string path = "battle/troops/" + std::string(unit);
        const auto troop = Assets::Load<ScriptableTroop>(path);
        if (!troop->troopController) throw NotFoundError("assets/" + path + ".json has no troopController.");
        const int index = static_cast<int>(side.size());
        const KeyCode key = index < 9 ? KeyCode(static_cast<int>(firstKey) + index) : KeyCode::None;
        side.push_back({.Code = key, .SpawnObject = troop, .Level = *power, .Num = *number});
    }
    return side;
}

BattleText::Power ParsePower(std::string_view part) {
    std::string_view level = part;
    const std::string_view name = Take(level, ':');
    auto powers = Assets::LoadAll<APerkSO>("items/perks");
    std::ranges::copy(Assets::LoadAll<APerkSO>("items/Abilities"), std::back_inserter(powers));
    const auto found = std::ranges::find(powers, name, [](const auto& power) { return NameOf(power->Id); });
    if (found == powers.end()) throw NotFoundError("There is no perk or ability " + std::string(name) + ".");
    // Perks of a run begin with level 1, abilities with level 0.
    const int index = ParseInt(level).value_or(0) - ((*found)->Type() == Types::PERK ? 0 : 1);
    if (index < 0 || index >= std::ssize((*found)->Levels) || ParseInt(level).value_or(0) < 1)
        throw FormatError("\"" + std::string(part) + "\" has no such level.");
    return {*found, index};
}

}  // namespace

BattleText BattleText::Parse(std::string_view text) {
    BattleText battle;
    std::string_view enemies = Take(text, ';');
    if (std::ranges::count(enemies, '|') != 1)
        throw FormatError("A battle has two sides: \"10 Viking | 14 InfectedRat\".");
    battle.Allies = ParseSide(Take(enemies, '|'), KeyCode::Digit1);
    battle.Enemies = ParseSide(enemies, KeyCode::A);
    while (!text.empty()) {
        const std::string_view part = Take(text, ',');
        if (part.find(':') != std::string_view::npos) {
            battle.Powers.push_back(ParsePower(part));
            continue;
        }
        std::string_view seconds = part;
        const std::string_view name = Take(seconds, ' ');
        const auto interval = ParseDouble(seconds);
        if (name.empty() || !interval || !(*interval > 0))
            throw FormatError("\"" + std::string(part) +
                              "\" is no spell with its seconds, such as \"Fireball 3, Poison 4\".");
        Assets::Load<SceneObject>("battle/spells/" + std::string(name));  // finds a mistake now
        battle.Spells.push_back({std::string(name), static_cast<float>(*interval)});
    }
    return battle;
}

}  // namespace ombrik
