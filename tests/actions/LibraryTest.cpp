/*
 * Runs the building blocks of skills, written as JSON, on a tiny battlefield and compares what
 * they leave behind with expected values. The nodes read and write the blackboard of one unit, and
 * the tests fill and inspect the same blackboard. Later tests look at the library as a whole:
 * every kind of action, condition, trigger and position tracker must have been used by some test
 * or battle, and nodes without values must complain properly. These checks depend on what ran
 * before them, so the order of the tests matters. Targetings and trajectories are instead searched
 * for by name in files.
 */
#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>
#include <iterator>
#include <regex>
#include <set>

#include "battlefield/actions/blackboard/ParameterForms.h"
#include "battlefield/actions/conditions/Condition.h"
#include "battlefield/actions/runtime/ActionSequenceRunner.h"
#include "battlefield/actions/runtime/ParametersEntity.h"
#include "battlefield/actions/skills/Skill.h"
#include "battlefield/actions/triggers/Trigger.h"
#include "battlefield/projectiles/PositionTracker.h"
#include "battlefield/projectiles/Trajectory.h"
#include "battlefield/targeting/ITargeting.h"
#include "battlefield/units/TroopHelper.h"
#include "battlefield/units/TroopStatsModule.h"
#include "common/names/ItemNames.h"
#include "framework/sequences/SequenceService.h"
#include "items/balancing/DataProvider.h"
#include "platform/content/Assets.h"
#include "platform/data/Format.h"
#include "platform/data/JsonReader.h"
#include "platform/motion/Animator.h"
#include "platform/motion/Particles.h"
#include "tests/Battle.h"
#include "tests/Content.h"

namespace ombrik {
namespace {

// A battlefield with an ally "me" at 0 and an enemy "foe" at 2. Value() returns what the actions have written
// to a key as a text.
class SmallKindsTest : public BattlefieldTest {
protected:
    // me and foe are members with initializers, so both stand on the battlefield before this body
    // runs. Keys that are not set here, such as "noFoe" and "nothing", serve the tests as missing
    // values.
    SmallKindsTest() {
        Set("me", me);
        Set("foe", foe);
        const auto both = std::make_shared<TroopHelper::Troops>(TroopHelper::Troops{me, foe});
        Blackboard().SetParameter(TroopListParameter("both"), both);
        Blackboard().SetParameter(DoubleArrayParameter("doubles"), {1.5, 2.5});
        Blackboard().SetParameter(IntArrayParameter("ints"), {7, 8});
        Blackboard().SetParameter(GameObjectParameter("thing"), foe->Owner());
        Blackboard().SetParameter(DoubleParameter("doubleHalf"), 0.5);
    }
    // Context() hands this same container to the nodes, which is how Value() sees what they have
    // written.
    ParametersContainer& Blackboard() { return *me->AIModule->Parameters; }
    void Set(const char* key, const Ref<TroopController>& troop) {
        Blackboard().SetParameter(TroopParameter(key), troop);
    }
    LiveContext Context() {
        return {{me->AIModule.get(), me, me->StatsModule.get()}, me->AIModule->Parameters};
    }
    // Takes the members of a skill without the outer braces. Unknown members are refused, so a
    // misspelt name in the text of a test fails instead of being passed over.
    static SkillData Read(const std::string& members) {
        SkillData skill;
        JsonReader({.RefuseUnknown = true, .Authored = true}).Read(skill, Json::Parse("{" + members + "}"));
        return skill;
    }
    // Runs a JSON list of actions with me as the acting unit. Just one frame passes afterwards, so
    // a test must wait longer itself if something needs more time.
    void Do(const std::string& actions) {
        const auto list = Read(R"("actions": )" + actions).Actions;
        ombrik::Run(std::make_shared<ActionSequenceRunner>(list, Context(), "test"));
        Wait(Frame);
    }
    // The key also picks the type: "int" is read as an integer, "place" as a vector of which X
    // counts, and a key that matches none of the names as a list of troops, where a missing list
    // counts as 0. An output in a new case must therefore have one of these names.
    std::string Value(const std::string& key) {
        const ParametersContainer& values = Blackboard();
        if (key == "int") return Format("{0}", values.GetParameter(IntParameter(key)));
        if (key == "float") return Format("{0:0.##}", values.GetParameter(FloatParameter(key)));
        if (key == "double") return Format("{0:0.##}", values.GetParameter(DoubleParameter(key)));
        if (key == "bool") return values.GetParameter(BoolParameter(key)) ? "yes" : "no";
        if (key == "place") return Format("{0:0.##}", values.GetParameter(Vector3Parameter(key)).X);
        if (key == "troop") return values.GetParameter(TroopParameter(key)) == foe ? "foe" : "somebody else";
        const auto troops = values.GetParameter(TroopListParameter(key));
        return Format("{0}", troops ? troops->size() : 0);
    }

