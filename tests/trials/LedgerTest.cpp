#include "trials/Ledger.h"

#include <gmock/gmock.h>

#include "platform/core/Error.h"

namespace ombrik {
namespace {

// What the ledger reports if the next start finds these holdings.
std::string Find(const std::vector<std::pair<std::string, std::string>>& life, const std::string& found) {
    Ledger ledger;
    try {
        ledger.Read("time", "game=100 device=100");
        ledger.Read("loaded", "Gems=50 Viking@0=1 deal[90-200]=1 wait[0-300]=1");
        for (const auto& [word, rest] : life) ledger.Read(word, rest);
        ledger.EndLife();
        ledger.Read("loaded", found);
        return "";
    } catch (const Error& error) {
        return error.what();
    }
}

TEST(LedgerTest, KnowsWhatAKilledGameMayFind) {
    const std::string start = "Gems=50 Viking@0=1 deal[90-200]=1 wait[0-300]=1";
    const std::string after = "Gems=40 Coins=9 Viking@0=1 deal[90-200]=1 wait[0-300]=1";
    const std::pair<std::string, std::string> buys{"begins", "coins"}, owns{"owns", after},
        saved{"saved", ""}, pays{"pays", "Gems=80 surprises=1"}, charged{"charged", ""};
    EXPECT_EQ(Find({buys, owns}, start), "");
    EXPECT_EQ(Find({buys, owns}, after), "");
    EXPECT_EQ(Find({buys, owns, saved}, start), "coins: Coins 9 became 0, Gems 40 became 50");
    EXPECT_EQ(Find({buys, owns}, "Gems=50 Coins=9 Viking@0=1 deal=1 wait=1"), "coins: Gems 40 became 50");

    // The store owes everything that was paid, even random things that nobody knows yet.
    const std::string given = "Gems=130 Viking@0=1 Imp@-1=1 deal=1 wait=1";
    EXPECT_EQ(Find({buys, pays}, start), "");
    EXPECT_EQ(Find({buys, pays}, given), "");
    EXPECT_EQ(Find({buys, pays, charged}, given), "");
    EXPECT_EQ(Find({buys, pays, charged}, start), "coins: Gems 130 became 50, 1 things never came");
    EXPECT_EQ(Find({buys, pays, {"refused", ""}}, given), "coins: Gems 50 became 130, Imp@-1 0 became 1");

    // The time of the deal is over, that of "wait" isn't.
    EXPECT_EQ(Find({{"time", "game=250 device=100"}}, "Gems=50 Viking@0=1 wait=1"), "");
    EXPECT_EQ(Find({{"time", "game=80"}}, "Gems=50 Viking@0=1"), ": wait 1 became 0");
    // The quest's time was over by the device's clock, which is then set back.
    const std::pair<std::string, std::string> quest{"owns", start + " quest[device:0-200]=1"};
    EXPECT_EQ(Find({{"time", "game=100 device=220"}, quest, {"time", "game=100 device=100"}}, start), "");
    EXPECT_EQ(Find({{"time", "game=220 device=100"}, quest, saved, {"time", "game=220 device=100"}}, start),
              ": quest 1 became 0");
}

TEST(LedgerTest, NoticesWhatCanBeTakenTwice) {
    const std::pair<std::string, std::string> takes{"owns", "Gems=60 taken:gift[game:0-300]=1"},
        later{"owns", "Gems=60"};
    EXPECT_EQ(Find({takes, {"begins", "a gift"}, later}, "Gems=60"), "a gift: taken:gift too early");
    EXPECT_EQ(Find({takes, {"time", "game=300"}, later}, "Gems=60"), "");
}

}  // namespace
}  // namespace ombrik
