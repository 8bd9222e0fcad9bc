#include "items/ItemService.h"
#include "items/currencies/CurrencyService.h"
#include "platform/content/Assets.h"
#include "platform/draw/Sprite.h"
#include "run/hud/MiniBossCanvasController.h"
#include "tests/Game.h"

namespace ombrik {
namespace {

TEST_F(GameTest, WhatAMiniBossLeavesIsDealtAndClaimedOnce) {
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
}

}  // namespace
}  // namespace ombrik
