/*
 * Checks shuffling, weighted picks and random keys with generators that are seeded, scripted or
 * shared. Scripted draws make single results predictable, while repeated runs check how often the
 * outcomes occur. CountDraws measures how many numbers an operation takes, which matters because
 * every additional draw shifts all later results of the same seed.
 */
#include <gmock/gmock.h>

#include <map>

#include "common/utility/DictionaryObjectExtensions.h"
#include "common/utility/MiscUtility.h"
#include "common/utility/UsefulExtensions.h"
#include "common/utility/WeightExtensions.h"

namespace ombrik {
namespace {

using testing::Each;
using testing::ElementsAre;

// The number of random numbers that an operation uses, found by comparing the generator with another one of
// the same seed.
template <class Operation>
int CountDraws(Operation operation) {
    Random used(7), counted(7);
    operation(used);
    const double next = used.Double();
    // If the operation drew twice, its next number is the third of the sequence, which the loop
    // meets when draws is 2.
    for (int draws = 0; draws < 100; ++draws) {
        if (counted.Double() == next) return draws;
    }
    return -1;
}

TEST(RandomPicksTest, ShufflesIntoEveryOrderWithOneDrawLessThanElements) {
    std::map<std::vector<int>, int> orders;
    for (int i = 0; i < 6000; ++i) {
        std::vector<int> list = {1, 2, 3};
        ++orders[UsefulExtensions::Shuffle(list)];
    }
    ASSERT_EQ(orders.size(), 6);
    // Each of the 6 orders is expected 1000 times in 6000 runs. The standard deviation is about
    // 29, so a fair shuffle practically never strays by 200.
    for (const auto& [order, count] : orders) EXPECT_NEAR(count, 1000, 200) << testing::PrintToString(order);

    const auto drawsFor = [](int size) {
        return CountDraws([=](Random& random) {
            // The elements of vector<bool> are proxies, not references, so this also makes sure
            // that the shuffle can swap them.
            std::vector<bool> flags(size);
            MiscUtility::Shuffle(flags, random);
        });
    };
    EXPECT_EQ(drawsFor(0), 0);
    EXPECT_EQ(drawsFor(1), 0);
    EXPECT_EQ(drawsFor(5), 4);
}

TEST(RandomPicksTest, MakesAListUpAsTheWeightsSay) {
    const std::vector<std::pair<float, char>> entries = {{1, 'a'}, {1, 'b'}, {2, 'c'}};
    Random random(1);
    random.Script({1});
    // Weights 1, 1 and 2 give shares of 2.5, 2.5 and 5 out of 10, which become 2, 2 and 5. The
    // scripted draw of 1 then picks 'b' for the missing tenth.
    EXPECT_THAT(MiscUtility::GetWeightedProportion(entries, 10, false, random),
                ElementsAre('a', 'a', 'b', 'b', 'c', 'c', 'c', 'c', 'c', 'b'));
    EXPECT_THAT(MiscUtility::GetWeightedProportion(entries, 0, true, random), testing::IsEmpty());

    Random first(3), second(3);
    EXPECT_EQ(MiscUtility::GetWeightedProportion(entries, 50, true, first),
              MiscUtility::GetWeightedProportion(entries, 50, true, second));

    const std::vector<std::pair<float, char>> weightless = {{0, 'a'}, {0, 'b'}};
    // Without any weight there are no shares, so every place is drawn.
    random.Script({0, 1, 0});
    EXPECT_THAT(MiscUtility::GetWeightedProportion(weightless, 3, false, random), ElementsAre('a', 'b', 'a'));
    EXPECT_THROW(MiscUtility::GetWeightedProportion(std::vector<std::pair<float, char>>(), 1, false, random),
                 OutOfRangeError);
}

TEST(RandomPicksTest, PicksByWeight) {
    const std::vector<std::pair<float, char>> entries = {{1, 'a'}, {0, 'b'}, {3, 'c'}};
    const WeightedDictionary<char> dictionary = {{'a', 1}, {'b', 0}, {'c', 3}};
    // The weights add up to 4, so 'a' reaches up to and including 0.25. A weight of 0 leaves 'b'
    // no range, and 0.26 already falls to 'c'.
    const std::pair<double, char> cases[] = {{0, 'a'}, {0.25, 'a'}, {0.26, 'c'}, {0.999, 'c'}};
    for (const auto& [draw, expected] : cases) {
        Random random(1);
        random.Script({draw});
        EXPECT_EQ(MiscUtility::GetWeightedRandomResult(entries, random).second, expected) << draw;
        // This function takes its draw from the shared generator on the scale of the weights, so
        // 0.25 is scripted as 1.
        Random::Shared().Script({draw * 4});
        EXPECT_EQ(WeightExtensions::PickWeightedRandom(dictionary), expected) << draw;
    }
    EXPECT_EQ(WeightExtensions::PickWeightedRandom(WeightedDictionary<char>()), std::nullopt);
    EXPECT_EQ(WeightExtensions::PickWeightedRandom(WeightedDictionary<char>{{'a', 0}}), std::nullopt);
    // An empty list throws here, whereas the dictionary version above returns nothing.
    EXPECT_THROW(MiscUtility::GetWeightedRandomResult(std::vector<std::pair<float, char>>()),
                 OutOfRangeError);
}

TEST(RandomPicksTest, PicksKeysThatAreNotExcluded) {
    const std::map<std::string, int> map = {{"a", 1}, {"b", 2}, {"c", 3}};
    std::vector<std::string> picked;
    for (int i = 0; i < 20; ++i) picked.push_back(*DictionaryObjectExtensions::GetRandomKey(map, {"a", "c"}));
    EXPECT_THAT(picked, Each("b"));
    // When every key is excluded, the exclusion is dropped; only an empty map gives no key.
    EXPECT_TRUE(DictionaryObjectExtensions::GetRandomKey(map, {"a", "b", "c"}))
        << "better a known one than none";
    EXPECT_FALSE(DictionaryObjectExtensions::GetRandomKey(std::map<std::string, int>()));
}

TEST(RandomPicksTest, ClampsIndexesAndChances) {
    const std::vector<int> list = {1, 2, 3, 4};
    EXPECT_EQ(UsefulExtensions::GetClamped(list, -3), 1);
    EXPECT_EQ(UsefulExtensions::GetClamped(list, 2), 3);
    EXPECT_EQ(UsefulExtensions::GetClamped(list, 9), 4);
    EXPECT_THROW(UsefulExtensions::GetClamped(std::vector<int>(), 0), OutOfRangeError);
    // An empty list gives the default value here, while GetClamped throws.
    EXPECT_EQ(UsefulExtensions::GetRandom(std::vector<int>()), 0);
    // The chance is a percentage, and neither end may ever fail, hence the many repetitions.
    for (int i = 0; i < 200; ++i) {
        EXPECT_FALSE(UsefulExtensions::Choose(0));
        EXPECT_TRUE(UsefulExtensions::Choose(100));
    }
}

}  // namespace
}  // namespace ombrik
