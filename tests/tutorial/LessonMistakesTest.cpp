/*
 * Checks how mistakes in lesson files are reported, and that the game's own lessons have none. The
 * fixture writes a tiny set of assets, and Read replaces the one lesson in it, loads it again and
 * tells how many steps survived. Messages then gives what was logged on the way. The last test
 * leaves these assets aside and goes through the lessons of the game.
 */
#include "platform/content/Assets.h"
#include "tests/Game.h"
#include "tests/OwnAssets.h"
#include "tutorial/LessonMistakes.h"
#include "tutorial/Tutorial.h"
#include "tutorial/TutorialSystemSO.h"

namespace ombrik {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// Uses one target, one text and one lock instead of the game's.
class LessonMistakesTest : public testing::Test {
protected:
    // Whatever a lesson may refer to is written here, so a name that is one letter off has exactly
    // one near match to be suggested.
    LessonMistakesTest() {
        Write("LocData/Texts", R"({"type": "LocalizationData", "texts": {
            "langName": {"EN": "English"}, "l_lesson_deck": {"EN": "My friends!"}}})");
        Write("Menu",
              R"({"TutorialTarget": "UIMenu_GearsTab", "LevelFeatureLocker": {"lockId": "DeckDisplay"}})");
        // The board has two rows of two cells, so [1, 1] is its last cell and [2, 1] lies outside.
        Write("board/grids/Default", R"({"type": "ScriptableGridData", "board": ["- -", "- -"]})");
        Write("board/Cells", R"({"type": "BoardCells", "cells": {}})");
        Write("items/GreenCoins", R"({"type": "CurrencySO", "id": "GreenCoins"})");
        Write("Lessons", R"({"type": "TutorialSystemSO", "tutorials": ["tutorial/lessons/Deck"]})");
    }
    void Write(const std::string& file, const std::string& text) const {
        _assets.Write(file + ".json", text);
    }
    // Reads a lesson with this handler and these steps, and returns how many of its steps are valid.
    int Read(const std::string& handler, const std::string& steps) {
        // Without this the lesson loaded before could be returned again instead of the file
        // written below.
        Assets::Reset();
        // The handler's text becomes the id of the lock that the lesson waits for, so a wrong lock
        // can be tested as well as wrong steps.
        Write("tutorial/lessons/Deck",
              R"({"Tutorial": {"id": "Deck", "version": "0.1", "handler": {"PlayAfterFeatureUnlock": ")" +
                  handler + R"("}, "steps": )" + steps + "}}");
        return Assets::Load<TutorialSystemSO>("Lessons")->GetTutorial(TutorialId::Deck)->StepsLength();
    }
    // Errors come first and exceptions after them, whatever the order in which they were logged.
    std::vector<std::string> Messages() const {
        auto all = log.Messages(LogLevel::Error);
        for (const auto& each : log.Messages(LogLevel::Exception)) all.push_back(each);
        return all;
    }

    // Collects over the whole test, so it is cleared before each reading that is meant to fail.
    LogCapture log;

private:
    const OwnAssets _assets{"ombrik_lessons_"};
};

