/*
 * Fights whole battles in the scene "Battle" and judges them by the text of BattleTrial::Outcome,
 * by the troops and by what the screen shows. Begin resets the engine, hands over armies and seed,
 * and only then loads the scene; Finish steps frames until there is an outcome. The engine is
 * shared by all tests, so most of them reset it at the end, and a display that was opened is
 * closed after that. The other tests cover the notation for armies, and what remains after many
 * battles in a row.
 */
#include "debug/scenes/BattleTrial.h"

#include <gmock/gmock.h>
#include <malloc.h>

#include <utility>

#include "battlefield/stage/CharacterManager.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopHelper.h"
#include "common/pooling/ResourceManager.h"
#include "debug/scenes/ArmiesView.h"
#include "framework/sequences/SequenceService.h"
#include "items/definitions/ScriptableTroop.h"
#include "platform/core/Error.h"
#include "platform/core/Log.h"
#include "platform/draw/Display.h"
#include "platform/draw/WorldText.h"
#include "platform/input/Input.h"
#include "platform/motion/TweenState.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"
#include "platform/ui/Text.h"

namespace ombrik {
namespace {

constexpr double Frame = 1.0 / 20;  // long frames, since drawing is slow

// Gives up after 3600 frames, which are 180 seconds of game time at 20 frames a second. A battle
// that is still undecided then gives an empty text, so the expectations on the outcome fail
// instead of hanging.
std::string Finish() {
    Engine::Step(Frame);
    Engine::Step(Frame);
    for (int frame = 0; frame < 3600 && BattleTrial::Outcome().empty(); ++frame) Engine::Step(Frame);
    return BattleTrial::Outcome();
}

void Begin(const char* armies, int seed) {
    Engine::Reset();
    Display::SetSize(90, 160);
    BattleTrial::Prepare({BattleText::Parse(armies), seed});
    Scenes::Load("Battle");
}

// With isSeen a headless display is open, so the same battle is also drawn. The result must not
// depend on that.
std::string Fight(int seed, bool isSeen = false) {
    if (isSeen) Display::Open({.Width = 90, .Height = 160, .IsHeadless = true});
    Begin("3 Caveman, 1 Ember | 3 InfectedRat, 2 Caveman@120, 1 FlyingDemon; Fireball 4", seed);
    const std::string outcome = Finish();
    Engine::Reset();
    Display::Close();
    return outcome;
}

TEST(BattleTrialTest, EndsAlikeWithTheSameSeedWhetherSomebodyLooksOrNot) {
    const std::string outcome = Fight(1);
    EXPECT_THAT(outcome, testing::MatchesRegex(".* won after [0-9.]+ s: .* (is|are) left\\."));
    EXPECT_EQ(Fight(1), outcome);
    EXPECT_EQ(Fight(1, true), outcome);
    // Shows that the seed matters at all. Otherwise the equal outcomes above would prove little.
    EXPECT_NE(Fight(2), outcome);
}

TEST(BattleTrialTest, AStructureFallsWithoutAChest) {
    const LogCapture log;
    Begin("9 Viking@900 | 1 Structure", 1);
    EXPECT_THAT(Finish(), testing::HasSubstr("Allies won"));
    // Ten more seconds after the victory, since an exception may come only after the structure has
    // fallen.
    for (int frame = 0; frame < 200; ++frame) Engine::Step(Frame);
    EXPECT_THAT(log.Messages(LogLevel::Exception), testing::IsEmpty());
    Engine::Reset();
}

TEST(BattleTrialTest, WhoSlipsPastIsNotBeaten) {
    Begin("1 Viking | 1 CaveBat", 1);
    while (TroopHelper::GetAllyTroops(false).empty()) Engine::Step(Frame);
    Engine::Step(Frame);
    // GetAllyTroops(false) takes the view of the enemy side, so its own troops are meant, here the
    // bat. The loop above waits for it to spawn, because front() needs a troop. Far behind the
    // allies it counts as past them, and neither side wins.
    TroopHelper::GetAllyTroops(false).front()->Owner()->SetPosition({-100, 0, 0});
    EXPECT_THAT(Finish(),
                testing::MatchesRegex("Nobody won .*: 1 Viking, 1 CaveBat that got past are left\\."));
    Engine::Reset();
}

TEST(BattleTrialTest, ShowsWhatIsLeftOfEachArmy) {
    Display::Open({.Width = 90, .Height = 160, .IsHeadless = true});
    Begin("3 Viking | 2 Seedling", 1);
    EXPECT_THAT(Finish(), testing::HasSubstr("3 Viking are left"));
    const auto armies = Scenes::FindFirst<ArmiesView>()->Owner();
    const auto textOf = [&](const char* name) {
        return armies->FindBelow(name)->GetComponent<Text>()->GetText();
    };
    EXPECT_EQ(textOf("AllyCount"), "3");
    EXPECT_EQ(textOf("EnemyCount"), "0");
    // Left and sent: none of the 2 Seedling remain.
    EXPECT_EQ(armies->FindBelow("Enemies")->FindBelow("Count")->GetComponent<Text>()->GetText(), "0 / 2");
    Engine::Reset();
    Display::Close();
}

// Counts objects, listeners and so on after a battle.
std::vector<std::size_t> CountWhatIsLeft() {
    // Survivors are removed first, as their number may differ from battle to battle. The 300
    // frames, 15 seconds, let effects and tweens run out before anything is counted.
    for (const bool isAlly : {true, false}) TroopHelper::GetCharacterManager(isAlly)->ClearNow(false);
    for (int frame = 0; frame < 300; ++frame) Engine::Step(Frame);
    const auto objects = std::ranges::count_if(objectTable::aliveIds, [](int id) { return id != 0; });
    return {static_cast<std::size_t>(objects), TweenState::Running().size(),
            GetSequenceService()->HasRunningSequences()};
}

TEST(BattleTrialTest, LeavesNothingBehindHoweverManyBattlesAreFought) {
    // Units that react to others, add things to them, or leave things behind.
    Begin(
        "2 Caveman, 1 FlyingDemon, 1 Necro, 1 Whisper | 2 InfectedRat, 1 TowerOfSkulls, 1 Ember, 1 Firefly; "
        "Fireball 3, Poison 4",
        1);
    Finish();
    auto settled = CountWhatIsLeft();
    std::size_t memory = 0;
    int grown = 0;
    for (int battle = 1; battle < 50; ++battle) {
        // A touch of one frame after the end begins the next battle in the same scene, without a
        // reset. The empty outcome below confirms that it has begun.
        Input::Press({5, 5});
        Engine::Step(Frame);
        Input::Release();
        Engine::Step(Frame);
        EXPECT_EQ(BattleTrial::Outcome(), "");
        Finish();
        const auto left = CountWhatIsLeft();
        // Up to battle 15 the comparison below is with itself and can't fail. From battle 16 on,
        // each count must equal that of battle 15.
        if (battle <= 15) settled = left;  // rarely used assets are still loaded in the first battles
        EXPECT_EQ(left, settled);
        // Holds the heap in use after this battle and yields the value after the one before.
        // Growth is counted for battles 21 to 49, so fewer than 15 of 29 may grow.
        const std::size_t before = std::exchange(memory, mallinfo2().uordblks);
        if (battle > 20 && memory > before) ++grown;
    }
    // A list may need more room from time to time. A real leak would grow in each battle.
    EXPECT_LT(grown, 15);
    Engine::Reset();
}

TEST(BattleTrialTest, SendsMoreOnAKeyAndAnswersTaps) {
    Engine::Reset();
    Display::SetSize(90, 160);
    BattleTrial::Prepare({BattleText::Parse("1 Caveman | 2 InfectedRat")});
    Scenes::Load("Battle");
    const auto play = [](double seconds) {
        for (double passed = 0; passed < seconds; passed += Frame) Engine::Step(Frame);
    };
    play(0.5);
    // A reference to the live list, so its size can be read again after the key has sent two more.
    const auto& enemies = TroopHelper::GetEnemyTroops(true);
    EXPECT_EQ(enemies.size(), 2u);
    Input::PressKey(KeyCode::A);
    Input::Tap({45, 80});
    play(0.2);
    EXPECT_EQ(enemies.size(), 4u);
    int sparks = 0;
    for (const char* kind : {"Tap", "TapCrit"}) {
        // A tap may be critical or not, so both kinds are added up. The lists also hold pooled
        // objects that aren't in use, hence only active ones count.
        for (const auto& spark : ResourceManager::Instance()->GetObjectReferenceList(kind))
            sparks += spark->IsActive();
    }
    EXPECT_EQ(sparks, 1);
    play(5);
    const auto readout =
        Scenes::FindFirst<CombatSpawnerTestController>()->Owner()->FindBelow("DamagePerSecondReadout");
    EXPECT_THAT(readout->GetComponent<WorldText>()->GetText(),
                testing::MatchesRegex("DPS: [1-9][0-9]*\\.[0-9]+"));
    Engine::Reset();
}

TEST(BattleTrialTest, ReadsArmiesAndSpells) {
    // Spells and powers share the part after the semicolon but are sorted into two lists: Frost is
    // Spells[1], while Perk_AttackAll, third in the text, is Powers[0].
    const BattleText battle = BattleText::Parse(
        "10 Caveman@50 | 1 InfectedRat, 2 Caveman; Fireball 3, Frost 0.5, Perk_AttackAll:2, "
        "AbilityLifesteal:1");
    EXPECT_EQ(battle.Allies[0].Num, 10);
    EXPECT_EQ(battle.Allies[0].Level, 50);
    EXPECT_EQ(battle.Enemies[1].SpawnObject->Asset::Name(), "Caveman");
    EXPECT_EQ(battle.Spells[1].Name, "Frost");
    EXPECT_EQ(battle.Spells[1].Seconds, 0.5f);
    EXPECT_EQ(battle.Powers[0].Level, 2);
    // Levels of abilities are written from 1 but kept from 0, while a perk keeps the number as
    // written.
    EXPECT_EQ(battle.Powers[1].Level, 0) << "the first level of an ability";
    // A well-formed text with an unknown name is a NotFoundError. Mistakes in the form, and
    // numbers out of range, are a FormatError.
    EXPECT_THROW(BattleText::Parse("3 Cavman | 1 InfectedRat"), NotFoundError);
    for (const char* wrong : {"3 Caveman", "Caveman | 1 InfectedRat", "0 Caveman | ", "1 Caveman@x | ",
                              "1 Caveman 2 Viking | ", " | ; Fireball", " | ; AbilityLifesteal:4"})
        EXPECT_THROW(BattleText::Parse(wrong), FormatError) << wrong;
}

// With perks for the allies, and abilities of their gear.
TEST(BattleTrialTest, AnArmyWithPowersBeatsItsLike) {
    for (const char* power :
         {"", "; Perk_AttackAll:3, Perk_DefenseAll:3", "; AbilityPowerBoost:3, AbilityExtraPlating:3"}) {
        Begin(("6 Caveman | 6 Caveman@115" + std::string(power)).c_str(), 1);
        // The enemies are as many but of level 115, so the allies must not win without help. The
        // empty text is that control case; perks alone or abilities alone must turn the result.
        EXPECT_EQ(Finish().starts_with("Allies"), *power != 0) << power;
    }
}

}  // namespace
}  // namespace ombrik
