#include "sdk_bridge/GrindleHelper.h"

#include "commerce/ads/RewardedADButtonController.h"
#include "framework/notifications/NotificationService.h"
#include "framework/notifications/Notifications.h"
#include "sdk_bridge/AccessProcess.h"
#include "tests/Content.h"
#include "tests/Game.h"

namespace ombrik {
namespace {

class GrindleHelperTest : public GameTest {};

struct VideoListener : Component {
    void Note(NotificationEventData) { Heard += "told "; }
    std::string Heard;
};

TEST_F(GrindleHelperTest, TellsOfTheEndOfAVideoAndSparesItDevelopersOnly) {
    int ended = 0, rewarded = 0;
    const auto countReward = [&](bool hasEarned) { rewarded += hasEarned; };
    GrindleHelper::OnRewardedVideoCompleted().Add([&] { ++ended; });
    GrindleHelper::ShowRewardedVideo(countReward, "test");
    EXPECT_EQ(rewarded, 0);
    EXPECT_TRUE(StepUntil([&] { return ended == 1 && rewarded == 1; }));

    for (const bool hasAccess : {false, true}) {
        GrindleHelper::SetDeactivateRV(true);
        if (hasAccess) AccessProcess::Trust();
        rewarded = 0;
        GrindleHelper::ShowRewardedVideo(countReward, "test");
        EXPECT_EQ(rewarded, hasAccess);
    }
}

TEST_F(GrindleHelperTest, AVideoIsPaidAndToldAlsoWhenItsButtonHasGone) {
    VideoListener listener;
    GetNotificationService()->Subscribe(NotificationMeta::RVWatched, &listener, &VideoListener::Note);
    const auto button = MakeObject(R"({"RewardedADButtonController": {"id": "Test"}})")
                            ->GetComponent<RewardedADButtonController>();
    button->OnRewardedADCompleted->Add([&](bool isEarned) { listener.Heard += isEarned ? "paid " : ""; });
    button->TryShowRewardedVideo("");  // the first one is still loading
    Engine::Step(0.1);
    Destroy(button->Owner());
    EXPECT_TRUE(StepUntil([&] { return listener.Heard == "paid told "; }));
}

}  // namespace
}  // namespace ombrik