TEST_F(LessonMistakesTest, EachIsOneLineWithFileAndStepAndTheGameGoesOn) {
    // A lesson without mistakes keeps all four steps and logs nothing, which shows that the names
    // used below are wrong only where they differ.
    EXPECT_EQ(Read("DeckDisplay", R"(["Checkpoint", {"ShowDialogStep": {"text": "l_lesson_deck"}},
        {"WaitForButton": {"targetID": "UIMenu_GearsTab"}}, {"CoreFirstStep": {"targetPegIndex": [1, 1]}}])"),
              4);
    EXPECT_THAT(Messages(), IsEmpty());

    // Each step has one mistake: an unknown step, field, text or target, a missing field, a
    // negative amount or a cell off the board.
    const struct {
        const char* Step;
        const char* Message;
    } cases[] = {
        {R"("Checkpont")",
         R"(Tutorial.steps[1]: there is no ATutorialStep "Checkpont"; did you mean "Checkpoint"?)"},
        {R"({"ShowDialogStep": {"txt": "l_lesson_deck"}})", R"(Tutorial.steps[1].ShowDialogStep.txt: )"},
        {R"({"ShowDialogStep": {"text": "l_lesson_dek"}})",
         R"(Tutorial.steps[1].ShowDialogStep.text: there is no text "l_lesson_dek"; did you mean "l_lesson_deck"?)"},
        {R"({"WaitForButton": {"targetID": "UIMenu_GearTab"}})",
         R"(Tutorial.steps[1].WaitForButton.targetID: there is no target "UIMenu_GearTab"; did you mean "UIMenu_GearsTab"?)"},
        {R"({"WaitForButton": {}})", R"(Tutorial.steps[1].WaitForButton: "targetID" is missing)"},
        {R"({"AddCurrency": {"currenciesToAdd": {"items/GreenCoins": -40}}})",
         "Tutorial.steps[1].AddCurrency: currenciesToAdd can't be below 0"},
        {R"({"CoreFirstStep": {"targetPegIndex": [2, 1]}})",
         R"(Tutorial.steps[1].CoreFirstStep.targetPegIndex: there is no cell [2, 1] on the first level's board)"},
    };
    for (const auto& each : cases) {
        log.Clear();
        // The sound "Checkpoint" is steps[0], so the message must name steps[1]. The count is 0
        // and not 1: one bad step costs the lesson all its steps, but loading still returns.
        EXPECT_EQ(Read("DeckDisplay", "[\"Checkpoint\", " + std::string(each.Step) + "]"), 0);
        // ElementsAre with a single matcher also demands that there is no second message about the
        // same mistake.
        EXPECT_THAT(Messages(), ElementsAre(HasSubstr("assets/tutorial/lessons/Deck.json: " +
                                                      std::string(each.Message))));
    }
    log.Clear();
    // A mistake in the handler is found even when the lesson has no steps.
    EXPECT_EQ(Read("DeckDisplai", "[]"), 0);
    EXPECT_THAT(Messages(),
                ElementsAre(HasSubstr(R"(there is no lock "DeckDisplai"; did you mean "DeckDisplay"?)")));
    log.Clear();
    Write("tutorial/lessons/Shop", R"({"Tutorial": {"id": "Shop", "steps": ["Checkpoint"]}})");
    // Deck is listed twice to clash with itself, and Shop lacks both its handler and its version.
    Write("Lessons", R"({"type": "TutorialSystemSO",
        "tutorials": ["tutorial/lessons/Deck", "tutorial/lessons/Deck", "tutorial/lessons/Shop"]})");
    Read("DeckDisplay", "[]");
    // All three are reported in one reading, so the first mistake doesn't hide the next, neither
    // in the same lesson nor in another.
    EXPECT_THAT(Messages(), ElementsAre(HasSubstr("Tutorial.id: another lesson is Deck"),
                                        HasSubstr(R"(Shop.json: Tutorial: "handler" is missing)"),
                                        HasSubstr(R"(Shop.json: Tutorial: "version" is missing)")));
}

// Reads all lessons of the game, including those that aren't in any list.
TEST(LessonsTest, AllAreSound) {
    Engine::Reset();
    for (const std::string& path : Assets::List("tutorial/lessons")) {
        const std::string file = path + ".json";
        // An error is turned into a failure here, so that one broken lesson doesn't keep the
        // others from being read.
        try {
            EXPECT_GT(Assets::Load<Tutorial>(path)->StepsLength(), 0);
        } catch (const Error& error) {
            ADD_FAILURE() << error.what();
        }
        // Looks for mistakes in the text itself as well, with comments allowed in the JSON, and
        // prints those it finds if there are any.
        EXPECT_THAT(LessonMistakes(file).In(Json::Parse(Assets::ReadText(file), {.AllowComments = true})),
                    IsEmpty());
    }
}

}  // namespace
}  // namespace ombrik
