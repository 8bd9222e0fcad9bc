/*
 * Draws units, spells and backdrops as small pictures of letters, so that their looks can be
 * compared as text. A scene with units is set up by an Act, which lets them enter and plays some
 * seconds, and then a part of the screen is sketched against the background colour of the camera.
 * The battlefield has to be open first, with its labels and its own backdrop hidden, since the
 * sketches take whatever is on the screen. The backdrops come last, after the lanes have been
 * spread.
 */
#include "playtest/seen/SeenLooks.h"

#include <fmt/format.h>

#include <functional>
#include <vector>

#include "battlefield/spells/ReleaseSpell.h"
#include "battlefield/stage/CameraManager2D.h"
#include "battlefield/stage/CrowdView.h"
#include "battlefield/statuses/Status.h"
#include "battlefield/targeting/TargetingService.h"
#include "battlefield/units/TroopAIModule.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopMovementController.h"
#include "debug/scenes/ArmiesView.h"
#include "debug/scenes/BattleTrial.h"
#include "items/definitions/ScriptableTroop.h"
#include "platform/content/Assets.h"
#include "platform/draw/Camera.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"
#include "platform/scene/SceneObject.h"
#include "playtest/players/Hand.h"
#include "playtest/seen/Act.h"
#include "playtest/seen/Sketch.h"
#include "run/generation/ChapterSetupController.h"
#include "run/generation/EnvironmentThemeView.h"