    const Ref<TroopController> me = ReleaseDummy(true, {0, 0, 0}), foe = ReleaseDummy(false, {2, 0, 0});
};

TEST_F(SmallKindsTest, ComputeAndLookUp) {
    // The rows share one blackboard and build on each other, so their order matters. 2.5 is added
    // to an empty "double", becomes 2 as an integer, and this 2 travels on to "float" and back to
    // "double". Later, FloatToDoubleAction reads the 0.5 that DoubleToFloatAction has left in
    // "float". GetRandomInt from 4 to 5 must give 4, because the upper bound is excluded.
    // ClearList empties the copy made from "both", and the check after the loop shows that the
    // source still has its 2 units.
    const struct {
        const char *Action, *Output, *Value;
    } cases[] = {
        {R"({"ActionGroup": {"actions": [{"BoolOperation": {"operation": "SET", "modifierInput": true, "valueOutput": "bool"}}]}})",
         "bool", "yes"},
        {R"({"DoubleOperation": {"operation": "ADDITION", "modifierInput": 2.5, "valueOutput": "double"}})",
         "double", "2.5"},
        {R"({"DoubleToIntAction": {"input": "double", "output": "int"}})", "int", "2"},
        {R"({"IntToFloatAction": {"input": "int", "output": "float"}})", "float", "2"},
        {R"({"IntToDoubleAction": {"input": "int", "output": "double"}})", "double", "2"},
        {R"({"DoubleToFloatAction": {"input": "doubleHalf", "output": "float"}})", "float", "0.5"},
        {R"({"DoubleExtractArrayElement": {"arrayInput": "doubles", "elementIndexInput": 1, "elementOutput": "double"}})",
         "double", "2.5"},
        {R"({"IntExtractArrayElement": {"arrayInput": "ints", "elementIndexInput": 0, "elementOutput": "int"}})",
         "int", "7"},
        {R"({"GetRandomInt": {"min": 4, "max": 5, "randomOutput": "int"}})", "int", "4"},
        {R"({"ScaleVector3": {"position": [1, 2, 3], "scale": 3, "scaledPositionOutput": "place"}})", "place",
         "3"},
        {R"({"GetSpawnPosition": {"ally": false, "positionOutput": "place"}})", "place", ""},
        {R"({"GameObjectToPosition": {"gameObjectInput": "thing", "positionOutput": "place"}})", "place",
         "2"},
        {R"({"TroopOperation": {"modifierInput": "foe", "valueOutput": "troop"}})", "troop", "foe"},
        {R"({"CopyTargets": {"targetInput": "foe", "targetOutput": ["troops"]}})", "troops", "1"},
        {R"({"TroopListOperation": {"modifierInput": "both", "valueOutput": "troops"}})", "troops", "2"},
        {R"({"GetListCount": {"targetList": "both", "countOutput": "int"}})", "int", "2"},
        {R"({"ClearList": "troops"})", "troops", "0"},
        {R"({"FloatToDoubleAction": {"input": "float", "output": "double"}})", "double", "0.5"},
        {R"({"GetKillDistance": {"target": "foe", "xOffset": -1000, "distanceOutput": "float"}})", "float",
         "0"},
    };
    // In the last row, the offset of -1000 would push the distance below zero; 0 is the least that
    // may come out.
    for (const auto& [action, output, value] : cases) {
        Do(std::string("[") + action + "]");
        // An empty text marks the spawn position, for which no exact value is expected, just an X
        // above 5.
        if (*value)
            EXPECT_EQ(Value(output), value) << action;
        else
            EXPECT_GT(Blackboard().GetParameter(Vector3Parameter(output)).X, 5) << action;
    }
    // The copy is a list of its own.
    EXPECT_EQ(Blackboard().GetParameter(TroopListParameter("both"))->size(), 2u);
}

// The chance of a perk stands only in the table that its text shows, too.
TEST_F(SmallKindsTest, DoWhatAPerkPromisesAsOftenAsItsTableSays) {
    for (int hit = 0; hit < 200; ++hit) {
        // The first node adds 1 whenever its chance comes up. The second names a value under which
        // nothing may happen: a single execution would add 1000 and exceed the tolerance by far.
        Do(R"([{"PerkChance": {"perk": "Perk_StunAll", "value": "Percent1", "actions": [
                {"DoubleOperation": {"operation": "ADDITION", "modifierInput": 1, "valueOutput": "double"}}]}},
               {"PerkChance": {"perk": "Perk_StunAll", "value": "Percent9", "actions": [
                {"DoubleOperation": {"operation": "ADDITION", "modifierInput": 1000, "valueOutput": "double"}}]}}])");
    }
    const double percent = GetDataProvider()->Perks().GetNumber(ItemNames::Perk_StunAll, "Percent1");
    // A chance of p percent gives 2p hits in 200 runs on average, so 15 percent would give about
    // 30. The count scatters with a standard deviation of at most about 7, so a margin of 20
    // leaves room for bad luck.
    EXPECT_NEAR(Blackboard().GetParameter(DoubleParameter("double")), 2 * percent, 20);
}

