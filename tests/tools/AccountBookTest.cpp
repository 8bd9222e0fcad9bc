/*
 * Replays what two devices with one account report, 0 for the phone and 1 for the tablet, and
 * compares the book's complaint about their final holdings. Settle gives both the same saved
 * start, then reads the test's lines and what each device owns in the end; an empty result means
 * that the book accepts it.
 */
#include "tools/shoppers/AccountBook.h"

#include <gmock/gmock.h>

#include "platform/core/Error.h"

namespace ombrik {
namespace {

struct Line {
    int Device;
    const char *Word, *Rest = "";
};

// What the book says when phone and tablet have these things after that life.
std::string Settle(const std::vector<Line>& life, const std::string& phone, const std::string& tablet,
                   std::optional<int> lastPlayer = std::nullopt) {
    AccountBook book;
    for (const int device : {0, 1}) {
        book.Read(device, "loaded", "Gems=50 Level=3");
        book.Read(device, "saved", "");
    }
    for (const Line& line : life) book.Read(line.Device, line.Word, line.Rest);
    // Errors from here on become the result; one from the lines above leaves the function and
    // fails the test.
    try {
        book.BeginToSettle(lastPlayer);
        book.Read(0, "owns", phone);
        book.Read(1, "owns", tablet);
        book.Settle();
        return "";
    } catch (const Error& error) {
        return error.what();
    }
}

TEST(AccountBookTest, OneSideCountsAsAWhole) {
    // Both lives branch off from 50 gems and level 3: the phone wins and saves level 4, the tablet
    // gives 30 gems for a skill and doesn't save.
    const std::vector<Line> life{{0, "begins", "winning"},
                                 {0, "owns", "Gems=50 Level=4"},
                                 {0, "saved"},
                                 {1, "begins", "a skill"},
                                 {1, "owns", "Gems=20 Level=3 Skill=1"}};
    EXPECT_EQ(Settle(life, "Gems=50 Level=4", "Gems=50 Level=4"), "");
    EXPECT_EQ(Settle(life, "Gems=20 Level=3 Skill=1", "Gems=20 Level=3 Skill=1"), "");
    // The tablet's disk may not have the skill.
    EXPECT_EQ(Settle(life, "Gems=50 Level=3", "Gems=50 Level=3"), "");
    // With the phone as the last player, the tablet's unsaved state no longer excuses the loss of
    // level 4.
    EXPECT_EQ(Settle(life, "Gems=50 Level=3", "Gems=50 Level=3", 0), "after winning: Level 4 became 3");
    // The tablet's gems with the phone's level are a mixture that fits neither side.
    EXPECT_EQ(Settle(life, "Gems=20 Level=4", "Gems=20 Level=4"), "after winning: Gems 50 became 20");
    EXPECT_EQ(Settle(life, "Gems=50 Level=4", "Gems=50 Level=3"),
              "the devices differ, from phone to tablet: Level 4 became 3");
}

TEST(AccountBookTest, EveryRealPurchaseIsDeliveredOnce) {
    const std::vector<Line> life{{0, "begins", "a pack"},
                                 {0, "pays", "Gems=500 Pass!=1"},
                                 {0, "charged", "a"},
                                 {0, "owns", "Gems=550 Level=3 Pass!=1 purchase:a=1"},
                                 {1, "begins", "winning"},
                                 {1, "owns", "Gems=50 Level=4"},
                                 {1, "saved"}};
    // The tablet played last, so its level 4 counts, and the phone's charged pack comes on top: 50
    // + 500 = 550 gems. A second delivery would make 1050, which is refused.
    const auto settle = [&](const std::string& both) { return Settle(life, both, both, 1); };
    EXPECT_EQ(settle("Gems=550 Level=4 Pass!=1"), "");
    EXPECT_EQ(settle("Gems=550 Level=4 Pass!=2"), "");
    EXPECT_EQ(settle("Gems=50 Level=4"), "after winning: Gems 550 became 50, Pass! 1 became 0");
    EXPECT_EQ(settle("Gems=1050 Level=4 Pass!=1"), "after winning: Gems 550 became 1050");
}

}  // namespace
}  // namespace ombrik
