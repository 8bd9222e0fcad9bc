/*
 * Changes an Explorer while listeners write each event into one log, so that both the contents and
 * the order of events can be compared.
 */
#include "common/spare/Explorer.h"

#include <gmock/gmock.h>

namespace ombrik {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

TEST(ExplorerTest, TellsOfChangesAndKeepsTheSelectionWithItsItems) {
    Explorer<std::string> explorer;
    std::vector<std::string> log;
    explorer.CollectionChanged.Add([&] { log.push_back("filled"); });
    explorer.ItemAdded.Add([&](const std::string& item) { log.push_back("+" + item); });
    explorer.ItemRemoved.Add([&](int index) { log.push_back("-" + std::to_string(index)); });
    explorer.SelectionChanged.Add([&](const std::vector<int>& indexes) {
        log.push_back("selected " + std::to_string(indexes.size()));
    });

    explorer.Fill({"a", "b", "c"});
    // An index past the end appends, so "e" lands at 3; inserting "d" at 3 then moves it to 4.
    explorer.Insert(9, "e");
    explorer.Insert(3, "d");
    EXPECT_THAT(explorer.Items, ElementsAre("a", "b", "c", "d", "e"));
    explorer.Select({1, 4});
    // Removing item 1 drops it from the selection and shifts 4 to 3. The log shows no selection
    // event for this.
    explorer.RemoveAt(1);
    EXPECT_THAT(explorer.Selection, ElementsAre(3)) << "still e";
    EXPECT_THROW(explorer.RemoveAt(4), std::out_of_range);
    explorer.Select({});
    // Filling an empty list from a list that still has items leaves no second "filled" in the log.
    explorer.Fill({});
    EXPECT_THAT(explorer.Items, IsEmpty());
    EXPECT_THAT(log, ElementsAre("filled", "+e", "+d", "selected 2", "-1", "selected 0"));
}

TEST(ExplorerTest, IgnoresWhatIsNull) {
    Explorer<Ref<Object>> explorer;
    explorer.Insert(0, nullptr);
    EXPECT_THAT(explorer.Items, IsEmpty());
}

}  // namespace
}  // namespace ombrik
