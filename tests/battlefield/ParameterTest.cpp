#include "battlefield/actions/blackboard/Parameter.h"

#include <gmock/gmock.h>

namespace ombrik {
namespace {

TEST(ParameterTest, NamesKeysThatOnlyOneFieldUses) {
    // Static, because keys are never forgotten, and the test may be repeated.
    static const FloatParameter written("gust"), read("gust"), slip("gsut");
    const auto slips = AParameter::LikelySlips();
    EXPECT_THAT(slips, testing::Contains("only one field uses the key \"gsut\"; did you mean \"gust\"?"));
    EXPECT_THAT(slips, testing::Not(testing::Contains(testing::HasSubstr("the key \"gust\""))));
}

}  // namespace
}  // namespace ombrik