namespace ombrik {

namespace {

Color Background() { return CameraManager2D::Instance()->Cam()->Background(); }

// Somebody who only stands there, some time after something has been done to him.
Sketch After(const std::string& kind, bool isAlly, double seconds,
             const std::function<void(TroopController&)>& action) {
    Act act;
    const auto unit = act.Enter("", kind, isAlly, {0, 0});
    // Without a target and with its movement blocked, the unit stays where the picture is taken.
    // Some kinds have no movement controller, hence the check.
    unit->TargetStrategy = TargetingStrategies::None;
    if (unit->MovementController) unit->MovementController->AddMovementBlocker(&act);
    act.Play(1);
    constexpr int columns = 26, rows = 12;
    constexpr float giant = 2;
    // Tall units get coarser letters, so that the same 26 columns cover 416 pixels instead of 208.
    const int width = unit->HealthController->TopObjectsOffset().Y > giant ? 16 : 8;
    // Measured before the action, since a killed unit may be gone afterwards. At 8 pixels a letter
    // the picture begins 104 pixels to the left of the feet and 32 below them.
    const Vec2 feet = CrowdView::OnScreen(*unit->Owner());
    action(*unit);
    act.Play(seconds);
    return Sketch::OfScreen(feet - Vec2{columns / 2.0f, 4} * static_cast<float>(width), columns, rows, width,
                            Background());
}

// In the middle of a blow.
Sketch InAFight(const std::string& kind) {
    Act act;
    act.EnterDummy("", false, {0.5f, 0});
    const auto unit = act.Enter("", kind, true, {-0.8f, 0});
    // Waits at most 20 steps, two seconds in all, for a skill to begin, and stops early if the
    // unit has gone. The 0.2 seconds after it bring the picture into the middle of the blow.
    for (int i = 0; i < 20 && unit && !unit->AIModule->HasActiveSkill(); ++i) act.Play(0.1);
    act.Play(0.2);
    constexpr int columns = 26, rows = 12, width = 12;
    const Vec2 middle = Vec2::Of(CameraManager2D::Instance()->Cam()->WorldToScreen({0, 0, 0}));
    return Sketch::OfScreen(middle - Vec2{columns / 2.0f, 4} * static_cast<float>(width), columns, rows,
                            width, Background());
}

void Nothing(TroopController&) {}
void Hurt(TroopController& unit) {
    unit.HealthController->DamageThis(0.7 * unit.HealthController->MaxHealth());
}
void Kill(TroopController& unit) { unit.HealthController->KillThis(); }

std::string TellConditions() {
    // The pictures are drawn in rows of four and the inner loop doesn't check for the end, so the
    // number of entries must stay a multiple of four.
    const std::vector<std::pair<const char*, std::function<void(TroopController&)>>> conditions{
        {"a beast", [](TroopController& unit) { unit.ActivateBeastMode(); }},
        {"with a star", [](TroopController& unit) { unit.EatStar(5, 1, 1, 1); }},
        {"full of meat", [](TroopController& unit) { unit.EatMeat(1, 0); }},
        {"frozen", [](TroopController& unit) { unit.FreezeThis(5); }},
        {"stunned", [](TroopController& unit) { unit.StunThis(5); }},
        {"possessed",
         [](TroopController& unit) { unit.AddStatus(std::make_shared<PossessionStatus>(false, 5.0f)); }},
        {"invulnerable",
         [](TroopController& unit) { unit.AddStatus(std::make_shared<InvulnerableStatus>(5.0f)); }},
        {"healed",
         [](TroopController& unit) {
             // Healing needs a wound first: of 100 health, 70 are taken and 30 given back.
             Hurt(unit);
             unit.HealthController->HealThis(0.3 * unit.HealthController->MaxHealth(), true, true);
         }},
    };
    std::string text;
    for (std::size_t i = 0; i < conditions.size(); i += 4) {
        Sketch strip;
        std::string names;
        for (std::size_t j = i; j < i + 4; ++j) {
            // One more than the 26 columns of a picture, so that the names keep step with the
            // pictures below them.
            names += fmt::format("{:27}", conditions[j].first);
            strip.Add(After("Caveman", true, 0.6, conditions[j].second));
        }
        // Cuts off the spaces with which the last name was padded.
        text += names.substr(0, names.find_last_not_of(' ') + 1) + "\n" + strip.ToText();
    }
    return text;
}

// From one end to the other, and from so far below to so far above its middle.
Sketch SketchField(int below, int above) {
    constexpr int columns = 45, width = 16;
    // The picture is centred on the origin of the world and 45 times 16, or 720, pixels wide. A
    // row is twice as high as a letter is wide, so 3 rows below put the corner 96 pixels under the
    // middle.
    const Vec2 middle = Vec2::Of(CameraManager2D::Instance()->Cam()->WorldToScreen({0, 0, 0}));
    const Vec2 corner =
        middle - Vec2{columns / 2.0f, 2.0f * static_cast<float>(below)} * static_cast<float>(width);
    return Sketch::OfScreen(corner, columns, below + above, width, Background());
}

// Nobody hides the boss.
std::string TellCrowd() {
    Act act;
    // Three allies a little below and three enemies a little above the line on which the boss
    // stands, close enough to overlap with it.
    for (const float x : {0.2f, 0.8f, 1.4f}) {
        act.EnterDummy("", true, {x, -0.2f});
        act.EnterDummy("", false, {x, 0.3f});
    }
    act.EnterDummy("", false, {1, 0}, 0, "WolfBoss");
    act.Play(2);
    return SketchField(3, 8).ToText();
}

std::string TellHealing() {
    Act act;
    for (const float x : {-2.0f, -1.6f, -0.5f, 1.0f, 2.5f}) {
        const auto unit = act.EnterDummy("", true, {x, 0}, 0.5);
        // Time passes between the healings, so the picture catches their effects at different
        // ages: the first is 0.4 seconds older than the last.
        act.Play(0.1);
        unit->HealthController->HealThis(40, true, true);
    }
    return SketchField(2, 6).ToText();
}

// As a merged gear releases it.
std::string TellSpell(const std::string& path) {
    Act act;
    for (const float x : {-1.5f, 0.5f, 2.5f}) act.EnterDummy("", false, {x, 0});
    act.Play(1);
    // Both releases share one caster and count as parts 0 and 1 of a total of 2, one step apart.
    const auto caster = std::make_shared<SpellCaster>(0.0f);
    for (int i = 0; i < 2; ++i)
        ReleaseSpell({.Template = Assets::Load<SceneObject>(path),
                      .Position = {static_cast<float>(i), 3, 0},
                      .Power = 100,
                      .Size = 1.5f,
                      .Caster = caster,
                      .Index = i,
                      .Total = 2});
    Sketch strip;
    // The times add up, so the pictures show the spell 0.5 and 1.2 seconds after its release.
    for (const double seconds : {0.5, 0.7}) {
        act.Play(seconds);
        strip.Add(SketchField(4, 10));
    }
    return strip.ToText();
}

std::string TellField(const std::string& path) {
    const auto container = ChapterSetupController::Instance()->EnvironmentThemeContainer();
    const auto field = Instantiate(Assets::Load<SceneObject>(path), container);
    field->GetComponent<EnvironmentThemeView>()->SetCamera(CameraManager2D::Instance()->Cam());
    // Lets the field run for a while before it is drawn, so that whatever moves in it has begun.
    for (int i = 0; i < 60; ++i) Engine::Step(Hand::Frame);
    const Sketch sketch = SketchField(16, 8);
    // Removed at once, so that it doesn't show in the picture of the next field.
    DestroyNow(field);
    return sketch.ToText();
}

}  // namespace

std::string TellLooks() {
    std::vector<std::string> names;
    // Kinds without a controller can't enter the battlefield and are left out.
    for (const auto& kind : Assets::LoadAll<ScriptableTroop>("battle/troops"))
        if (kind->troopController) names.push_back(kind->Asset::Name());
    Act::OpenBattlefield();
    Scenes::FindFirst<BattleTrial>()->Owner()->SetActive(false);  // its words
    Scenes::FindFirst<ArmiesView>()->Owner()->SetActive(false);
    ChapterSetupController::Instance()->EnvironmentThemeContainer()->Children().front()->SetActive(false);
    std::string text = TellConditions() + "a crowd around a boss\n" + TellCrowd() +
                       "a crowd that is healed\n" + TellHealing();
    for (const std::string& name : names) {
        // Four pictures side by side: an untouched ally, an enemy that was just hurt, one that was
        // just killed, and an ally in a fight.
        Sketch strip;
        strip.Add(After(name, true, 0, Nothing));
        strip.Add(After(name, false, 0.5, Hurt));
        strip.Add(After(name, false, 0.4, Kill));
        strip.Add(InAFight(name));
        text += name + "\n" + strip.ToText();
    }
    // The title is what follows the last slash of the path.
    for (const std::string& path : Assets::List("battle/spells"))
        text += path.substr(path.rfind('/') + 1) + "\n" + TellSpell(path);
    CameraManager2D::Instance()->SpreadLanes(1, 0);
    for (const char* name : {"Meadow", "Desert", "Frost"})
        text += fmt::format("{}\n{}", name, TellField(fmt::format("campaign/backdrops/{}", name)));
    return text;
}

}  // namespace ombrik
