#include "common/RemoteConfigService.h"
#include "common/config/MissionsAndChests.h"
#include "items/ItemService.h"
#include "items/currencies/CurrencyService.h"
#include "items/rewards/RewardSystem.h"
#include "platform/content/Assets.h"
#include "platform/draw/Sprite.h"
#include "run/hud/MiniBossCanvasController.h"
#include "tests/Game.h"

namespace ombrik {
namespace {

TEST_F(GameTest, WhatAMiniBossLeavesIsDealtAndClaimedOnce) {
    const auto chests = GetRemoteConfiguration<DailyChestConfig>();
    chests->Enable = true;
    chests->UnlockChapter = chests->UnlockLevel = 1;
    Ref<MiniBossCanvasController> popup;
    Popup::New<MiniBossCanvasController>().OnOpen([&](MiniBossCanvasController& opened) {
        opened.Initialize(Assets::Load<Sprite>("battle/units/DemonKingHead"), false);
        popup = &opened;
    });
    ASSERT_TRUE(StepUntil([&] { return bool(popup); }));
    const auto claim = popup->Owner()->FindBelow("Claim");
    EXPECT_FALSE(claim->IsActive());
    ASSERT_TRUE(StepUntil([&] { return claim->IsActive(); }));

    const auto gems = GetWallet()->Get(ItemNames::Diamonds);
    const double before = gems->Amount();
    popup->OnClaimPressed();
    EXPECT_GT(gems->Amount(), before);
    const double after = gems->Amount();
    popup->OnClaimPressed();
    EXPECT_EQ(gems->Amount(), after);
    EXPECT_FALSE(popup->IsOpen());
    // What makes chests better waits for the end of the run.
    EXPECT_EQ(GetWallet()->GetAmount(ItemNames::BossGem), 0);
    const auto pending = GetItemService()->Reward().GetPendingRewards();
    ASSERT_EQ(pending.size(), 1u);
    EXPECT_EQ(pending[0].Id, ItemNames::BossGem);
}

}  // namespace
}  // namespace ombrik
