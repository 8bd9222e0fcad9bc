/*
 * Checks how a currency keeps its amount within bounds, reports changes and holds back its
 * display, and how numbers are shortened to text. The currency tests share the gems of a fresh
 * game, whose amount starts at 0. Prices are rounded up and amounts cut off, so that a purse never
 * seems to hold enough when it doesn't.
 */
#include <limits>

#include "common/names/ItemNames.h"
#include "items/NumberExtension.h"
#include "items/currencies/CurrencyService.h"
#include "tests/Game.h"

namespace ombrik {
namespace {

using testing::ElementsAre;

class CurrencyTest : public GameTest {
protected:
    // Initialised after the GameTest base, so the wallet can be asked here.
    Ref<CurrencySO> gems = GetWallet()->Get(ItemNames::Diamonds);
};

TEST_F(CurrencyTest, StaysWithinItsBoundsWhateverIsAddedOrTaken) {
    constexpr double infinity = std::numeric_limits<double>::infinity();
    const double nothing = std::numeric_limits<double>::quiet_NaN();
    gems->Add(10);
    // Refuses more than there is, negative, infinite and undefined amounts. The check after the
    // loop shows that none of them changed the 10.
    for (const double refused : {10.5, -1.0, infinity, -infinity, nothing})
        EXPECT_FALSE(gems->Consume(refused)) << refused;
    gems->Add(nothing);
    EXPECT_EQ(gems->Amount(), 10);
    gems->Add(-25);
    EXPECT_EQ(gems->Amount(), 0);
    gems->Add(1e300);
    EXPECT_EQ(gems->Amount(), Currency::MaximumAmount);
    // Adding to a full purse leaves it at the maximum: taking exactly that much brings it to 0.
    gems->Add(infinity);
    EXPECT_TRUE(gems->Consume(Currency::MaximumAmount));
    EXPECT_EQ(gems->Amount(), 0);
}

TEST_F(CurrencyTest, TellsTheChangeThatHappened) {
    std::vector<double> changes;
    gems->onAmountChanged().Add([&](double change) { changes.push_back(change); });
    gems->Add(2.5);
    gems->Consume(1);
    // Only 1.5 is left after 2.5 - 1, so listeners hear -1.5 and not -4.
    gems->Add(-4);
    EXPECT_THAT(changes, ElementsAre(2.5, -1, -1.5));
}

TEST_F(CurrencyTest, RememberingThatItRanOutEndsWithTheNextGain) {
    EXPECT_FALSE(gems->HasBeenCollected());
    gems->Add(3);
    gems->Consume(3);
    EXPECT_TRUE(gems->HasBeenCollected());
    EXPECT_TRUE(gems->RanOut());
    // Even a gain of 0 ends the memory of having run out.
    gems->Add(0);
    EXPECT_FALSE(gems->RanOut());
}

TEST_F(CurrencyTest, ShowsTheOldAmountUntilTheIconsFly) {
    gems->Add(50);
    // Holds the display at 50 and has to come before the gain; Animate then lets the 100 through.
    GetWallet()->PrepareAnimate(ItemNames::Diamonds);
    gems->Add(100);
    EXPECT_EQ(gems->DisplayAmount(), 50);
    gems->Animate(100, {});
    EXPECT_EQ(gems->DisplayAmount(), 150);
    EXPECT_EQ(gems->PreviousAmount(), 50);
}

TEST_F(CurrencyTest, APriceTellsByItsColourWhetherItCanBePaid) {
    gems->Add(1400);
    EXPECT_EQ(GetWallet()->GetPrice(ItemNames::Diamonds, 1400), "<color=#FFFFFFFF>1.4K</color> <sprite=0>");
    // 1,401 is rounded up to 1.5K, while a purse of 1,400 reads 1.4K.
    EXPECT_EQ(GetWallet()->GetPrice(ItemNames::Diamonds, 1401), "<color=#FF0000FF>1.5K</color> <sprite=0>");
    EXPECT_EQ(GetWallet()->GetPrice(ItemNames::SkipTicket, 1, false), "<color=#FF0000FF>1</color>x");
}

TEST(NumberExtensionTest, APurseThatLacksACoinReadsLessThanThePrice) {
    for (const auto& [price, text] : {std::pair(7.0, "7"),
                                      {999, "999"},
                                      {1500, "1.5K"},
                                      {3768, "3.8K"},
                                      {999950, "1M"},
                                      {12340000, "12.4M"}})
        EXPECT_EQ(NumberExtension::FormatPrice(price), text);
    // Tries a purse one coin short at prices up to 100 million, in steps of about a tenth: 3,767
    // reads 3.7K against a price of 3.8K for 3,768.
    for (double price = 1; price < 1e8; price = std::floor(price * 1.1) + 1)
        EXPECT_NE(NumberExtension::Format(price - 1), NumberExtension::FormatPrice(price)) << price;
}

TEST(NumberExtensionTest, CutsAmounts) {
    const struct {
        double Number;
        int Decimals;
        const char* Text;
    } cases[] = {{999.99, 1, "999.9"}, {1000, 1, "1K"},    {1999, 1, "1.9K"},     {0.05, 1, "0"},
                 {-1500, 1, "-1,500"}, {1999999, 0, "1M"}, {5e83, 1, "500,000X"}, {12345678, 2, "12.34M"}};
    for (const auto& [number, decimals, text] : cases)
        EXPECT_EQ(NumberExtension::Format(number, decimals), text);
    EXPECT_EQ(NumberExtension::FormatNumber(2500, "a.b"), "2.5b");
}

}  // namespace
}  // namespace ombrik
