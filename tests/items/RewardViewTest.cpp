/*
 * Drives the reward views and the reward popup frame by frame and reads the result from the scene.
 * The provider turns an item, a drop or a reward into a view; the popup arranges such views,
 * brings up its close button after a while and, once closed, sends the icons flying. Each
 * Engine::Step here is one frame of 0.02 seconds, so 50 of them make a second of show. Checks made
 * too early see an unfinished popup.
 */
#include "common/names/ItemNames.h"
#include "framework/popups/Popup.h"
#include "framework/widgets/ScrollRectExtensions.h"
#include "items/ItemService.h"
#include "items/flight/FlyingCurrencyService.h"
#include "items/rewards/RewardSystem.h"
#include "items/views/RewardPopup.h"
#include "items/views/RewardView.h"
#include "items/views/RewardViewProvider.h"
#include "platform/content/Assets.h"
#include "platform/draw/Sprite.h"
#include "platform/motion/Particles.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/RectTransform.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "tests/Game.h"
#include "tests/LookOf.h"

namespace ombrik {
namespace {

using testing::ElementsAre;

class RewardViewTest : public GameTest {
protected:
    static std::string AmountOf(const Ref<RewardView>& view) {
        return view->Owner()->FindBelow("Amount")->GetComponent<Text>()->GetText();
    }
    // Counts components, not only objects, over the loaded scenes, so that a component left on an
    // object that is reused shows up as well.
    static std::size_t CountObjects() {
        std::size_t count = 0;
        for (const auto& scene : Scenes::Loaded()) {
            for (const auto& root : scene->Roots())
                count += root->GetComponentsInChildren<Component>(true).size();
        }
        return count;
    }

