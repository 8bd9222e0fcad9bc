/*
 * Runs targeting nodes written as JSON against five units on a line and compares what they find,
 * by name or by place. The nodes do not return their targets: they write them under named keys
 * into the searcher's Parameters, where later nodes of a group, and the tests, read them. Find
 * clears the keys "found" and "all" before each run, while other keys such as "me", "target" and
 * "amount" stay until they are overwritten. Changes to units are followed by a frame step where
 * the searches depend on them.
 */
#include "battlefield/actions/blackboard/ParameterForms.h"
#include "battlefield/actions/skills/Skill.h"
#include "battlefield/stage/CameraManager2D.h"
#include "battlefield/stage/CharacterManager.h"
#include "battlefield/structures/EnemyStructureController.h"
#include "battlefield/targeting/ITargeting.h"
#include "battlefield/targeting/TargetingConfig.h"
#include "battlefield/units/TroopHelper.h"
#include "battlefield/units/TroopStatsModule.h"
#include "battlefield/units/TroopView.h"
#include "framework/RemoteConfigService.h"
#include "platform/data/JsonReader.h"
#include "platform/motion/Particles.h"
#include "tests/Battle.h"

namespace ombrik {
namespace {

// A line of units by name: "a" stands left of the searcher, "b" to "d" right of him.
class TargetingNodesTest : public BattlefieldTest {
protected:
    // With no width, ranges can be reckoned from the positions alone. The name is kept by instance
    // id, so that Find can turn units back into text.
    Ref<TroopController> Stand(const std::string& name, bool isAlly, float x) {
        const auto unit = ReleaseDummy(isAlly, {x, 0, 0});
        unit->Data.Width = 0;
        names[unit->InstanceId()] = name;
        return unit;
    }

    // Runs the targeting and returns the names of the units that it finds, such as "b" or "b c"; "-" if it finds none.
    std::string Find(const std::string& targeting, Ref<TroopController> searcher) {
        // The node is wrapped as the "targeting" field of a skill, so it is read from JSON and not
        // put together by hand.
        SkillData skill;
        JsonReader({.RefuseUnknown = true, .Authored = true})
            .Read(skill, Json::Parse(R"({"targeting": )" + targeting + "}"));
        auto& parameters = *searcher->AIModule->Parameters;
        const TroopParameter found("found");
        const TroopListParameter all("all");
        // Without this, a search that writes nothing would seem to find what the run before it
        // found. It also means that a node that reads "all" needs a node before it that fills it.
        parameters.RemoveParameter(found);
        parameters.RemoveParameter(all);
        const bool answer = skill.Targeting->TryFindTarget(*searcher->AIModule, parameters);
        TroopHelper::Troops troops;
        if (const auto list = parameters.GetParameter(all)) troops = *list;
        // A single target wins over a list. PickOne leaves the four units in "all" and its choice
        // in "found", and the text must name the choice alone.
        if (const auto troop = parameters.GetParameter(found)) troops = {troop};
        std::string text;
        for (const auto& troop : troops) text += (text.empty() ? "" : " ") + names[troop->InstanceId()];
        // A failed search keeps what it wrote behind the "-", so a node that fails but still
        // leaves a unit gives "-b" and does not pass for "-". A node that succeeds but writes no
        // units gives an empty text.
        return answer ? text : "-" + text;
    }
    std::string Find(const std::string& targeting) { return Find(targeting, self); }
    // Places are not part of the text that Find makes, so the position is read from the searcher's
    // Parameters after the run.
    Vec3 Place(const std::string& targeting, Ref<TroopController> searcher) {
        Find(targeting, searcher);
        return searcher->AIModule->Parameters->GetParameter(Vector3Parameter("place"));
    }

