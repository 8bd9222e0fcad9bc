/*
 * Plays the mini-boss chest popup inside a running game and checks what a claim pays, when the
 * condition of winning is shown and how near a tap must be to a trophy. The first two tests switch
 * chests on in the remote configuration before they open the popup, while the third reaches it
 * through the input of a trophy on the field. Game time passes only as the engine is stepped, so
 * whatever appears later is awaited with StepUntil.
 */
#include "battlefield/stage/CameraManager2D.h"
#include "common/names/ItemNames.h"
#include "common/pooling/ResourceManager.h"
#include "framework/RemoteConfigService.h"
#include "items/ItemService.h"
#include "items/currencies/CurrencyService.h"
#include "items/rewards/RewardSystem.h"
#include "platform/content/Assets.h"
#include "platform/draw/Camera.h"
#include "platform/draw/Display.h"
#include "platform/draw/Sprite.h"
#include "platform/input/Input.h"
#include "progression/chests/ChestConfigs.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/hud/MiniBossCanvasController.h"
#include "run/hud/MiniBossCollectableHead.h"
#include "tests/Game.h"

namespace ombrik {
namespace {

TEST_F(GameTest, WhatAMiniBossLeavesIsDealtAndClaimedOnce) {
    const auto chests = GetRemoteConfiguration<DailyChestConfig>();
    chests->Enable = true;
    chests->UnlockChapter = chests->UnlockLevel = 1;
    // Filled by the open callback, so it is both the way to the popup and the sign that it has
    // opened.
    Ref<MiniBossCanvasController> popup;
    Popup::New<MiniBossCanvasController>().OnOpen([&](MiniBossCanvasController& opened) {
        opened.Initialize(Assets::Load<Sprite>("battle/units/DemonKingHead"), false);
        popup = &opened;
    });
    ASSERT_TRUE(StepUntil([&] { return bool(popup); }));
    const auto claim = popup->Owner()->FindBelow("Claim");
    // The button is hidden at first and appears by itself after a while, so the claim has to wait
    // for it.
    EXPECT_FALSE(claim->IsActive());
    ASSERT_TRUE(StepUntil([&] { return claim->IsActive(); }));

    const auto gems = GetWallet()->Get(ItemNames::Diamonds);
    const double before = gems->Amount();
    popup->OnClaimPressed();
    EXPECT_GT(gems->Amount(), before);
    const double after = gems->Amount();
    // A second press must pay nothing. Diamonds go straight to the wallet, so the amount after the
    // first press is already final.
    popup->OnClaimPressed();
    EXPECT_EQ(gems->Amount(), after);
    EXPECT_FALSE(popup->IsOpen());
    // Items that improve chests are only given at the end of the run.
    EXPECT_EQ(GetWallet()->GetAmount(ItemNames::BossGem), 0);
    // Exactly one entry also shows that the second press hasn't queued the gem again.
    const auto pending = GetItemService()->Reward().GetPendingRewards();
    ASSERT_EQ(pending.size(), 1u);
    EXPECT_EQ(pending[0].Id, ItemNames::BossGem);
}

TEST_F(GameTest, GemsOfAChestNeedAVictoryOnlyWhileTheRunCanStillBeLost) {
    const auto chests = GetRemoteConfiguration<DailyChestConfig>();
    chests->Enable = true;
    chests->UnlockChapter = chests->UnlockLevel = 1;
    const auto progress = GameProgressManager::Instance();
    // With no fight won the text must show, and with all fights of the run won it must be hidden.
    for (const int won : {0, progress->FightCount()}) {
        progress->Recall(won, 0);
        Popup::New<MiniBossCanvasController>().Build();
        ASSERT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<MiniBossCanvasController>()); }));
        const auto popup = Popup::TryGetActive<MiniBossCanvasController>();
        EXPECT_EQ(popup->Owner()->FindBelow("IfWonText")->IsActive(), won == 0);
        popup->OnClaimPressed();
        // The old popup has to be gone, or the next round could find it in place of its own.
        StepUntil([&] { return !popup; });
    }
}

// The tap comes long before the trophy is collected by itself.
TEST_F(GameTest, ATapNearATrophyCollectsItOnScreensOfAnyShape) {
    // The limit lies between 1.4 and 1.6 world units. The near tap stands last because nothing
    // closes the popup it opens, which would spoil the check of a later round.
    for (const auto& [distance, width, height] :
         {std::tuple(1.6f, 720, 1280), {1.6f, 1024, 768}, {1.6f, 2400, 1080}, {1.4f, 720, 1280}}) {
        Display::SetSize(width, height);
        Engine::Step(1.0 / 60);
        const auto head = ResourceManager::SpawnFromPool("MiniBossHead", {0, 0, 0});
        head->GetComponent<MiniBossCollectableHead>()->Initialize(nullptr, false, {});
        for (int i = 0; i < 100; ++i) Engine::Step(1.0 / 60);
        const auto camera = CameraManager2D::Instance()->Cam();
        EXPECT_TRUE(camera->Bounds().Contains(Vec2::Of(head->Position()) - Vec2{0, 0.8f})) << width;
        // The point is chosen in the world and then converted to the screen, so the distance means
        // the same at each resolution.
        Input::Press(Vec2::Of(camera->WorldToScreen(head->Position() + Vec3{0, distance, 0})));
        Engine::Step(1.0 / 60);
        Input::Release();
        for (int i = 0; i < 3; ++i) Engine::Step(1.0 / 60);
        EXPECT_EQ(bool(Popup::TryGetActive<MiniBossCanvasController>()), distance < 1.5f) << distance;
        Destroy(head);
    }
}

}  // namespace
}  // namespace ombrik
