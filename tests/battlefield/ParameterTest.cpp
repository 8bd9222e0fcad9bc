#include "battlefield/actions/blackboard/Parameter.h"

#include <gmock/gmock.h>

namespace ombrik {
namespace {

TEST(ParameterTest, NamesKeysThatOnlyOneFieldUses) {
    // Once, also when the test is repeated: nobody forgets a key.
    static const FloatParameter written("gust"), read("gust"), slip("gsut");
    const auto slips = AParameter::LikelySlips();
    EXPECT_THAT(slips, testing::Contains("only one field uses the key \"gsut\"; did you mean \"gust\"?"));
    EXPECT_THAT(slips, testing::Not(testing::Contains(testing::HasSubstr("the key \"gust\""))));
}

}  // namespace
}  // namespace ombrik
