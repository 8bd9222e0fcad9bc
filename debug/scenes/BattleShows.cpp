/*
 * Plays the battlefield pages of the gallery. BattleShow makes its scene the active one, starts
 * the combat, waits until the camera has its size and then runs Play, which each show overrides.
 * UnitsShow and SpellsShow repeat without end, while StatesShow sets up its units once and leaves
 * them. Units are kept still, so that what they do comes from the show and not from their own
 * behaviour.
 */
#include <algorithm>
#include <functional>
#include <vector>

#include "battlefield/effects/SimpleDOTController.h"
#include "battlefield/spells/Blizzard.h"
#include "battlefield/spells/ReleaseSpell.h"
#include "battlefield/stage/GameStateManager.h"
#include "battlefield/statuses/Status.h"
#include "battlefield/structures/DemonKingCharacterController.h"
#include "battlefield/structures/EnemyStructureController.h"
#include "battlefield/units/TroopAIModule.h"
#include "battlefield/units/TroopAnimationController.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopMovementController.h"
#include "items/definitions/ScriptableTroop.h"
#include "platform/content/Assets.h"
#include "platform/data/Describe.h"
#include "platform/draw/Camera.h"
#include "platform/draw/Display.h"
#include "platform/draw/WorldText.h"
#include "platform/scene/Component.h"
#include "platform/scene/Scene.h"

namespace ombrik {

namespace {

// Nearly 17 minutes, so effects with this duration do run out on a page left open for longer.
constexpr float Endless = 1000;  // seconds

// A unit of exactly this height still counts as small. Sorting and filling the sheets must agree
// on that.
constexpr float LargeHeight = 2.3f;  // in units
// Reads the height from the troop's prefab, so nothing has to be instantiated to plan a sheet. The
// troop must have a troopController.
float HeightOf(const ScriptableTroop& troop) {
    return troop.troopController->Owner()->GetComponent<TroopHealthController>()->TopObjectsOffset().Y;
}

// The unit neither moves nor acts by itself.
void KeepStill(TroopController& unit) {
    unit.TargetStrategy = TargetingStrategies::None;
    unit.AIModule->ForceUseSkills({});
    // Some units have no movement controller. For the others, the controller itself is named as
    // the one that blocks.
    if (unit.MovementController) unit.MovementController->AddMovementBlocker(unit.MovementController.Get());
}

// Creates and initializes the unit in one call, then holds it still. UnitsShow can't use this,
// because it has to change its units before they are initialized.
Ref<TroopController> Present(const std::string& troop, bool isAlly, Vec3 place) {
    const auto unit = Assets::Load<ScriptableTroop>("battle/troops/" + troop)
                          ->InstantiateAndInitializeTroop(isAlly, 100, 1, 1, SuperHyperTier::None, place);
    KeepStill(*unit);
    return unit;
}

}  // namespace

// Something that a page of the gallery shows on a battlefield. The battlefield is loaded and unloaded with it.
class BattleShow : public Component {
    DESCRIBED_CLASS(BattleShow, Component)

public:
    void OnFirstFrame() override {
        // The scene and the game state are set before the routine starts, so Play finds the combat
        // already running.
        Scenes::SetActive(Owner()->GetScene());
        GameStateManager::Instance()->SetGameState(GameState::Combat);
        StartRoutine(Begin());
    }

protected:
    virtual Routine Play() = 0;
    // Copies the label, which serves as a template, and activates the copy once it has its text.
    // The caller gets the object and must destroy it if the text should go before the battlefield
    // does.
    Ref<SceneObject> Write(const std::string& text, Vec3 place) const {
        const auto label = Instantiate(_label, place);
        label->SetText(text);
        label->Owner()->SetActive(true);
        return label->Owner();
    }

