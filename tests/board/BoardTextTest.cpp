/*
 * Checks the text form of a board in both directions: a drawing is placed, the live board is
 * written back, and the two are compared along with the errors logged on the way. Well-formed
 * drawings must come back letter for letter, while faulty ones must cost no more than the cell at
 * fault and log exactly one message. Where a piece parses extra text of its own, the tests put
 * that text into the grid data between reading and spawning.
 */
#include "board/grid/BoardText.h"

#include "board/production/GearSpawnerController.h"
#include "platform/content/Assets.h"
#include "platform/data/Random.h"
#include "tests/Board.h"

namespace ombrik {

using BoardTextTest = BoardTest;

TEST_F(BoardTextTest, RandomBoardsSurviveBeingWrittenAndRead) {
    // The fixed seed makes the same twelve boards in each run, so a failure can be repeated.
    Random random(3);
    const auto pick = [&](std::vector<std::string> words) {
        return words[static_cast<std::size_t>(random.Below(static_cast<int>(words.size())))];
    };
    const std::vector<std::string> gears{"Caveman", "Viking", "Fire", "UZI", "ProductionOne", "Heavy"};
    for (int i = 0; i < 12; ++i) {
        std::string drawing;
        const int columns = 1 + random.Below(7), rows = 1 + random.Below(5);
        for (int cell = 1; cell <= columns * rows; ++cell) {
            // The word "gear" is a placeholder that stands more often in the list to be drawn more
            // often. It is replaced below by a real name with an optional tier and lock, also
            // behind a plus sign, as in "Power+Viking*2#".
            std::string word =
                pick({".", "-", "Spinner", "gear", "gear", "gear", "IceCaveman", "Barrier", "BlockedOne",
                      "Frosty", "Power+gear", "RowBoost+gear", "Falling+IceCaveman"});
            if (const auto gear = word.find("gear"); gear != std::string::npos) {
                std::string name = pick(gears);
                // These two stay without a tier here, the others get none, 2 or 3. Tier 1 is never
                // written out, because the comparison is with the exact text.
                if (name != "ProductionOne" && name != "Heavy") name += pick({"", "*2", "*3"});
                word.replace(gear, 4, name + pick({"", "#", "^"}));
            }
            // The last cell of a row ends it: with 3 columns, cells 3 and 6 are followed by a line
            // break and the others by a blank.
            drawing += word + (cell % columns ? ' ' : '\n');
        }
        Place(drawing);
        EXPECT_EQ(BoardText::Write(Board()), drawing);
    }
    EXPECT_THAT(log.Messages(LogLevel::Error), testing::IsEmpty());
}

TEST_F(BoardTextTest, AMistakeCostsOneCellAndNamesIt) {
    struct Case {
        const char *Drawing, *Message, *Rest;
    };
    // A cell that can't be read becomes an empty place, a tier that is too high drops to 3, and a
    // short row is filled up with "-". Two gears on one peg lose both, but a gear that finds no
    // room beside IceCaveman leaves that one standing.
    for (const Case& each : {
             Case{
                 "Caveman .\nSpiner Viking\n",
                 "test.board, row 2, cell 1: there is no gear or piece \"Spiner\"; did you mean \"Spinner\"?",
                 "Caveman .\n. Viking\n"},
             Case{"Caveman .\nViking\n", "test.board, row 2 has 1 cells, and another one 2",
                  "Caveman .\nViking -\n"},
             Case{"Caveman*9 Viking\n", "test.board, row 1, cell 1: GearCaveman has no tier 9.",
                  "Caveman*3 Viking\n"},
             Case{"Caveman*x Viking\n",
                  "test.board, row 1, cell 1: \"Caveman*x\": after the star stands a tier from 1 on",
                  ". Viking\n"},
             Case{"Barrier*2 Viking\n",
                  "test.board, row 1, cell 1: \"Barrier*2\": only gears have tiers and locks", ". Viking\n"},
             Case{"GearMummy Viking\n",
                  "test.board, row 1, cell 1: there is no gear or piece \"GearMummy\"; did you mean "
                  "\"Mummy\"?",
                  ". Viking\n"},
             Case{"Caveman+Viking .\n",
                  "test.board, row 1, cell 1: \"Viking\" is the second gear on this peg", ". .\n"},
             Case{"IceCaveman+Viking .\n",
                  "test.board, row 1, cell 1: GearViking has no place beside the gear that is there.",
                  "IceCaveman .\n"},
             Case{"", "test.board, no board is drawn", ""},
         }) {
        // Without this the messages of the case before would still be there, and ElementsAre
        // accepts exactly one.
        log.Clear();
        BoardText::Place(Board(), each.Drawing, "test.board");
        Wait(0.1);
        EXPECT_THAT(log.Messages(LogLevel::Error), testing::ElementsAre(each.Message));
        EXPECT_EQ(BoardText::Write(Board()), each.Rest);
    }
}

TEST_F(BoardTextTest, OtherEditorsAndSystemsWriteItToo) {
    // A byte order mark, a tab, carriage returns, outer blanks and an empty last line must leave
    // no trace. The mark is a literal of its own because a hex escape takes in as many hex digits
    // as follow, and "Ca" would be two more.
    Place(
        "\xEF\xBB\xBF"
        "Caveman\t.\r\n  . Viking*2  \r\n\r\n");
    EXPECT_EQ(BoardText::Write(Board()), "Caveman .\n. Viking*2\n");
    EXPECT_THAT(log.Messages(LogLevel::Error), testing::IsEmpty());
}

// Some pieces and pegs parse the text behind their name themselves.
TEST_F(BoardTextTest, WhatCantReadItsTextGoes) {
    struct Case {
        const char *Word, *Text, *Message, *Rest;
    };
    for (const Case& each : {
             Case{"Barrier", "ten", "Barrier (test.board, row 1, cell 1) | 0 | ten", ". Caveman\n"},
             Case{"Barrier", "-10", "Barrier (test.board, row 1, cell 1) | 0 | -10", ". Caveman\n"},
             Case{"IceCaveman", "Vikng", "did you mean \"Viking\"?", ". Caveman\n"},
             Case{"BlockedOne", "Viking, Up, Clokwise", "did you mean \"Clockwise\"?", ". Caveman\n"},
             Case{"RowBoost", "Row,Combt,None,Store,0", "did you mean \"Combat\"?", ". Caveman\n"},
             Case{"Frosty+Viking", "soon", "FrostyPeg (test.board, row 1, cell 1)", "- Caveman\n"},
         }) {
        log.Clear();
        const auto data = BoardText::Read(std::string(each.Word) + " Caveman\n");
        data->Source = "test.board";
        // A reference, since the text has to land in the data itself. The parentheses below are
        // needed too: without them the assignment would belong to the last branch alone, and a
        // cell with a gear would get no text.
        PegGears& cell = data->AllPegGears[{0, 0}];
        (cell.GearObject ? cell.GearInformation : cell.PegInformation) = each.Text;
        Board().SpawnGrid(*data);
        // The data goes before the wait, so whatever the board needs later it must have taken over
        // while spawning.
        Assets::Destroy(data);
        Wait(0.1);
        EXPECT_THAT(log.Messages(LogLevel::Error), testing::ElementsAre(testing::HasSubstr(each.Message)));
        EXPECT_EQ(BoardText::Write(Board()), each.Rest);
    }
}

TEST_F(BoardTextTest, AnEffectorBeyondTheBoardBeginsAnewAtItsOtherEnd) {
    const auto data = BoardText::Read("RowBoost Caveman\n. Caveman\n");
    // The last field counts 3 rows on from row 0. The board has only two, so it comes round to row
    // 1 (3 mod 2), where the Caveman at (1, 1) must gain from it.
    data->AllPegGears[{0, 0}].GearInformation = "Row,Combat,None,Store,3";
    Board().SpawnGrid(*data);
    Assets::Destroy(data);
    GameStateManager::Instance()->SetGameState(GameState::Combat);
    EXPECT_GT(GearAt(1, 1).As<GearSpawnerController>()->ExternalProductionMultiplier(), 1);
}

}  // namespace ombrik
