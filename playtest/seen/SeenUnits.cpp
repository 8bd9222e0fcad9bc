/*
 * Puts units, spells and powers into short staged fights and tells what happened to everyone in
 * them. Units and spells are played in an Act with fixed companions. Powers and skills are instead
 * measured against a usual fight of four pairs, and only the differences are told. Each comparison
 * goes by position, so the scenes compared must enter the same figures in the same order.
 * Battlefields load their assets anew, which is why names and paths are carried from one to the
 * next rather than the assets themselves.
 */
#include "playtest/seen/SeenUnits.h"

#include <fmt/format.h>

#include <functional>
#include <utility>
#include <vector>

#include "actions/perks/APerkSO.h"
#include "actions/perks/PlayerReference.h"
#include "battlefield/actions/runtime/ActionSequenceRunner.h"
#include "battlefield/actions/skills/SkillSystemData.h"
#include "battlefield/spells/ReleaseSpell.h"
#include "battlefield/targeting/TargetingService.h"
#include "battlefield/units/TroopCombatController.h"
#include "battlefield/units/TroopController.h"
#include "board/production/GearTroopSpawnerController.h"
#include "framework/sequences/SequenceService.h"
#include "items/definitions/ScriptableTroop.h"
#include "items/skills/CurrencyService.h"
#include "platform/content/Assets.h"
#include "platform/data/Split.h"
#include "platform/scene/SceneObject.h"
#include "playtest/seen/Act.h"
#include "playtest/seen/Rounded.h"
#include "trials/AbilityUses.h"