// Gives a tracker of any kind a named member, so that the JSON reader can choose and fill the
// right type behind the pointer.
struct TrackerHolder {
    DESCRIBED_RECORD(TrackerHolder)
    std::shared_ptr<const IPositionTrackerData> Tracker;
};
DESCRIBE(TrackerHolder, Tracker)

TEST_F(SmallKindsTest, TrackPlaces) {
    // The expected X values follow from the scene: foe at 2 plus an offset of 1 is 3. "noFoe" is
    // not set, so the second tracker falls back to the place "there" at 4. The fourth starts at 1
    // and goes 2 along the X axis, which gives 3. A wiggle of 0 must leave the place of the inner
    // tracker as it is.
    const std::pair<const char*, float> cases[] = {
        {R"({"TargetPosition": {"troop": "foe", "offset": [1, 0, 0]}})", 3},
        {R"({"TargetOrVector3Position": {"troop": "noFoe", "position": "there"}})", 4},
        {R"({"WorldSpawnPosition": {"spawnPosition": [5, 0, 0]}})", 5},
        {R"({"DistancePosition": {"from": [1, 0, 0], "direction": [1, 0, 0], "distance": 2}})", 3},
        {R"({"WigglePosition": {"wiggle": 0, "tracker": {"WorldSpawnPosition": {"spawnPosition": "$there"}}}})",
         4},
    };
    // Two of the texts above refer to this key, one of them as "$there", so it has to be set
    // before their trackers are used.
    Blackboard().SetParameter(Vector3Parameter("there"), {4, 0, 0});
    for (const auto& [tracker, x] : cases) {
        TrackerHolder holder;
        JsonReader({.RefuseUnknown = true, .Authored = true})
            .Read(holder, Json::Parse(std::string(R"({"tracker": )") + tracker + "}"));
        EXPECT_EQ(holder.Tracker->Create(Context())->GetPosition().X, x) << tracker;
    }
}

