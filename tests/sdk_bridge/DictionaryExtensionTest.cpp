/*
 * Checks the helper that adds a value to a Json object if there is one and otherwise uses the
 * default or leaves the key out.
 */
#include "sdk_bridge/spare/DictionaryExtension.h"

#include <gmock/gmock.h>

#include "sdk_bridge/GrindleTypes.h"

namespace ombrik {
namespace {

TEST(DictionaryExtensionTest, AddsWhatIsKnown) {
    Json map;
    DictionaryExtension::AddIfNotNull(map, "count", std::optional(3));
    DictionaryExtension::AddIfNotNull(map, "none", std::optional<int>());
    DictionaryExtension::AddIfNotNull(map, "text", "", "default");
    DictionaryExtension::AddIfNotNull(map, "empty", "");
    DictionaryExtension::AddIfNotNull(map, "type", std::optional(ItemType::other), std::nullopt);
    EXPECT_EQ(map.ToText(), R"({"count":3,"text":"default","type":"other"})");
    // Adding a key a second time throws, so the 3 is not silently replaced.
    EXPECT_THROW(DictionaryExtension::AddIfNotNull(map, "count", "again"), InvalidArgumentError);
}

}  // namespace
}  // namespace ombrik