    // Must be declared before the units: their initializers call Stand, which writes to this map.
    std::map<int, std::string> names;
    // Units are listed in the order in which they are made here, not by place, which is why b at 2
    // comes before c at 1 in several expected results.
    const Ref<TroopController> self = Stand("self", true, 0);
    const Ref<TroopController> a = Stand("a", false, -1), b = Stand("b", false, 2), c = Stand("c", false, 1),
                               d = Stand("d", false, 3);
};

TEST_F(TargetingNodesTest, FindUnits) {
    const auto friendly = Stand("f", true, 1);
    // The hurt units are a, b and d. Since d can no longer be targeted, the searches with a range
    // must pass it over, while AllFromSide still lists it.
    b->HealthController->DamageThis(10);
    a->HealthController->DamageThis(10);
    d->HealthController->DamageThis(95);
    d->SetTargetable(false);
    Engine::Step(Frame);
    // The expected texts follow from the places a -1, c 1, b 2, d 3. FirstInRange up to 5 gives b,
    // which was made before c, and gives a once units behind may be targeted; up to 1 it leaves c.
    // ClosestExecutableTroop skips c, nearer but unhurt, for b. FurthestTroop gives b because d
    // cannot be targeted, and nothing from 2.5 on. AllTroopWithinRange at 2 still takes in b, so
    // the limit itself counts. The "or" group stops at its first success and never gets to Self.
    const std::pair<const char*, const char*> cases[] = {
        {R"({"Self": "found"})", "self"},
        {R"({"AllFromSide": {"side": "ENEMY", "targetsOutput": "all"}})", "a b c d"},
        {R"({"AllFromSide": {"side": "BOTH", "excludeSelf": true, "targetsOutput": "all"}})", "f a b c d"},
        {R"({"AllNotFullHealth": {"targetsSide": "ENEMY", "targetsOutput": "all"}})", "b d"},
        {R"({"AllNotFullHealth": {"targetsSide": "ALLY", "targetsOutput": "all"}})", "-"},
        {R"({"AllNotFullHealth": {"targetsSide": "ENEMY", "allowBehindTargeting": true, "maxRange": 5, "targetsOutput": "all"}})",
         "a b"},
        {R"({"AllNotFullHealth": {"targetsSide": "ENEMY", "maxRange": 1.5, "targetsOutput": "all"}})", "-"},
        {R"({"ClosestTroop": {"maxRange": 5, "targetOutput": "found"}})", "c"},
        {R"({"ClosestTroop": {"maxRange": 0.5, "targetOutput": "found"}})", "-"},
        {R"({"ClosestTroop": {"maxRange": 5, "sourceAlly": true, "targetOutput": "found"}})", "f"},
        {R"({"ClosestExecutableTroop": {"maxRange": 5, "executionThreshold": 0.95, "targetOutput": "found"}})",
         "b"},
        {R"({"FirstInRange": {"maxRange": 5, "targetOutput": "found"}})", "b"},
        {R"({"FirstInRange": {"maxRange": 5, "allowBehindTargeting": true, "targetOutput": "found"}})", "a"},
        {R"({"FirstNotFullHealth": {"maxRange": 1.5, "targetOutput": "found"}})", "-"},
        {R"({"FurthestTroop": {"maxRange": 5, "targetOutput": "found"}})", "b"},
        {R"({"FurthestTroop": {"maxRange": 5, "minRange": 2.5, "targetOutput": "found"}})", "-"},
        {R"({"FurthestTroopInScreenSpace": {"maxRange": 5, "offset": 3.5, "targetOutput": "found"}})", "c"},
        {R"({"AndGroupTargeting": [{"Self": "me"}, {"AllTroopWithinRange": {"targetsSide": "ENEMY",
             "targetInput": "me", "rangeInput": 2, "targetsOutput": "all"}}]})",
         "c b a"},
        {R"({"AndGroupTargeting": [{"Self": "me"}, {"AllTroopWithinRange": {"targetsSide": "ENEMY",
             "targetInput": "me", "rangeInput": 2, "directions": "ALLY", "targetsOutput": "all"}}]})",
         "a"},
        {R"({"OrGroupTargeting": [{"ClosestTroop": {"maxRange": 0.5, "targetOutput": "found"}},
             {"FirstInRange": {"maxRange": 1, "targetOutput": "found"}}, {"Self": "found"}]})",
         "c"},
        {R"({"IdealTargetTargeting": {"controlTargeting": {"Self": "found"}, "targetOutput": "found"}})",
         "self"},
    };
    // The cases run twice, the second time with sides and places mirrored, and must give the same
    // answers. This shows that "in front" and "behind" depend on the searcher's side. The second
    // exchange puts the units back as they were, which the checks after the loop rely on.
    for (const char* side : {"enemies", "allies"}) {
        for (const auto& [targeting, found] : cases) EXPECT_EQ(Find(targeting), found) << side << targeting;
        for (const auto& each : {self, friendly, a, b, c, d}) {  // they change places
            each->ChangeSide(!each->IsAlly());
            each->Owner()->SetPosition(each->Owner()->Position() * -1);
        }
        // The units have jumped, not walked, so both sides' managers are told, and a frame passes
        // before the next searches.
        TroopHelper::GetCharacterManager(true)->NoteTeleport();
        TroopHelper::GetCharacterManager(false)->NoteTeleport();
        Engine::Step(Frame);
    }

    // Find does not clear this key, so the node can read its limit from it. The two nearest are a
    // and c, both at distance 1, and b at 2 is left out.
    self->AIModule->Parameters->SetParameter(IntParameter("amount"), 2);
    EXPECT_EQ(Find(R"({"AndGroupTargeting": [{"Self": "me"}, {"AllTroopWithinRange": {"targetsSide": "ENEMY",
             "targetInput": "me", "rangeInput": 5, "targetAmountInput": "amount", "targetsOutput": "all"}}]})"),
              "a c");

    // In the table this kind of node fell back on its control targeting and gave the unit itself.
    // In this mode it goes by the mask, and so takes b at 2 although c at 1 is nearer.
    GetRemoteConfiguration<TargetingConfig>()->UnitTargetingMode = UnitTargetingMode::IDEAL;
    self->IdealTargetMask = TargetCategory::SUPPORT;
    b->TargetCategory = TargetCategory::SUPPORT;
    Engine::Step(Frame);
    EXPECT_EQ(
        Find(
            R"({"IdealTargetTargeting": {"controlTargeting": {"Self": "found"}, "maxRange": 5, "targetOutput": "found"}})"),
        "b");
    EXPECT_TRUE(friendly);
}