TEST_F(SmallKindsTest, MoveAndMakeThings) {
    // This action belongs to the entity and not to the list that Do() runs. An "int" of 1 further
    // down therefore shows that an entity has run its own actions and has written to the
    // blackboard of me.
    const auto entity = MakeObject(R"({"name": "Entity", "ActionExecutorEntity": {"actionsData": [
        {"IntOperation": {"modifierInput": 1, "valueOutput": "int"}}]}})");
    Blackboard().SetParameter(EntityParameter("template"), entity->GetComponent<ParametersEntity>());
    Do(R"([{"CreateEntity": {"entityPrefab": "$template", "entityOutput": "entity", "entityGameObjectOutput": "made"}},
           {"RefreshEntity": "entity"}, {"WaitUntil": "AlwaysTrue"}, {"Teleport": "foe"}, {"SetMovement": {"blockMovement": true}},
           {"RefreshTarget": "me"}])");
    Wait(0.1);
    EXPECT_EQ(Value("int"), "1");
    // me started at 0, and Teleport has taken it to foe, who stands at 2.
    EXPECT_EQ(me->Owner()->Position().X, 2);
    // This reference does not keep the object alive: after DestroyAction the same variable tests
    // as false.
    const auto made = Blackboard().GetParameter(GameObjectParameter("made"));
    EXPECT_TRUE(made);
    Do(R"([{"DestroyAction": {"gameObjectInput": "made"}}])");
    EXPECT_FALSE(made);

    const auto barrage =
        Instantiate(Assets::Load<SceneObject>("battle/effects/Barrage"), foe->Owner()->Position());
    Blackboard().SetParameter(GameObjectParameter("barrage"), barrage);
    // The barrage stands at the place of foe, at X = 2, so a radius of 0.5 has to move its first
    // arrow to 1.5.
    Do(R"([{"SendRadiusToArrowBarrage": {"gameObjectInput": "barrage", "radiusInput": 0.5}}])");
    EXPECT_NEAR(barrage->Child(1)->Position().X, foe->Owner()->Position().X - 0.5f, 1e-4);  // the first arrow

    const auto sparks = MakeObject(R"({"ParticleSystem": {}})")->GetComponent<ParticleSystem>();
    // Stopped first, so that the system plays at the end because of the action and not because it
    // has been playing since its creation.
    sparks->Stop();
    Blackboard().SetParameter(ParticleSystemParameter("sparks"), sparks);
    Do(R"([{"ParticleSystem": {"particleSystemInput": "sparks"}}])");
    EXPECT_TRUE(sparks->IsPlaying());
}

TEST_F(SmallKindsTest, AskAboutUnits) {
    // The units stand 2 apart, which is more than 1, and "doubleHalf" holds 0.5, which is less
    // than 1. The key "nothing" has no value, and comparing it must give false rather than fail.
    const std::pair<const char*, bool> cases[] = {
        {R"({"IsTargetAlive": "foe"})", true},
        {R"({"IsTargetABoss": "foe"})", false},
        {R"({"IsTargetOfFaction": {"target": "foe", "faction": 5}})", false},
        {R"({"IsTargetAStructure": "foe"})", false},
        {R"({"ListContainsTarget": {"list": "both", "target": "foe"}})", true},
        {R"({"TroopParameterComparison": {"comparisonOperator": "EQUAL", "parameter": "me", "value": "foe"}})",
         false},
        {R"({"DoubleParameterComparison": {"comparisonOperator": "INFERIOR", "parameter": "doubleHalf", "value": 1}})",
         true},
        {R"({"FloatParameterComparison": {"comparisonOperator": "SUPERIOR", "parameter": "nothing", "value": 1}})",
         false},
        {R"({"TimeComparison": {"comparisonOperator": "SUPERIOR", "valueComparedToTime": 1000}})", false},
        {R"({"DistanceComparison": {"comparisonOperator": "SUPERIOR", "toCompare": 1, "targetA": "me", "targetB": "foe"}})",
         true},
    };
    for (const auto& [condition, isTrue] : cases) {
        const auto data = Read(std::string(R"("condition": )") + condition).Condition;
        EXPECT_EQ(data->Create(Context())->CheckOnce(), isTrue) << condition;
    }
}

