#include <filesystem>

#include "tests/run/Variant.h"

namespace ombrik {
namespace {

TEST_F(VariantTest, ARunGoesOnWithAnyRemoteValues) {
    for (const auto& file : std::filesystem::directory_iterator(Assets::Folder() + "/../tests/remote")) {
        const std::string name = file.path().stem();
        SCOPED_TRACE(name);
        Start(name);
        Fight();
        Play(3);
        Run().CheatWinWave(1);
        Play(0.5);
        EXPECT_TRUE(StepUntil(IsInShop));
    }
    EXPECT_THAT(log.Messages(LogLevel::Error), testing::IsEmpty());
}

}  // namespace
}  // namespace ombrik