// Otherwise it would stand before him for ever without striking.
TEST_F(TargetingNodesTest, ReachWhomeverTheUnitHasStoppedBefore) {
    // Leaves b as the one enemy that can be found.
    for (const auto& other : {a, c, d}) other->SetTargetable(false);
    // The two widths and the search range of 0.5 add up to 2, exactly the distance kept below, so
    // both checks are made right at the limit.
    self->Data.Width = 0.5f;
    b->Data.Width = 1;
    self->TargetEnemy = b;
    int stops = 0;
    for (int i = 0; i < 200; ++i) {
        // The pair moves along in uneven steps at the same distance. Rounding then puts the gap
        // now just under and now just over the limit, and the search must agree wherever the unit
        // would stop.
        const float x = -1 + 0.0137f * static_cast<float>(i);
        self->Owner()->SetPosition({x - 2, 0, 0});
        b->Owner()->SetPosition({x, 0, 0});
        TroopHelper::GetCharacterManager(false)->NoteTeleport();
        if (!self->IsTargetInRange()) continue;
        ++stops;
        EXPECT_EQ(Find(R"({"ClosestTroop": {"maxRange": 0.5, "targetOutput": "found"}})"), "b") << x;
    }
    // Positions out of range are skipped, so this makes sure that the loop has really tested
    // something.
    EXPECT_GT(stops, 20);
}