TEST_F(SmallKindsTest, ReactToUnits) {
    // The foe needs a wound, or the healing below would have nothing to restore. Healing must not
    // count as damage, so "int" stays 0 until the next blow.
    foe->HealthController->DamageThis(10);
    // Either trigger of the group can start the actions, but the limit of 1 holds for the group as
    // a whole. Once the blow below has raised "int" to 1, this listener is spent, and later damage
    // in this test adds nothing through it.
    Do(R"([{"ActionsOnTrigger": {"trigger": {"TriggerGroup": {"triggers": [{"TargetTroopsTakeDamageTrigger": "foe"},
            {"TargetTroopSpawnsTrigger": {"troopSide": "ENEMY", "troopOutput": "troop"}}]}},
        "maxNumberOfExecutions": 1, "actions": [{"IntOperation": {"operation": "ADDITION", "modifierInput": 1, "valueOutput": "int"}}]}}])");
    foe->HealthController->HealThis(5, false, false);
    Wait(0.1);
    EXPECT_EQ(Value("int"), "0");
    foe->HealthController->DamageThis(10);
    Wait(0.1);
    EXPECT_EQ(Value("int"), "1");

    // This trigger also fires for units that are there already. That may be its last execution, before it is
    // completely set up.
    Do(R"([{"ActionsOnTrigger": {"trigger": {"TriggerGroup": {"triggers": [
            {"TargetTroopSpawnsTrigger": {"troopSide": "BOTH", "applyOnAlreadySpawnedTroops": true}},
            {"TargetTroopsTakeDamageTrigger": "foe"}]}},
        "maxNumberOfExecutions": 1, "actions": [{"IntOperation": {"operation": "ADDITION", "modifierInput": 1, "valueOutput": "int"}}]}}])");
    foe->HealthController->DamageThis(10);
    ReleaseDummy(false, {3, 0, 0});
    // This is the 1 from before plus 1 for a unit that was already there. The other unit, the blow
    // and the new dummy add nothing, because the limit was used up during the setup.
    EXPECT_EQ(Value("int"), "2");

    // The reaction to damage is itself an attack on foe, so it sets itself off again and again.
    // The huge health keeps foe alive until the chain is broken off with a logged error.
    foe->HealthController->Initialize(1e9);
    Do(R"([{"ActionsOnTrigger": {"trigger": {"TargetTroopsTakeDamageTrigger": "foe"}, "actions": [{"Attack": {"targetInput": "foe"}}]}}])");
    foe->HealthController->DamageThis(10);
    EXPECT_TRUE(foe->IsAlive());
    EXPECT_TRUE(log.Contains(LogLevel::Error, "without end"));

    // "Audio" is a bare text, the short form of a node without members. The cooldown "Nonsense"
    // has to be reported by name, and the actions before it must have worked all the same.
    Do(R"([{"SetReflectiveDamage": {"targets": "foe", "amount": 1}}, {"AnimatorSetSpeed": 2}, "Audio",
        {"ForceDirection": {"targets": "me", "side": "ALLY"}}, {"StopForcedMovement": {"targets": "me"}},
        {"MoveGameObject": {"gameObject": "thing", "position": [3, 0, 0]}}, {"SkillCooldown": "Nonsense"}])");
    EXPECT_EQ(me->Animator()->Speed(), 2);
    EXPECT_EQ(foe->Owner()->Position().X, 3);
    EXPECT_TRUE(log.Contains(LogLevel::Error, "Nonsense"));
    // Measured after SetReflectiveDamage has been applied to foe. The attack that follows is made
    // by me, so its own loss of health comes from the reflected damage.
    const double health = me->HealthController->Health();
    Do(R"([{"Attack": {"targetInput": "foe"}}])");
    EXPECT_LT(me->HealthController->Health(), health);
}

// Lets all units fight each other, with all spells, and adds what the tests above have run.
TEST_F(SmallKindsTest, HoldNothingThatNobodyRuns) {
    const auto& tests = *testing::UnitTest::GetInstance();
    // The record of used kinds grows over the whole run of the program. With a filter, kinds would
    // seem unused although a test that was left out covers them.
    if (tests.test_to_run_count() < tests.total_test_count()) GTEST_SKIP() << "Only all tests run all kinds.";
    std::string army, spells;
    // Builds a text such as "1 Caveman, 1 Viking" with one unit of each troop. The same text later
    // serves for both sides.
    for (const auto& troop : Assets::LoadAll<ScriptableTroop>("battle/troops"))
        army += (army.empty() ? "1 " : ", 1 ") + troop->Asset::Name();
    // The part after the last slash names the spell. Without a slash, rfind() gives npos, and npos
    // + 1 is 0, so the whole path is taken.
    for (const std::string& path : Assets::List("battle/spells"))
        spells += (spells.empty() ? "" : ", ") + path.substr(path.rfind('/') + 1) + " 5";
    // A function rather than a list, because the loop below asks again before each battle and
    // stops as soon as nothing is left.
    const auto unused = [] {
        std::vector<std::string> names;
        for (const Type* base : {&IActionData::StaticType(), &IConditionData::StaticType(),
                                 &ITriggerData::StaticType(), &IPositionTrackerData::StaticType()}) {
            for (const Type* kind : Type::DerivedFrom(*base)) {
                if (std::ranges::find(KindInUse::All(), kind) == KindInUse::All().end() &&
                    kind->Name() != std::string_view("AddOneData"))  // this one belongs to another test
                    names.push_back(kind->Name());
            }
        }
        return names;
    };
    const std::string battle = army + " | " + army;
    // The spells and the ability belong to the first battle alone; later seeds repeat the plain
    // fight.
    const std::string first = battle + "; " + spells + ", AbilityDamageIncreaseLeftRight:1";
    // Some units don't live long enough in each battle, least of all under spells.
    for (int seed = 1; seed <= 20 && !unused().empty(); ++seed) {
        // Each battle starts with a reset engine, and the trial is prepared before the scene that
        // plays it is loaded. The limit on frames ends a battle that reaches no outcome. me and
        // foe of the fixture are not touched from here on.
        Engine::Reset();
        BattleTrial::Prepare({BattleText::Parse(seed == 1 ? first : battle), seed, 60});
        Scenes::Load("Battle");
        for (int frame = 0; frame < 70 * 60 && BattleTrial::Outcome().empty(); ++frame) Engine::Step(Frame);
    }
    EXPECT_THAT(unused(), testing::IsEmpty());
}