    Ref<SceneObject> row = SceneObject::Create("Row");
    RewardViewProvider& views = GetItemService()->RewardViewProvider();
};

TEST_F(RewardViewTest, EveryItemCanBeShown) {
    for (const auto& item : GetItemService()->GetAll<ItemSO>()) {
        const auto view = views.GetView(item, {}, row);
        EXPECT_EQ(view->ItemView()->ItemSO(), item);
        view->Despawn();
    }
    EXPECT_THAT(log.Messages(LogLevel::Error), testing::IsEmpty());
}

TEST_F(RewardViewTest, ShowsAmountsRangesAndTheLastOption) {
    const auto drop = [](DropRange amount) {
        AdvancedDrop drop;
        drop.Item = GetItemService()->Get(ItemNames::Diamonds);
        drop.Amount = amount;
        return drop;
    };
    // Equal bounds are written as one number.
    EXPECT_EQ(AmountOf(views.GetView(drop({5, 5}), row)), "5");
    EXPECT_EQ(AmountOf(views.GetView(drop({2, 4}), row)), "2-4");

    const auto rarity = [](int order) { return GetItemService()->GetRarity(order); };
    // Two rarities are given on purpose: the later one wins, while the icon option beside them
    // still applies.
    const RewardOptionList options{std::make_shared<RarityOption>(rarity(1)),
                                   std::make_shared<RarityOption>(rarity(3)),
                                   std::make_shared<IconOption>(Assets::Load<Sprite>("icons/Heart"))};
    const auto view = views.GetView(IReward{ItemNames::Diamonds, 1500, options, {}}, row);
    EXPECT_EQ(view->Rarity, rarity(3));
    EXPECT_THAT(LookOf(*view->Owner()), testing::HasSubstr("icons/Heart"));
    EXPECT_EQ(AmountOf(view), "1.5K");
}

TEST_F(RewardViewTest, ThePopupShowsTheRarestLastAndLeavesNothingBehind) {
    const auto epic = GetItemService()->GetRarity(3);
    // Amounts of 0 and -1 are left out, so three of the five appear. GearRock carries rarity 3 as
    // an option and lands between the other two gears, and the hammer moves from first to last.
    const std::vector<IReward> rewards{{ItemNames::GearThorHammer, 1, {}, {}},
                                       {ItemNames::BlueCoins, 0, {}, {}},
                                       {ItemNames::GearRock, 1, {std::make_shared<RarityOption>(epic)}, {}},
                                       {ItemNames::GearCaveman, 3, {}, {}},
                                       {ItemNames::Diamonds, -1, {}, {}}};
    std::vector<std::size_t> objects;
    // The first round is the yardstick and not the state before it, since whatever is kept for
    // reuse after it is no leak; growth from round to round is.
    for (int i = 0; i < 6; ++i) {
        const auto popup = Popup::New<RewardPopup>().Build();
        popup->Initialize(rewards, true);
        const auto button = popup->Owner()->FindBelow("CloseBtn");
        EXPECT_FALSE(button->IsActive());
        for (int frame = 0; frame < 100; ++frame) Engine::Step(0.02);
        std::vector<ItemNames> shown;
        for (const auto& view : popup->Owner()->GetComponentsInChildren<RewardView>())
            shown.push_back(view->ItemView()->ItemSO()->Id);
        EXPECT_THAT(shown,
                    ElementsAre(ItemNames::GearCaveman, ItemNames::GearRock, ItemNames::GearThorHammer));

        EventSystem::Click(button);
        EXPECT_FALSE(popup->IsOpen());
        // One frame passes before the flight is looked for, and the 200 frames after it, four
        // seconds, let the icons land before the count.
        Engine::Step(0.02);
        EXPECT_TRUE(FlyingCurrencyService::Instance()->HasActiveAnimations());
        for (int frame = 0; frame < 200; ++frame) Engine::Step(0.02);
        objects.push_back(CountObjects());
    }
    EXPECT_EQ(objects.front(), objects.back());
}

TEST_F(RewardViewTest, EachRewardFliesOnce) {
    RewardPopup::Present(
        GetItemService()->Reward().Claim(ItemNames::Diamonds, 3, TransactionLocation::Freebies));
    Engine::Step(0.02);
    Popup::TryGetActive<RewardPopup>()->Close();
    // Icons come and go over several frames, so the peak is kept. Three diamonds give three icons;
    // a second flight for the same claim would push it above 3.
    int most = 0;
    for (int frame = 0; frame < 100; ++frame) {
        Engine::Step(0.02);
        int flying = 0;
        for (const auto& icons : Scenes::FindAll<ParticleSystem>()) flying += icons->ParticleCount();
        most = std::max(most, flying);
    }
    EXPECT_EQ(most, 3);
}

TEST_F(RewardViewTest, NobodyClaimsBeforeTheBestIsSeen) {
    const auto popup = Popup::New<RewardPopup>().Build();
    popup->Initialize(std::vector<IReward>(8, {ItemNames::Diamonds, 1, {}, {}}), true);
    const auto isOffered = [&] { return popup->Owner()->FindBelow("CloseBtn")->IsActive(); };
    // With eight rewards the button is still hidden after 70 frames, 1.4 seconds, and there after
    // 100, 2 seconds.
    for (int frame = 0; frame < 70; ++frame) Engine::Step(0.02);
    EXPECT_FALSE(isOffered());
    for (int frame = 0; frame < 30; ++frame) Engine::Step(0.02);
    EXPECT_TRUE(isOffered());
}

TEST_F(RewardViewTest, ManyRewardsScrollUntilTheBestIsSeen) {
    const auto popup = Popup::New<RewardPopup>().Build();
    popup->Initialize(std::vector<IReward>(30, {ItemNames::Diamonds, 1, {}, {}}), true);
    const auto window = popup->Owner()->FindBelow("Body")->GetComponent<RectTransform>();
    const auto best = popup->Owner()->FindBelow("BestContainer")->GetComponent<RectTransform>();
    Engine::Step(0.02);
    // The best must start outside the window, or the last check would pass without scrolling at
    // all.
    EXPECT_FALSE(ScrollRectExtensions::RectContainsAnother(*window, *best));
    for (int frame = 0; frame < 200; ++frame) Engine::Step(0.02);
    EXPECT_TRUE(ScrollRectExtensions::RectContainsAnother(*window, *best));
}

}  // namespace
}  // namespace ombrik
