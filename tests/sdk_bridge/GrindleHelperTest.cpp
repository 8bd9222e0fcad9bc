/*
 * Follows a rewarded video from the request to the payment, the notification and the stored
 * wallet. The answer comes some frames after the request, so the tests step the engine until it is
 * there, and in between they take away the button or pause the game. The payment has to survive
 * both.
 */
#include "sdk_bridge/GrindleHelper.h"

#include "commerce/ads/RewardedADButtonController.h"
#include "common/names/ItemNames.h"
#include "framework/notifications/NotificationService.h"
#include "framework/notifications/Notifications.h"
#include "items/ItemService.h"
#include "items/rewards/RewardSystem.h"
#include "persistence/NakamaStorage.h"
#include "persistence/RecordText.h"
#include "persistence/players/PlayerProfileManager.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/session/NakamaManager.h"
#include "sdk_bridge/AccessProcess.h"
#include "server_client/NakamaHttpClient.h"
#include "server_client/messages/Storage.h"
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
    // The answer must not come within the call itself; the caller is paid in a later frame.
    EXPECT_EQ(rewarded, 0);
    EXPECT_TRUE(StepUntil([&] { return ended == 1 && rewarded == 1; }));

    for (const bool hasAccess : {false, true}) {
        GrindleHelper::SetDeactivateRV(true);
        if (hasAccess) AccessProcess::Trust();
        rewarded = 0;
        GrindleHelper::ShowRewardedVideo(countReward, "test");
        // With videos deactivated, a developer is paid within the call. Without access the flag
        // has no such effect and the count is still 0 here. No frame passes between the two
        // rounds, so the first video cannot pay into the second.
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
    // The button is destroyed while its video is pending, yet its callback still runs, and it runs
    // before the notification.
    EXPECT_TRUE(StepUntil([&] { return listener.Heard == "paid told "; }));
}

TEST_F(GrindleHelperTest, WhatAVideoPaysIsOnTheServerWhenThePlayerGoesOnElsewhere) {
    const auto manager = NakamaManager::Instance();
    StepUntil([&] { return manager->PlayerProfileManager()->PlayerProfile().has_value(); });
    bool isPaid = false;
    GrindleHelper::ShowRewardedVideo(
        [&](bool) {
            isPaid = true;
            GetItemService()->Reward().Claim(ItemNames::Diamonds, 20, TransactionLocation::Freebies);
        },
        "test");
    Engine::SetPaused(true);  // the ad covers the game
    Engine::SetPaused(false);
    ASSERT_TRUE(StepUntil([&] { return isPaid; }));
    // This pause comes right after the payment, without a frame in between, and has to bring the
    // wallet to the server. The earlier pause came before the payment and had no diamonds to save.
    Engine::SetPaused(true);

    // Reads through the client and not from the local save, so the 20 diamonds are found only if
    // they have reached the storage.
    const auto answer = manager->GetClient().ReadStorageObjectsAsync(ReadStorageObjectsRequest{
        {{NakamaStorage::CollectionName, CurrencySave::StaticType().Name(), manager->UserId()}}});
    ASSERT_TRUE(StepUntil([&] { return answer.IsDone(); }));
    const auto stored = answer.Result()->Objects;
    ASSERT_EQ(stored.size(), 1u);
    CurrencySave wallet;
    ReadRecord(wallet, *stored[0].Value);
    EXPECT_EQ(wallet.Currencies[ItemNames::Diamonds].Amount, 20);
}

}  // namespace
}  // namespace ombrik
