/*
 * Checks the stat numbers worked out for a gear and the widgets that put stats and skills on
 * screen. The first two tests make gears through the item service and hold the calculator's
 * numbers against the gear's own data. The other two build small object trees from JSON, in which
 * a component names the children it writes to, and then read back the texts and active flags. A
 * stat view is given its stat with Initialize before its values, and the same view is used for
 * several stats in a row.
 */
#include "battlefield/stats/StatView.h"

#include "battlefield/stats/SkillView.h"
#include "battlefield/stats/StatCalculator.h"
#include "common/names/ItemNames.h"
#include "framework/popups/Popup.h"
#include "items/ItemService.h"
#include "items/balancing/DataProvider.h"
#include "items/gears/Gear.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "tests/Content.h"
#include "tests/Game.h"

namespace ombrik {
namespace {

using StatViewTest = GameTest;

TEST_F(StatViewTest, ShowsTheNumbersThatAGearHas) {
    const auto gear = GetItemService()->Get<ScriptableGear>(ItemNames::GearCaveman)->AsGear(1, 1);
    const auto stats = StatCalculator::GetStats(*gear->Data, 100);
    // The rate is the reciprocal of the requirement: a requirement of 4 would show as 0.25.
    EXPECT_NEAR(stats[StatNames::SPAWN_RATE].Value(), 1 / gear->ProductionRequirement(), 0.001);
    EXPECT_GT(stats[StatNames::HEALTH].Value(), 0);
    EXPECT_FALSE(stats.HasStat(StatNames::HEALING));
}

TEST_F(StatViewTest, TellsTheDamageOfABlowFromThatOfAFireThatGoesOn) {
    // The first element spells out std::pair because the list's type is deduced from it; the bare
    // braces are then converted to that type.
    for (const auto& [id, isPerSecond] : {std::pair(ItemNames::GearFire, false),
                                          {ItemNames::GearEmber, false},
                                          {ItemNames::GearTorch, true}}) {
        const auto gear = GetItemService()->Get<ScriptableGear>(id)->AsGear(1, 1);
        const double blow = GetDataProvider()->Gears().GetDamage(id, 100),
                     shown = StatCalculator::GetStats(*gear->Data, 100)[StatNames::DAMAGE].Value();
        EXPECT_EQ(StatCalculator::IsPerSecond(*gear->Data, StatNames::DAMAGE), isPerSecond);
        // Exact comparison is meant: the damage of a single blow must come through unchanged,
        // while damage per second must come out as another number.
        EXPECT_EQ(shown == blow, !isPerSecond) << NameOf(id);
        EXPECT_FALSE(StatCalculator::IsPerSecond(*gear->Data, StatNames::SPAWN_RATE)) << "only on a board";
    }
}

TEST_F(StatViewTest, WritesValuesAndWhatChangesThem) {
    // The names in the StatView fields must match the children's names, which the lookups below
    // use too.
    const auto view =
        MakeObject(R"({"StatView": {"valueTxt": "Value", "modifierTxt": "Modifier", "nameTxt": "Name"},
        "children": [{"name": "Value", "Text": {}}, {"name": "Modifier", "Text": {}}, {"name": "Name", "Text": {}}]})");
    const auto stat = view->GetComponent<StatView>();
    const auto text = [&](const char* name) { return view->Find(name)->GetComponent<Text>()->GetText(); };
    const auto holds = [&](const char* part) { return text("Modifier").find(part) != std::string::npos; };

    stat->Initialize(StatNames::CRIT_CHANCE);
    // The first number is the value and the second its change, both as fractions: 0.25 reads 25%
    // and 0.05 reads +5%.
    stat->SetValues(0.25, 0.05);
    EXPECT_EQ(text("Name"), "Critical chance");
    EXPECT_EQ(text("Value"), "25%");
    EXPECT_TRUE(holds("+5%")) << text("Modifier");

    stat->Initialize(StatNames::DAMAGE);
    // The second decimal is cut off, not rounded: 1550 is 1.55 thousand and shows as 1.5K, not
    // 1.6K.
    stat->SetValue(1550);
    EXPECT_EQ(text("Value"), "1.5K");
    // The flag marks the stat as one per second, which adds "/s" to the value.
    stat->Initialize(StatNames::DAMAGE, true);
    stat->SetValue(12);
    EXPECT_EQ(text("Value"), "12/s");
    stat->Initialize(StatNames::DAMAGE);
    stat->SetModifier(StatModifier(0.15, StatModType::PercentAdd));
    EXPECT_TRUE(holds("+15%")) << text("Modifier");
    // A modifier of zero must empty the text left by the one before, not write "+0%".
    stat->SetModifier(StatModifier(0));
    EXPECT_EQ(text("Modifier"), "");

    stat->Initialize(StatNames::DAMAGE, true);
    stat->SetValue(40);
    EXPECT_EQ(text("Value"), "40/s");
}

TEST_F(StatViewTest, ExplainsASkillUntilTheNextTap) {
    // The toggle sits on the parent and refers to both children by name; the view in turn refers
    // to its own icon and name.
    const auto object = MakeObject(R"({"SkillViewToggle": {"view": "View", "button": "Button"}, "children": [
        {"name": "Button", "Image": {}, "Button": {}},
        {"name": "View", "SkillView": {"icon": "Icon", "name": "Name"}, "children": [
            {"name": "Icon", "Image": {}}, {"name": "Name", "Text": {}}]}]})");
    const auto view = object->Find("View");
    const auto toggle = object->GetComponent<SkillViewToggle>();
    // No icon is given, so the icon's object must be switched off. The title joins the translated
    // key with the description type.
    toggle->Initialize({.DescriptionType = DescriptionType::Active, .NameKey = "l_statDamage"});
    EXPECT_EQ(view->Find("Name")->GetComponent<Text>()->GetText(), "Damage (Active)");
    EXPECT_FALSE(view->Find("Icon")->IsActive());
    EXPECT_FALSE(view->IsActive());
    // Raising the event stands for a tap, so no pointer input is needed.
    object->Find("Button")->GetComponent<Button>()->Clicked.Raise();
    EXPECT_TRUE(view->IsActive());
    // The tap also brings up an EmptyPopup, perhaps some frames later. Closing that popup is what
    // hides the view again.
    StepUntil([] { return bool(Popup::TryGetActive<EmptyPopup>()); });
    Popup::TryGetActive<EmptyPopup>()->Close();
    EXPECT_TRUE(StepUntil([&] { return !view->IsActive(); }));
}

}  // namespace
}  // namespace ombrik
