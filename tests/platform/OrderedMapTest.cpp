/*
 * Checks that the map lists its entries in the order in which their keys came, that copies are
 * independent, and that it can hold values that only move.
 */
#include "platform/data/OrderedMap.h"

#include <gmock/gmock.h>

#include <memory>

namespace ombrik {
namespace {

using testing::ElementsAre;
using testing::Pair;

TEST(OrderedMapTest, KeepsTheOrderInWhichKeysCame) {
    OrderedMap<std::string, int> map{{"pear", 1}, {"apple", 2}, {"fig", 3}};
    map["kiwi"] = 4;
    // A new value leaves the key in its place, whereas a key that was erased and comes back, like
    // "apple", goes to the end.
    map.insert_or_assign("pear", 5);
    EXPECT_FALSE(map.try_emplace("fig", 9).second);
    EXPECT_EQ(map.erase("apple"), 1u);
    EXPECT_EQ(map.erase("apple"), 0u);
    map["apple"] = 6;
    EXPECT_THAT(map, ElementsAre(Pair("pear", 5), Pair("fig", 3), Pair("kiwi", 4), Pair("apple", 6)));
    EXPECT_EQ(map.at("kiwi"), 4);
    EXPECT_FALSE(map.contains("plum"));
    EXPECT_THROW(map.at("plum"), NotFoundError);
}

TEST(OrderedMapTest, CopiesStandOnTheirOwn) {
    OrderedMap<int, std::string> map{{2, "two"}, {1, "one"}};
    auto copy = map;
    map.clear();
    map[1] = "other";
    copy.erase(2);
    EXPECT_THAT(copy, ElementsAre(Pair(1, "one")));
    EXPECT_EQ(copy.find(2), copy.end());
    copy = std::move(map);
    EXPECT_EQ(copy.at(1), "other");
}

TEST(OrderedMapTest, HoldsWhatCannotBeCopied) {
    OrderedMap<int, std::unique_ptr<int>> map;
    // Refers to the number itself, which must stay where it is while 900 more entries make the map
    // grow.
    int& five = *(map[5] = std::make_unique<int>(5));
    for (int i = 100; i < 1000; ++i) map.try_emplace(i, nullptr);
    EXPECT_EQ(map.at(5).get(), &five);
    for (auto entry = map.begin(); entry != map.end();)
        entry = entry->second ? std::next(entry) : map.erase(entry);
    EXPECT_EQ(map.size(), 1u);
}

}  // namespace
}  // namespace ombrik