namespace ombrik {

namespace {

// The second time on a new battlefield counts: there all that is used again has to be as good as new.
template <class Tell>
std::string OnNewBattlefield(const Tell& tell) {
    // Opened once for both tellings: the second then meets what the first has used and given back.
    // The first text is dropped.
    Act::OpenBattlefield();
    tell();
    return tell();
}

// Used for the usual scene and for its mirrored twin. Names and order have to be the same in both,
// since TellUnit compares them by index.
void EnterOthers(Act& act) {
    act.EnterDummy("hurt friend", true, {-4, 0.2f}, 0.5);
    act.EnterDummy("first enemy", false, {-0.5f, 0.1f});
    act.EnterDummy("weak enemy", false, {0.3f, -0.1f}, 0.95);
    act.EnterDummy("far enemy", false, {2.2f, 0}, 0.5);
    act.Enter("bat", "CaveBat", false, {4, 0}, 30);
}

// Rules make exceptions for them.
void EnterTheGreat(Act& act) {
    act.EnterDummy("boss", false, {0.5f, 0}, 0, "WolfBoss");
    act.EnterDummy("keep", false, {1, 0}, 0, "Structure");
}

// Plays the unit three times: as a friend, mirrored as an enemy, and against the great while it
// loses health. The first is told in full, the second only where it differs, the third by itself,
// as its cast is another.
std::string TellUnit(const std::string& kind) {
    const auto play = [&](bool isMirrored, const auto& enter, double lost) {
        Act act(isMirrored);
        enter(act);
        const auto unit = act.Enter("itself", kind, true, {-2.5f, 0});
        // The loss is spread over the steps: 0.9 in five steps takes 18 % of the full health after
        // each, so that a tenth is left if nothing heals or shields the unit.
        constexpr int steps = 5;
        for (int i = 0; i < steps; ++i) {
            act.Play(2);
            // Enter may give no unit, and then the scene simply plays on without the damage.
            if (unit && lost > 0)
                unit->HealthController->DamageThis(lost / steps * unit->HealthController->MaxHealth());
        }
        return act.Facts();
    };
    const auto usual = play(false, EnterOthers, 0), enemies = play(true, EnterOthers, 0),
               great = play(false, EnterTheGreat, 0.9);
    std::string text, asEnemy, againstGreat;
    for (std::size_t i = 0; i < usual.size(); ++i) {
        const auto& [who, what] = usual[i];
        if (!what.empty()) text += fmt::format("    {}: {}\n", who, what);
        // A figure that has facts as usual but none here still gets a line, with nothing after the
        // colon.
        if (enemies[i].second != what) asEnemy += fmt::format("    {}: {}\n", who, enemies[i].second);
    }
    for (const auto& [who, what] : great)
        if (!what.empty()) againstGreat += fmt::format("    {}: {}\n", who, what);
    if (!asEnemy.empty()) text += "  as an enemy\n" + asEnemy;
    return text + "  against the great, and losing its health\n" + againstGreat;
}

std::string TellFall(const std::string& kind) {
    Act act;
    act.EnterDummy("friend", true, {-3, 0.2f});
    act.EnterDummy("enemy", false, {-1.5f, 0.1f});
    const auto unit = act.Enter("", kind, true, {-2.5f, 0});
    // The unit gets a moment on the field before it is killed, and the longer play afterwards
    // leaves time for what its fall sets off.
    act.Play(0.1);
    unit->HealthController->KillThis();
    act.Play(3);
    return "  when it falls\n" + act.ToText();
}

std::string TellSpell(const std::string& path) {
    std::string text;
    // The spell is released once among the ordinary figures and three times at once against the
    // great. Each round has an Act of its own, so the first leaves no figures to the second.
    for (const auto& [enter, count] : {std::pair(&EnterOthers, 1), {&EnterTheGreat, 3}}) {
        Act act;
        enter(act);
        // One caster for all spells of a round, as they belong to the same release: with three,
        // Index runs from 0 to 2 and Total is 3.
        const auto caster = std::make_shared<SpellCaster>(0.0f);
        for (int i = 0; i < count; ++i)  // as a gear releases them
            ReleaseSpell({.Template = Assets::Load<SceneObject>(path),
                          .Position = {0, 3, 0},
                          .Power = 100,
                          .Caster = caster,
                          .Index = i,
                          .Total = count});
        act.Play(8);
        // The heading stands only before the second round, recognized by the text that the first
        // has left.
        text += (text.empty() ? "" : "  three against the great\n") + act.ToText();
    }
    return text;
}

using Facts = std::vector<std::pair<std::string, std::string>>;

// A perk, or an ability of the gear from which the first of them comes.
class Power {
public:
    // The gear has to exist and be known to the parameters before the actions run, since these may
    // look for it there. The actions stay active until the Power is destroyed, so it must live as
    // long as the fight that it shall change.
    Power(const APerkSO& definition, int level) {
        const auto parameters = definition.CreateParameters();
        _gear->SetActive(false);  // it doesn't stand on a board
        parameters->SetParameter(SkillSystemData().Gear, Ref<GearController>(Gear()));
        _actions = std::make_shared<ActionSequenceRunner>(
            definition.GetActions(level), LiveContext{_player.References(), parameters}, definition.Name());
        Run(_actions);
    }
    // The actions are stopped and cleaned up first, while the gear that their parameters refer to
    // still exists.
    ~Power() {
        Cancel(_actions);
        _actions->Cleanup();
        DestroyNow(_gear);
    }
    // Adds the controller at the first call and finds the same one later. So the gear that the
    // actions know is also the one on which FightOf raises CharacterSpawned.
    Ref<GearTroopSpawnerController> Gear() const {
        const auto gear = _gear->GetComponent<GearTroopSpawnerController>();
        return gear ? gear : _gear->AddComponent<GearTroopSpawnerController>();
    }

private:
    PlayerReference _player;
    Ref<SceneObject> _gear = SceneObject::Create("Gear");
    std::shared_ptr<ActionSequenceRunner> _actions;
};

// One of each family, each with an enemy of his own, who strikes back. Without a power it is as usual.
Facts FightOf(const Power* power = nullptr) {
    struct Pair {
        const char* Friend;
        float Place, Distance;
        Ref<TroopController> Unit = nullptr, Enemy = nullptr;
    };
    // Distance is counted from the friend's place: the enemy of Tribe stands at -1.9, that of
    // Sharkbite at -0.7.
    Pair pairs[] = {
        {"Tribe", -4.9f, 3}, {"Sharkbite", -1.5f, 0.8f}, {"Anubis", 0.2f, 0.8f}, {"BeamBot", 2, 0.8f}};
    Act act;
    for (Pair& pair : pairs) {
        pair.Unit = act.Enter(pair.Friend, pair.Friend, true, {pair.Place, 0});
        pair.Enemy =
            act.EnterDummy(fmt::format("enemy of {}", pair.Friend), false, {pair.Place + pair.Distance, 0});
    }
    // Only the first friend counts as spawned by the gear. An ability that acts on its gear's
    // units therefore shows in Tribe, while perks may reach all four.
    if (power) power->Gear()->CharacterSpawned.Raise(*pairs[0].Unit);
    // Thirty blows with 0.5 of play after each make a fight of 15. Every fight has the same blows,
    // so that differences come from the power.
    for (int blow = 0; blow < 30; ++blow) {
        for (const Pair& pair : pairs) TroopCombatController::ApplyDamage(pair.Unit, 1.5, 1, pair.Enemy);
        act.Play(0.5);
    }
    return act.Facts(false);
}

// Only what differs from a usual fight, for one level after the other.
std::string TellChanges(const std::vector<std::function<Facts()>>& levels) {
    Act::OpenBattlefield();
    const Facts usual = FightOf();
    std::vector<std::string> told(usual.size());
    std::vector<bool> isChanged(usual.size());
    for (const auto& level : levels) {
        const Facts facts = level();
        for (std::size_t i = 0; i < usual.size(); ++i) {
            // A text that stays the same on all levels is written once: x, x, x gives x, while x,
            // y gives x | y.
            if (told[i] != facts[i].second) AddToList(told[i], facts[i].second, " | ");
            // One level that differs is enough for the figure to be told, with its texts from the
            // other levels beside it.
            if (facts[i] != usual[i]) isChanged[i] = true;
        }
    }
    std::string text;
    for (std::size_t i = 0; i < usual.size(); ++i)
        if (isChanged[i]) text += fmt::format("    {}: {}\n", usual[i].first, told[i]);
    return text;
}

std::string TellPower(const std::string& path) {
    const auto power = Assets::Load<APerkSO>(path);
    std::vector<std::function<Facts()>> levels;
    std::string text = power->GetTitle(1) + "\n";
    // Perks start at level 1, abilities at 0: with three entries in Levels, a perk is fought with
    // twice and an ability three times.
    for (int level = power.As<PerkSO>() ? 1 : 0; level < std::ssize(power->Levels); ++level) {
        text += fmt::format("  {}\n", power->GetDescription(level));
        // Takes the path and loads again, because TellChanges opens a new battlefield before it
        // calls this. The copies outlast the loop.
        levels.emplace_back([path, level] {
            const Power active(*Assets::Load<APerkSO>(path), level);
            return FightOf(&active);
        });
    }
    return text + TellChanges(levels);
}

std::string TellSkill(SkillID id) {
    // The skill is looked up when the fight begins and reset right after it, so that later fights
    // are usual again.
    const auto fightWithSkill = [id] {
        const auto skill = GetCurrencyService()->SkillIDDictionary.at(id);
        skill->SetValue(20);
        const Facts facts = FightOf();
        skill->ResetSkill();
        return facts;
    };
    return fmt::format("20 of the skill {}\n", NameOf(id)) + TellChanges({fightWithSkill});
}

}  // namespace

std::string TellPowers() {
    // All paths are gathered before the first battlefield opens.
    std::vector<std::string> paths;
    for (const char* folder : {"items/perks", "items/Abilities"})
        for (const auto& power : Assets::LoadAll<APerkSO>(folder))
            if (!IsForShops(power->Id) && !IsForBoards(power->Id)) paths.push_back(power->Path());
    Act::OpenBattlefield();
    std::string text = "Without any\n";
    for (const auto& [who, what] : FightOf())
        if (!what.empty()) text += fmt::format("    {}: {}\n", who, what);
    for (const std::string& path : paths) text += TellPower(path);
    for (const SkillID skill : {SkillID::Damage, SkillID::CharacterHealth, SkillID::Dodge})
        text += TellSkill(skill);
    return text;
}

std::string TellUnits() {
    std::vector<std::string> names;  // each battlefield loads its assets anew
    for (const auto& kind : Assets::LoadAll<ScriptableTroop>("battle/troops"))
        if (kind->troopController) names.push_back(kind->Asset::Name());
    std::string text;
    for (const std::string& name : names)
        text += name + "\n" + OnNewBattlefield([&] { return TellUnit(name) + TellFall(name); });
    return text + Act::Leftovers();
}

std::string TellSpells() {
    std::string text;
    // The title is what follows the last slash; a path without one would be told whole.
    for (const std::string& path : Assets::List("battle/spells"))
        text += path.substr(path.rfind('/') + 1) + "\n" + OnNewBattlefield([&] { return TellSpell(path); });
    return text + Act::Leftovers();
}

}  // namespace ombrik