// A node without its values must report what is missing, when it is read or when it runs. This test stands
// behind the one above, because it runs all nodes.
TEST_F(SmallKindsTest, MissNothingWithoutSayingSo) {
    // Conditions, triggers and targetings do not run by themselves, so each family is wrapped in
    // an action that uses it.
    const std::pair<const Type&, const char*> families[] = {
        {IActionData::StaticType(), R"([{"{0}": {}}])"},
        {IConditionData::StaticType(), R"([{"WaitUntil": {"condition": {"{0}": {}}}}])"},
        {ITriggerData::StaticType(), R"([{"ActionsOnTrigger": {"trigger": {"{0}": {}}}}])"},
        {ITargeting::StaticType(), R"([{"TargetingAction": {"targeting": {"{0}": {}}}}])"}};
    for (const auto& [base, actions] : families) {
        for (const Type* kind : Type::DerivedFrom(base)) {
            std::string text = actions;
            // A plain replacement, because the other braces in the text belong to the JSON.
            text.replace(text.find("{0}"), 3, kind->Name());
            // A node may refuse to be read without its values, but its message must then say that
            // a quoted member is missing. Nodes that accept the empty braces are run as well, and
            // any other exception fails the test.
            try {
                Do(text);
            } catch (const JsonError& error) {
                EXPECT_THAT(error.what(), testing::HasSubstr("\" is missing")) << text;
            }
        }
    }
}

// All words in quotes in the files of a folder.
void CollectWords(const std::filesystem::path& folder, std::set<std::string>& words) {
    // Accepts letters and digits alone, so a name with an underscore or a space is not collected.
    // It is static because building a regex is slow and the function runs once for each folder.
    static const std::regex word("\"([A-Za-z0-9]+)\"");
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        if (entry.path().extension() != ".json" && entry.path().extension() != ".cpp") continue;
        std::ifstream file(entry.path());
        const std::string text(std::istreambuf_iterator<char>(file), {});
        // The iterators point into text, which must stay alive and unchanged during the loop.
        // Group 1 is the word without its quotes.
        for (std::sregex_iterator match(text.begin(), text.end(), word), end; match != end; ++match)
            words.insert((*match)[1]);
    }
}

// Content may use a shorter name than that of the type. For a type FooActionData, each of the
// words "FooActionData", "FooAction" and "Foo" counts as a use; the empty ending stands for the
// full name.
bool IsNamed(const std::string& name, const std::set<std::string>& words) {
    for (const std::string_view ending : {"", "Data", "ActionData"}) {
        if (name.ends_with(ending) && words.contains(name.substr(0, name.size() - ending.size())))
            return true;
    }
    return false;
}

// These kinds of nodes leave no trace when they run: targetings and trajectories. So this looks for their
// names in content and tests.
TEST(LibraryTest, HoldsNoNodeThatNeitherContentNorATestUses) {
    std::set<std::string> words;
    CollectWords(Assets::Folder(), words);
    // The tests are read as source files from a folder beside the assets, so the source tree must
    // be there when this runs.
    CollectWords(Assets::Folder() + "/../tests", words);
    std::vector<std::string> unused;
    for (const Type* base : {&ITargeting::StaticType(), &ATrajectoryData::StaticType()}) {
        for (const Type* type : Type::DerivedFrom(*base)) {
            if (!IsNamed(type->Name(), words)) unused.push_back(type->Name());
        }
    }
    EXPECT_THAT(unused, testing::IsEmpty());
}

}  // namespace
}  // namespace ombrik
