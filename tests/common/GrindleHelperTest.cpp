/*
 * Shows a rewarded video and counts its end and its reward, which arrive in later frames, then
 * switches the videos off and looks who is rewarded without one.
 */
#include "common/GrindleHelper.h"

#include "platform/system/Preferences.h"
#include "tests/Game.h"

namespace ombrik {
namespace {

class GrindleHelperTest : public GameTest {};

TEST_F(GrindleHelperTest, TellsOfTheEndOfAVideoAndSparesItDevelopersOnly) {
    int ended = 0, rewarded = 0;
    const auto countReward = [&](bool hasEarned) { rewarded += hasEarned; };
    GrindleHelper::OnRewardedVideoCompleted().Add([&] { ++ended; });
    GrindleHelper::ShowRewardedVideo(countReward, "test");
    EXPECT_EQ(rewarded, 0);
    EXPECT_TRUE(StepUntil([&] { return ended == 1 && rewarded == 1; }));

    for (const bool hasAccess : {false, true}) {
        GrindleHelper::SetDeactivateRV(true);
        Preferences::SetInt("DeveloperAccess", hasAccess);
        rewarded = 0;
        GrindleHelper::ShowRewardedVideo(countReward, "test");
        // No frame passes after the call, so a reward counted here came without a video.
        EXPECT_EQ(rewarded, hasAccess);
    }
}

}  // namespace
}  // namespace ombrik