    // The visible part between the title and the buttons: lowest and highest y.
    static Vec2 VisibleHeights() {
        // Turns a share of the screen's height, counted from the bottom, into a y of the world. It
        // depends on the camera's final size, so it is of use only after the wait in Begin.
        const auto heightOf = [](float share) {
            return Camera::Main()->ScreenToWorld({0, static_cast<float>(Display::Height()) * share, 0}).Y;
        };
        return {heightOf(0.12f), heightOf(0.88f)};
    }

private:
    Routine Begin() {
        co_await wait::EndOfFrame();  // the camera has its size only after the layout
        co_await Play();
    }

    Ref<WorldText> _label;
};
DESCRIBE(BattleShow, _label)

// All units, one sheet at a time: on both sides they walk, strike, shoot, cast and die.
class UnitsShow : public BattleShow {
    DESCRIBED_CLASS(UnitsShow, BattleShow)

protected:
    Routine Play() override {
        for (const auto& troop : Assets::LoadAll<ScriptableTroop>("battle/troops")) {
            // Troops without a controller can't be measured by HeightOf or put on a sheet, so they
            // are left out before the sorting.
            if (troop->troopController) _troops.push_back(troop);
        }
        // Small units come first, because they share their rows.
        std::ranges::stable_partition(_troops,
                                      [](const auto& troop) { return HeightOf(*troop) <= LargeHeight; });
        // Applies an act to the units of the current sheet. Units that are gone by now or have no
        // animations are skipped.
        const auto all = [this](auto act) {
            for (const auto& unit : _shown) {
                if (unit && unit->AnimationController) act(*unit->AnimationController);
            }
        };
        // One round is one sheet and takes 2 + 3 * 1.2 + 1 = 6.6 seconds. After the last troop the
        // index starts again at 0: with 20 troops, a sheet that ends at 12 is followed by one from
        // 12, and one that ends at 20 by one from 0.
        for (std::size_t next = 0;; next = next < _troops.size() ? next : 0) {
            next = FillSheet(next);
            all([](auto& unit) { unit.SetBool("Running", true); });
            co_await wait::Seconds(2);
            all([](auto& unit) { unit.SetBool("Running", false); });
            for (const char* act : {"Attack", "Special1Trigger", "Special2Trigger"}) {
                // All units get every trigger in turn, one each 1.2 seconds.
                all([act](auto& unit) { unit.SetTrigger(act); });
                co_await wait::Seconds(1.2);
            }
            // The exchange empties the list while its old units are killed, so the next sheet
            // starts with new ones only.
            for (const auto& unit : std::exchange(_shown, {})) {
                if (unit) unit->HealthController->KillThis();
            }
            co_await wait::Seconds(1);
            // The names stay for the second in which the units die, and go before the next sheet
            // is written.
            for (const auto& name : std::exchange(_names, {})) Destroy(name);
        }
    }

private:
    // Adds units until the sheet is full: two pairs in a row, or one pair of large units. Returns the first one
    // that has no place.
    std::size_t FillSheet(std::size_t first) {
        const Vec2 heights = VisibleHeights();
        std::size_t next = first;
        // y is where the units of a row stand. It starts at the upper edge and moves down by one
        // row at a time.
        for (float y = heights.Y; next < _troops.size();) {
            const float height = HeightOf(*_troops[next]);
            const bool isLarge = height > LargeHeight;
            // Two small neighbours share a row. A large unit, or a small one whose successor is
            // large or missing, gets a row to itself.
            const bool isPair =
                !isLarge && next + 1 < _troops.size() && HeightOf(*_troops[next + 1]) <= LargeHeight;
            // The taller unit decides the height of the row: 1.5 and 2 take 2 + 0.45 = 2.45.
            y -= (isPair ? std::max(height, HeightOf(*_troops[next + 1])) : height) + 0.45f;
            // Nothing of this row has been placed yet, so next is still the first troop without a
            // place, and the next sheet begins with it.
            if (y < heights.X) break;
            // Runs once for a single troop and twice for two; next moves on with each troop
            // placed.
            for (int column = 0; column <= int(isPair); ++column, ++next) {
                // The middle between ally and enemy. Two small troops stand around -2.5 and 2.5,
                // with units at -3.5, -1.5, 1.5 and 3.5; a large one has its units at -2 and 2.
                const float x = isPair ? -2.5f + 5 * static_cast<float>(column) : 0;
                const float apart = isLarge ? 2 : 1;
                Place(_troops[next], true, {x - apart, y, 0});
                Place(_troops[next], false, {x + apart, y, 0});
                _names.push_back(Write(_troops[next]->Asset::Name(), {x, y - 0.15f, 0}));
            }
        }
        return next;
    }