TEST_F(TargetingNodesTest, WhoseAttacksReachFartherFindsMore) {
    const char* searches[] = {
        R"({"ClosestTroop": {"maxRange": 0.6, "useRangeMultiplierStat": true, "targetOutput": "found"}})",
        R"({"FirstInRange": {"maxRange": 0.6, "useRangeMultiplierStat": true, "targetOutput": "found"}})",
        R"({"AndGroupTargeting": [{"Self": "me"}, {"AllTroopWithinRange": {"targetsSide": "ENEMY", "targetInput": "me",
            "rangeInput": 0.6, "directions": "ENEMY", "useRangeMultiplierStat": true, "targetsOutput": "all"}}]})"};
    for (const char* search : searches) EXPECT_THAT(Find(search), testing::StartsWith("-")) << search;
    // The modifier has to stretch 0.6 to at least 1, where c stands, but not to 2: there
    // FirstInRange would give b instead, and the last search would list b as well.
    self->StatsModule->GetStat(StatNames::ATTACK_RANGE).AddModifier(std::make_shared<StatModifier>(1));
    for (const char* search : searches) EXPECT_EQ(Find(search), "c") << search;
}

TEST_F(TargetingNodesTest, ChooseAmongThoseFoundBefore) {
    // The first node puts the four enemies into "all" and the given node then works on that list.
    // Filters write back to the same key, so what is left in it is the result.
    const auto choose = [this](const std::string& node) {
        return Find(R"({"AndGroupTargeting": [{"AllFromSide": {"side": "ENEMY", "targetsOutput": "all"}}, )" +
                    node + "]}");
    };
    // Each of these settings makes a different filter drop one unit: b is frozen already, d
    // resists freezing and c cannot be possessed. A frozen unit still counts as freezable, so
    // KeepFreezable drops d alone.
    b->FreezeThis(1);
    d->Data.FreezeResistance = 1;
    c->Data.PossessionImmune = true;
    // For OnlyInRange a maxRange of -1 sets no upper limit: b at 2 and d at 3 stay, a and c at 1
    // are too near. With CLOSEST_TO_SOURCE, a and c are equally far and keep their order in the
    // list. A maxCount of 9 is more than there are and gives the four units once each.
    const std::pair<const char*, const char*> cases[] = {
        {R"({"KeepFreezable": "all"})", "a b c"},
        {R"({"KeepNonFrozen": "all"})", "a c d"},
        {R"({"KeepPossessable": {"sameSideAsSource": true, "targets": "all"}})", "a b d"},
        {R"({"KeepPossessable": {"targets": "all"}})", "-"},
        {R"({"KeepBestTargetTier": "all"})", "a b c d"},
        {R"({"OnlyInRange": {"initialTargets": ["all"], "minRange": 1.5, "maxRange": -1, "remainingTargets": "all"}})",
         "b d"},
        {R"({"PickOne": {"initialTargets": "all", "pickedTarget": "found"}})", "a"},
        {R"({"PickOne": {"pickMethod": "LAST", "initialTargets": "all", "pickedTarget": "found"}})", "d"},
        {R"({"PickX": {"pickMethod": "LAST", "maxCount": 2, "initialTargets": "all", "pickedTargets": "all"}})",
         "c d"},
        {R"({"PickX": {"pickMethod": "CLOSEST_TO_SOURCE", "maxCount": 3, "initialTargets": "all",
             "pickedTargets": "all"}})",
         "a c b"},
        {R"({"PickX": {"pickMethod": "RANDOM", "maxCount": 9, "initialTargets": "all", "pickedTargets": "all"}})",
         "a b c d"},
    };
    for (const auto& [targeting, found] : cases) EXPECT_EQ(choose(targeting), found) << targeting;

    // The choice is random, so the text is judged by its distinct characters: three letters and
    // the space make 4. A unit picked twice would leave fewer.
    const std::string picked = choose(
        R"({"PickX": {"pickMethod": "RANDOM", "maxCount": 3, "initialTargets": "all", "pickedTargets": "all"}})");
    // The three units and nothing.
    EXPECT_EQ(std::set<char>(picked.begin(), picked.end()).size(), 4u) << picked;
    // Run without the node that fills "all", PickOne has no list to read, because Find has just
    // removed it.
    EXPECT_THROW(Find(R"({"PickOne": {"initialTargets": "all", "pickedTarget": "found"}})"),
                 NullReferenceError);
    EXPECT_NE(Find(R"({"RandomTarget": {"targetOutput": "found"}})"), "-");
}

