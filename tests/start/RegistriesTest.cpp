/*
 * Checks how a registry deals with a list that holds one asset twice and an empty entry.
 */
#include "start/spare/Registries.h"

#include "platform/content/Assets.h"
#include "tests/Game.h"

namespace ombrik {
namespace {

struct Chosen : TroopRegistry {
    using TroopRegistry::_assets;
};

TEST(RegistriesTest, FindsItsAssetsByTheirNames) {
    Engine::Reset();
    const auto caveman = Assets::Load<ScriptableTroop>("battle/troops/Caveman");
    Chosen registry;
    // Two of the four entries are the same asset, which costs one warning; GetAll still counts 4,
    // with the duplicate and the null.
    registry._assets = {caveman, nullptr, Assets::Load<ScriptableTroop>("battle/troops/Viking"), caveman};
    const LogCapture log;
    registry.InitializeAsync().Result();
    EXPECT_EQ(registry.Get(caveman->Name()), caveman);
    EXPECT_FALSE(registry.TryGet("Nobody"));
    EXPECT_THROW(registry.Get("Nobody"), NotFoundError);
    EXPECT_EQ(log.Messages(LogLevel::Warning).size(), 1) << "it stands there twice";
    EXPECT_EQ(registry.GetAll().size(), 4);
}

}  // namespace
}  // namespace ombrik
