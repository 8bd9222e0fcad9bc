/*
 * Checks the hints about blackboard keys that look misspelt, which are gathered from the
 * parameters constructed so far.
 */
#include <gmock/gmock.h>

#include "battlefield/actions/blackboard/ParameterForms.h"

namespace ombrik {
namespace {

TEST(ParameterTest, NamesKeysThatOnlyOneFieldUsesOrNothingSets) {
    // Static, because keys are never forgotten, and the test may be repeated.
    static const FloatParameter written("gust"), read("gust"), slip("gsut");
    static const FloatParameter unset("gustt"), unsetToo("gustt");
    // Two fields share "gustt", so it isn't a key with only one user. Noting them as readers is
    // what exposes it as a key that nothing sets.
    for (const auto& key : {unset, unsetToo}) NoteReader(key);
    const auto slips = AParameter::LikelySlips();
    EXPECT_THAT(slips, testing::Contains("only one field uses the key \"gsut\"; did you mean \"gust\"?"));
    EXPECT_THAT(slips, testing::Contains("nothing sets the key \"gustt\"; did you mean \"gust\"?"));
    EXPECT_THAT(slips, testing::Not(testing::Contains(testing::HasSubstr("the key \"gust\""))));
}

}  // namespace
}  // namespace ombrik
