#include "debug/BattleTrial.h"

#include <gmock/gmock.h>

#include "battlefield/units/TroopHelper.h"
#include "common/pooling/ResourceManager.h"
#include "framework/SequenceService.h"
#include "items/definitions/ScriptableTroop.h"
#include "platform/core/Error.h"
#include "platform/draw/Display.h"
#include "platform/draw/WorldText.h"
#include "platform/input/Input.h"
#include "platform/motion/TweenState.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"

namespace ombrik {
namespace {

constexpr double Frame = 1.0 / 20;  // long ones, since drawing takes its time

std::string Finish() {
    Engine::Step(Frame);
    Engine::Step(Frame);
    for (int frame = 0; frame < 3600 && BattleTrial::Outcome().empty(); ++frame) Engine::Step(Frame);
    return BattleTrial::Outcome();
}

std::string Fight(int seed, bool isSeen = false, bool endsAll = true) {
    Engine::Reset();
    Display::SetSize(90, 160);
    if (isSeen) Display::Open({.Width = 90, .Height = 160, .IsHeadless = true});
    BattleTrial::Prepare({BattleText::Parse("3 Caveman | 2 InfectedRat, 1 Caveman@120"), seed});
    Scenes::Load("Battle");
    const std::string outcome = Finish();
    if (!endsAll) return outcome;
    Engine::Reset();
    Display::Close();
    return outcome;
}

TEST(BattleTrialTest, EndsAlikeWithTheSameSeedWhetherSomebodyLooksOrNot) {
    const std::string outcome = Fight(1);
    EXPECT_THAT(outcome, testing::MatchesRegex(".* won after [0-9.]+ s: .* (is|are) left\\."));
    EXPECT_EQ(Fight(1), outcome);
    EXPECT_EQ(Fight(1, true), outcome);
    EXPECT_NE(Fight(2), outcome);
}

// What is there when a battle has ended and its dead are gone.
std::vector<std::size_t> CountWhatIsLeft() {
    for (int frame = 0; frame < 300; ++frame) Engine::Step(Frame);
    std::size_t objects = 0;
    for (const auto& scene : Scenes::Loaded()) objects += scene->Roots().size();
    return {objects, TweenState::Running().size(), GetSequenceService()->HasRunningSequences()};
}

TEST(BattleTrialTest, LeavesNothingBehindHoweverManyBattlesAreFought) {
    Fight(1, false, false);
    const auto afterTheFirst = CountWhatIsLeft();
    for (int battle = 0; battle < 4; ++battle) {
        Input::Press({5, 5});
        Engine::Step(Frame);
        Input::Release();
        Engine::Step(Frame);
        EXPECT_EQ(BattleTrial::Outcome(), "");
        Finish();
        EXPECT_EQ(CountWhatIsLeft(), afterTheFirst);
    }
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
    const auto& enemies = TroopHelper::GetEnemyTroops(true);
    EXPECT_EQ(enemies.size(), 2u);
    Input::PressKey(KeyCode::A);
    Input::Tap({45, 80});
    play(0.2);
    EXPECT_EQ(enemies.size(), 4u);
    int sparks = 0;
    for (const char* kind : {"Tap", "TapCrit"}) {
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
    const BattleText battle =
        BattleText::Parse("10 Caveman@50 | 1 InfectedRat, 2 Caveman; Fireball 3, Frost 0.5");
    EXPECT_EQ(battle.Allies[0].Num, 10);
    EXPECT_EQ(battle.Allies[0].Level, 50);
    EXPECT_EQ(battle.Enemies[1].SpawnObject->Asset::Name(), "Caveman");
    EXPECT_EQ(battle.Spells[1].Name, "Frost");
    EXPECT_EQ(battle.Spells[1].Seconds, 0.5f);
    EXPECT_THROW(BattleText::Parse("3 Cavman | 1 InfectedRat"), NotFoundError);
    for (const char* wrong :
         {"3 Caveman", "Caveman | 1 InfectedRat", "0 Caveman | ", "1 Caveman@x | ", " | ; Fireball"})
        EXPECT_THROW(BattleText::Parse(wrong), FormatError) << wrong;
}

}  // namespace
}  // namespace ombrik