TEST_F(TargetingNodesTest, FindPlaces) {
    const float edge = CameraManager2D::Instance()->GetRightBound();
    const char* own =
        R"({"BoundTargeting": {"side": "ALLY", "allyOffset": [1, 0, 0], "positionOutput": "place"}})";
    // Each side gets its own edge, the left one for allies and the right one for enemies. The
    // offset of 1 is added as it is for both, not mirrored.
    EXPECT_EQ(Place(own, self).X, -edge + 1);
    EXPECT_EQ(Place(own, b).X, edge + 1);

    const char* beside = R"({"AndGroupTargeting": [{"Self": "me"},
        {"Offset": {"target": "me", "offset": 0.5, "mirrorOffsetForEnemies": true, "positionOutput": "place"}}]})";
    // The mirrored offset points ahead of each unit: 0 + 0.5 for the ally and 2 - 0.5 for the
    // enemy b.
    EXPECT_EQ(Place(beside, self).X, 0.5f);
    EXPECT_EQ(Place(beside, b).X, 1.5f);

    // Fails as long as the unit's view has no object under this id.
    EXPECT_EQ(Find(R"({"ExtractReferencedObjectPosition": {"id": "tail", "positionOutput": "place"}})"), "-");
    b->View->ReferencedObjects.push_back({"tail", b->Owner()});
    EXPECT_EQ(Place(R"({"ExtractReferencedObjectPosition": {"id": "tail", "positionOutput": "place"}})", b).X,
              2);

    const char* particles =
        R"({"ExtractReferencedObjectParticle": {"id": "tail", "particleSystemOutput": "smoke"}})";
    // The object is known by now but carries no particle system, so the node still fails. Once it
    // has one, the text is empty, as no unit was written.
    EXPECT_EQ(Find(particles, b), "-");
    const auto smoke = b->Owner()->AddComponent<ParticleSystem>();
    EXPECT_EQ(Find(particles, b), "");
    EXPECT_EQ(b->AIModule->Parameters->GetParameter(ParticleSystemParameter("smoke")), smoke);

    // The first node passes its find on to the second through the key "target"; that is c at 1.
    const char* where = R"({"AndGroupTargeting": [{"ClosestTroop": {"maxRange": 5, "targetOutput": "target"}},
        {"ExtractPosition": {"target": "target", "positionOutput": "place"}}]})";
    EXPECT_EQ(Place(where, self).X, 1);
    const auto keep = Release(false, {4, 0, 0}, "Structure");
    // Overwrites the c left there by the search above. Find does not clear this key, so the nodes
    // below can be run alone.
    self->AIModule->Parameters->SetParameter(TroopParameter("target"), keep);
    const char* before = R"({"ExtractPosition": {"target": "target", "offsetIfStructure": true,
        "structureOffset": [0.5, 0, 0], "positionOutput": "place"}})";
    // The offset is taken off on the side that faces the searcher: 4 - 0.5 gives 3.5.
    EXPECT_EQ(Place(before, self).X, 3.5f) << "at its front";
    keep->HealthController->KillThis();
    // The key still holds the structure, but a dead target must make the node fail.
    EXPECT_EQ(Find(R"({"ExtractPosition": {"target": "target", "positionOutput": "place"}})"), "-");
}

}  // namespace
}  // namespace ombrik