    void Place(const Ref<ScriptableTroop>& troop, bool isAlly, Vec3 place) {
        // Only instantiated here. InitializeData comes further down, after the components that
        // would disturb the show have been turned off.
        const auto unit = troop->InstantiateTroop();
        unit->Owner()->SetPosition(place);
        // Bosses would start their entrance.
        if (const auto structure = unit->Owner()->GetComponent<EnemyStructureController>())
            structure->SetEnabled(false);
        if (const auto king = unit->Owner()->GetComponent<DemonKingCharacterController>())
            king->SetEnabled(false);
        // Each troop needs children with both of these names.
        for (const char* part : {"Tilt", "Shadow"}) unit->Owner()->Find(part)->SetActive(true);
        unit->InitializeData(isAlly, troop, 100);
        KeepStill(*unit);
        // From here on, Play animates the unit and kills it at the end of the sheet.
        _shown.push_back(unit);
    }

    std::vector<Ref<ScriptableTroop>> _troops;
    // The units of the current sheet. A unit can be gone before its sheet ends, so entries are
    // checked before use.
    std::vector<Ref<TroopController>> _shown;
    std::vector<Ref<SceneObject>> _names;
};
DESCRIBE(UnitsShow)

// One spell after the other, on straw targets.
class SpellsShow : public BattleShow {
    DESCRIBED_CLASS(SpellsShow, BattleShow)

protected:
    Routine Play() override {
        std::vector<Ref<TroopController>> targets;
        for (const float x : {0.2f, 1.4f, 2.6f}) targets.push_back(Present("DummyTarget", false, {x, 0, 0}));
        const auto ally = Present("Caveman", true, {-2, 0, 0});
        // Prepares the stage for a spell but doesn't release it; the caller does that right
        // afterwards.
        const auto cast = [&](const std::string& name) {
            _name->SetText(name);
            // Ending the combat removes the spell before.
            for (const GameState state : {GameState::Store, GameState::Combat})
                GameStateManager::Instance()->SetGameState(state);
            // Full health again for each spell, so that damage doesn't add up over the rounds and
            // wear the targets out.
            for (const auto& target : targets) target->HealthController->Reinitialize(5000);
            // Clears what an earlier spell may have given the ally.
            ally->HasMeat = ally->HasStar = false;
        };
        // Seconds for each spell. The blizzard below lasts 3, so it is over before the next spell
        // begins.
        constexpr double each = 3.5;
        for (;;) {
            for (const auto& spell : Assets::LoadAll<SceneObject>("battle/spells")) {
                cast(spell->Name());
                // Released 3 units above the ground, with the ally as its sender.
                ReleaseSpell(
                    {.Template = spell, .Position = {0, 3, 0}, .Power = 100, .Sender = ally->Owner()});
                co_await wait::Seconds(each);
            }
            // Spells that only skills release.
            cast("Blizzard");
            // Placed at 1.6, among the targets, which stand from 0.2 to 2.6. Unlike the two
            // effects after it, it gets its values from here.
            Instantiate(Assets::Load<Blizzard>("battle/effects/Blizzard"), Vec3{1.6f, 0, 0})
                ->Initialize({.SlowFactor = 0.5f,
                              .Size = 2.5f,
                              .Duration = 3,
                              .AffectedSides = TroopSide::ENEMY,
                              .DamagePerSecond = 100});
            co_await wait::Seconds(each);
            for (const char* name : {"Barrage", "ZombieArmSpawner"}) {
                cast(name);
                Instantiate(Assets::Load<SceneObject>(std::string("battle/effects/") + name),
                            Vec3{1.6f, 0, 0});
                co_await wait::Seconds(each);
            }
        }
    }

private:
    // A single text that changes with each spell, so this show needs no copies from Write.
    Ref<WorldText> _name;
};
DESCRIBE(SpellsShow, _name)

// Units in every state: frozen, stunned, burning and so on.
class StatesShow : public BattleShow {
    DESCRIBED_CLASS(StatesShow, BattleShow)

protected:
    Routine Play() override {
        // The flames become a child of the unit and get their values before they are attached. The
        // small multiplier keeps the damage low, so that the unit can go on burning.
        const auto burn = [](TroopController& unit, const char* effect) {
            const auto flames = Instantiate(Assets::Load<SimpleDOTController>(effect),
                                            unit.Owner()->Position(), {}, unit.Owner());
            DOTComponent values;
            values.DamagePerSecondMultiplier = 0.001f;
            values.DamageOverTimeDuration = Endless;
            values.DamageOverTimeTick = 1;
            flames->Initialize(values, 1, effect, false);
            flames->Attach(unit);
        };
        // The order here is the order on the screen, row by row. Each function gets the unit that
        // stands above its name. Invulnerable lasts only 60 seconds, less than the states that use
        // Endless.
        const std::pair<const char*, std::function<void(TroopController&)>> states[] = {
            {"Nothing", [](auto&) {}},
            {"Frozen", [](auto& unit) { unit.FreezeThis(Endless); }},
            {"Stunned", [](auto& unit) { unit.StunThis(Endless); }},
            {"Slow", [](auto& unit) { unit.AddStatus(std::make_shared<Status>(StatusType::SLOW, Endless)); }},
            {"Possessed",
             [](auto& unit) { unit.AddStatus(std::make_shared<PossessionStatus>(false, Endless)); }},
            {"Invulnerable", [](auto& unit) { unit.AddStatus(std::make_shared<InvulnerableStatus>(60.0f)); }},
            {"Meat", [](auto& unit) { unit.EatMeat(1.3f, 0.5f); }},
            {"Star", [](auto& unit) { unit.EatStar(Endless, 1.5f, 1.3f, 1.4f); }},
            {"Beast", [](auto& unit) { unit.ActivateBeastMode(); }},
            {"Super", [](auto& unit) { unit.SetSuperUnit(true); }},
            {"Shield",
             [](auto& unit) {
                 unit.HealthController->IncrementShield(unit.HealthController->MaxHealth() / 2);
             }},
            {"Hurt",
             [](auto& unit) { unit.HealthController->DamageThis(unit.HealthController->MaxHealth() * 0.6); }},
            {"Burning", [&](auto& unit) { burn(unit, "battle/effects/Burning"); }},
            {"Bees", [&](auto& unit) { burn(unit, "battle/effects/BeeSwarm"); }},
            {"Cheering", [](auto& unit) { unit.AnimationController->SetBool("Success", true); }},
        };
        const Vec2 heights = VisibleHeights();
        // Room for exactly the 15 states above. A sixteenth would begin a sixth row, below the
        // visible part.
        constexpr int columns = 3, rows = 5;
        const float pitch = (heights.Y - heights.X) / rows;
        std::vector<Ref<TroopController>> units;
        for (const auto& [name, put] : states) {
            // The number of units so far is the index of the new one: 7 gives row 2 and column 1,
            // which is x = 0. The columns stand at -3, 0 and 3.
            const int index = static_cast<int>(units.size()), row = index / columns;
            const Vec3 place{3 * static_cast<float>(index % columns - 1),
                             heights.Y - pitch * (static_cast<float>(row) + 0.8f), 0};
            units.push_back(Present("Caveman", true, place));
            units.back()->MovementController->SetEnabled(false);  // so that nobody pushes it aside
            Write(name, place - Vec3{0, 0.3f, 0});
        }
        // Gives the new units a frame to start up before their states are applied.
        co_await wait::NextFrame();
        // One unit was added for each state, in the same order, so one index fits both.
        for (std::size_t i = 0; i < units.size(); ++i) states[i].second(*units[i]);
    }
};
DESCRIBE(StatesShow)

}  // namespace ombrik
