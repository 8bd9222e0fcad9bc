/*
 * Plays haptics through the service and through the default player and records which presets reach
 * the platform. The record is filled by a handler on the platform's event, so silence shows as a
 * missing entry.
 */
#include "common/haptics/HapticService.h"

#include <gmock/gmock.h>

#include "common/haptics/DefaultHapticPlayer.h"
#include "platform/core/Error.h"
#include "platform/scene/Engine.h"
#include "platform/sound/Haptics.h"
#include "sdk_bridge/AdsManager.h"

namespace ombrik {
namespace {

using testing::ElementsAre;

class HapticServiceTest : public testing::Test {
protected:
    HapticServiceTest() {
        Engine::Reset();
        Haptics::Played().Add([this](HapticPreset preset) { Played.push_back(preset); });
    }
    ~HapticServiceTest() override { Engine::Reset(); }

    std::vector<HapticPreset> Played;
};

TEST_F(HapticServiceTest, SwitchesHapticsOffWithTheFirstCall) {
    HapticService::SetEnabled(false);
    HapticService::Play(HapticIntensity::Soft);
    EXPECT_FALSE(Haptics::IsEnabled());
    HapticService::SetEnabled(true);
    // The platform was switched off by the first call, and switching the service on again doesn't
    // undo that, so this call is silent too.
    HapticService::Play(HapticIntensity::Soft);
    EXPECT_THAT(Played, ElementsAre());
}

TEST_F(HapticServiceTest, TheDefaultPlayerIsSilentWhileAnAdIsShown) {
    DefaultHapticPlayer player;
    player.Play(HapticIntensity::Strong);
    AdsManager::RewardedVideo().OnShow.Raise();
    player.Play(HapticIntensity::Soft);
    // What was asked for during the ad is dropped and isn't made up for now.
    AdsManager::RewardedVideo().OnClosed.Raise();
    player.Play(HapticIntensity::Failure);
    EXPECT_THAT(Played, ElementsAre(HapticPreset::HeavyImpact, HapticPreset::Failure));
    EXPECT_THROW(player.Play(HapticIntensity(8)), OutOfRangeError);
}

}  // namespace
}  // namespace ombrik
