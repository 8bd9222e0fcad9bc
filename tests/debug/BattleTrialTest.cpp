#include "debug/BattleTrial.h"

#include <gmock/gmock.h>

#include "items/definitions/ScriptableTroop.h"
#include "platform/core/Error.h"
#include "platform/draw/Display.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"

namespace ombrik {
namespace {

std::string Fight(int seed, bool isSeen = false) {
    Engine::Reset();
    Display::SetSize(720, 1280);
    if (isSeen) Display::Open({.IsHeadless = true});
    BattleTrial::Prepare({BattleText::Parse("3 Caveman | 2 InfectedRat, 1 Caveman@120"), seed});
    Scenes::Load("Battle");
    for (int frame = 0; frame < 3600 && BattleTrial::Outcome().empty(); ++frame) Engine::Step(1.0 / 60);
    const std::string outcome = BattleTrial::Outcome();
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

TEST(BattleTrialTest, ReadsArmiesAndSpells) {
    const BattleText battle =
        BattleText::Parse("10 Caveman@50 | 1 InfectedRat, 2 Caveman; Fireball 3, Frost 0.5");
    EXPECT_EQ(battle.Allies[0].Number, 10);
    EXPECT_EQ(battle.Allies[0].Power, 50);
    EXPECT_EQ(battle.Enemies[1].Troop->Asset::Name(), "Caveman");
    EXPECT_EQ(battle.Spells[1].Name, "Frost");
    EXPECT_EQ(battle.Spells[1].Seconds, 0.5f);
    EXPECT_THROW(BattleText::Parse("3 Cavman | 1 InfectedRat"), NotFoundError);
    for (const char* wrong :
         {"3 Caveman", "Caveman | 1 InfectedRat", "0 Caveman | ", "1 Caveman@x | ", " | ; Fireball"})
        EXPECT_THROW(BattleText::Parse(wrong), FormatError) << wrong;
}

}  // namespace
}  // namespace ombrik
