/*
 * Plays the demo scene as a user would, finding objects by name, clicking them, and then comparing
 * the inventory, the popups and the debug screen with what was offered. The fixture loads the
 * scene anew for each of its tests and, once the test is over, also demands a log without errors
 * or exceptions. Purchases finish some frames after the click, so their results are awaited with
 * StepUntil. The last test needs no scene and drives the operators on a clock of its own.
 */
#include "liveops/sample/TeskerLiveDemo.h"

#include "liveops/conditions/Conditions.h"
#include "liveops/debugger/DebugScreen.h"
#include "liveops/debugger/SubHeaders.h"
#include "liveops/debugger/TeskerLiveDebugger.h"
#include "liveops/offers/FeatureClient.h"
#include "liveops/offers/Spin.h"
#include "liveops/package/PersistentData.h"
#include "liveops/package/TeskerLive.h"
#include "liveops/payments/InventorySystem.h"
#include "liveops/sample/FeaturePopup.h"
#include "liveops/sample/GameShopUI.h"
#include "liveops/sample/OfferBadges.h"
#include "liveops/sample/SampleOperators.h"
#include "platform/content/Assets.h"
#include "platform/core/Clock.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/TextInput.h"
#include "tests/Game.h"

namespace ombrik::Tesker {
namespace {

// Runs the demo, like `./play --scene TeskerLive`.
class TeskerLiveDemoTest : public testing::Test {
protected:
    TeskerLiveDemoTest() {
        Engine::Reset();
        Scenes::Load("TeskerLive");
        // Throwing here keeps the test body from running on a half-loaded scene, where the lookups
        // would find nothing.
        if (!StepUntil([] { return TeskerLive::IsInitialized(); })) throw Error("The demo does not start.");
        Step();
    }
    ~TeskerLiveDemoTest() override {
        // The members outlive this body, so the log can still be read here.
        EXPECT_THAT(log.Messages(LogLevel::Error), testing::IsEmpty());
        EXPECT_THAT(log.Messages(LogLevel::Exception), testing::IsEmpty());
        Engine::Reset();
    }

    static void Step() {
        for (int frame = 0; frame < 3; ++frame) Engine::Step(0.02);
    }
    // False means that nothing below has this name or that the click was not taken. The frames
    // pass either way, so callers see the state after the click.
    static bool Click(const Ref<SceneObject>& below, const std::string& name) {
        const auto target = below->FindBelow(name);
        const bool isClicked = target && EventSystem::Click(target);
        Step();
        return isClicked;
    }
    // Opens an offer by a click on its badge.
    static Ref<SceneObject> Open(const std::string& id) {
        for (const auto& badge :
             Scenes::FindFirst<OfferBadgesManagerUI>()->Owner()->GetComponentsInChildren<OfferBadgeUI>())
            if (badge->Feature()->Id == id) EventSystem::Click(badge->Owner());
        Step();
        // Null if no badge has the id or its click opened nothing, so callers assert the result
        // before they use it.
        const auto popup = Scenes::FindFirst<FeaturePopup>();
        return popup ? popup->Owner() : nullptr;
    }
    static bool IsOpen() { return bool(Scenes::FindFirst<FeaturePopup>()); }

    LogCapture log;
};

TEST_F(TeskerLiveDemoTest, EachKindOfOfferGivesWhatItShows) {
    InventorySystem::AddItem("Diamonds", 100);
    struct Case {
        std::string Offer, Price, Item;
        int Amount, Diamonds;
    };
    // The cases share one inventory, so their order matters and the amounts are running totals. Of
    // the 100 diamonds the first two offers take 20 each (80, then 60), the next two take none,
    // and the last adds 20 (80). BlueCoins likewise go from 1000 to 2000 to 2200.
    for (const Case& offer : {Case{"demoGems", "PurchaseButton", "BlueCoins", 1000, 80},
                              {"demoSet", "Price", "BlueCoins", 2000, 60},
                              {"demoEndless", "Price", "BlueCoins", 2200, 60},
                              {"demoStore", "PurchaseButton", "GearSnowBunny", 1, 60},
                              {"demoVideo", "PurchaseButton", "Diamonds", 80, 80}}) {
        const auto popup = Open(offer.Offer);
        ASSERT_TRUE(popup) << offer.Offer;
        ASSERT_TRUE(Click(popup, offer.Price)) << offer.Offer;
        EXPECT_TRUE(StepUntil([&] { return InventorySystem::GetItemAmount(offer.Item) == offer.Amount; }))
            << offer.Offer;
        EXPECT_EQ(InventorySystem::GetItemAmount("Diamonds"), offer.Diamonds) << offer.Offer;
        if (IsOpen()) Click(popup, "CloseButton");
        EXPECT_FALSE(IsOpen()) << offer.Offer;
    }
}

TEST_F(TeskerLiveDemoTest, TheShopGivesWhatItSells) {
    // The shop object is already in the scene before the button shows it, so it can be looked up
    // first.
    const auto shop = Scenes::FindFirst<Shop::GameShopUI>()->Owner();
    ASSERT_TRUE(Click(TeskerLiveDemo::Instance()->Owner(), "ShopButton"));
    ASSERT_TRUE(Click(shop, "ButtonProductUI"));
    EXPECT_TRUE(StepUntil([] { return InventorySystem::GetItemAmount("Diamonds") == 50; }));
    Step();
    EXPECT_FALSE(shop->FindBelow("LoadingScreen")->IsActive());
}

TEST_F(TeskerLiveDemoTest, AWheelStopsAtWhatItGives) {
    InventorySystem::AddItem("Diamonds", 20);
    const auto wheel =
        std::dynamic_pointer_cast<Spin>(TeskerLive::FeatureClient()->GetFeatureById("demoWheel"));
    auto popup = Open("demoWheel");
    ASSERT_TRUE(Click(popup, "SpinButton"));
    const auto reroll = popup->FindBelow("RerollButton");
    ASSERT_TRUE(StepUntil([&] { return reroll->IsActiveInHierarchy(); }));
    const int first = wheel->RewardIndex();
    ASSERT_TRUE(Click(popup, "RerollButton"));
    // The second turn costs 5 of the 20 diamonds.
    EXPECT_EQ(InventorySystem::GetItemAmount("Diamonds"), 15);
    // The new reward is settled at the click, while the wheel still has to turn. The button comes
    // back when it stands.
    EXPECT_NE(wheel->RewardIndex(), first);
    ASSERT_TRUE(StepUntil([&] { return reroll->IsActiveInHierarchy(); }));
    Click(popup, "CloseButton");

    popup = Open("demoWheel");  // it still points at the same reward
    // A copy, since claiming the reward below clears it from the wheel.
    const auto obtained = wheel->RewardObtained()->Items.at(0);
    EXPECT_EQ(popup->FindBelow("RewardDisplayText")->GetComponent<Text>()->GetText(),
              std::to_string(obtained.Quantity) + " " + obtained.Item->Name);
    // The middle of the won slice points up. More than half a slice to either side is another reward.
    const auto slice =
        popup->FindBelow("WheelTransform")->Child(wheel->RewardIndex())->FindBelow("ContentPivot");
    const Vec3 up = slice->ToWorld({0, 100, 0}) - slice->ToWorld({});
    // With 8 slices of 45 degrees, the middle of the slice may lean at most 22.5 degrees from
    // upright. The cosine of that is about 0.924, so an arrow of length 100 must rise by more than
    // 92.4.
    EXPECT_GT(up.Y, up.Length() * std::cos(360.0f / 8 / 2 * 3.1416f / 180));
    // The reward may be something he already owns, such as the 15 diamonds left, so only the
    // increase counts.
    const int before = InventorySystem::GetItemAmount(obtained.Item->Name);
    ASSERT_TRUE(Click(popup, "PurchaseButton"));
    EXPECT_TRUE(StepUntil(
        [&] { return InventorySystem::GetItemAmount(obtained.Item->Name) == before + obtained.Quantity; }));
    Click(popup, "RewardWindowCloseButton");
    EXPECT_EQ(wheel->RewardIndex(), -1);
}

TEST_F(TeskerLiveDemoTest, DevelopersSeeAndChangeWhatWasLoaded) {
    TeskerLiveDebuggerManager::ShowDebugScreen();
    Step();
    const auto screen = DebugScreen::Instance()->Owner();
    const auto client = TeskerLive::FeatureClient();
    const auto offers = screen->FindBelow("ActiveOffers")->GetComponent<OffersSubHeader>();
    ASSERT_EQ(offers->LiveDebugUis.size(), client->GetActiveFeatures().size());

    const auto chain = client->GetFeatureById("midweek");
    // Edits the "Days" row of every feature on the screen, hidden rows included. Only "midweek" is
    // checked afterwards.
    for (const auto& row : screen->GetComponentsInChildren<DebuggerKeyInputPair>(true)) {
        if (row->Owner()->FindBelow("KeyText")->GetComponent<Text>()->GetText() != "Days") continue;
        row->Owner()->GetComponentInChildren<TextInput>(true)->EndEdit.Raise("Monday, tuesday");
    }
    const auto time = chain->GetCondition<TimeConditions>();
    // 21 December 2026 is a Monday and the 23rd a Wednesday. The lower-case "tuesday" must not
    // spoil the list.
    EXPECT_TRUE(time->IsActiveDay(DateTime(2026, 12, 21)) && !time->IsActiveDay(DateTime(2026, 12, 23)));

    // Shows the new features after a reload.
    TeskerLive::Reload().Forget();
    ASSERT_TRUE(StepUntil([] { return TeskerLive::IsInitialized(); }));
    TeskerLiveDebuggerManager::ShowDebugScreen();
    // A Ref turns false when its object is destroyed, so the old screen must be gone before the
    // next frame.
    EXPECT_FALSE(screen);
    Step();
    const auto trigger = DebugScreen::Instance()->Owner()->GetComponentInChildren<TriggerButton>();
    EXPECT_TRUE(EventSystem::Click(trigger->Owner()));
    EXPECT_TRUE(IsOpen());
}

TEST_F(TeskerLiveDemoTest, AThousandOffersComePageByPage) {
    TeskerLiveDebuggerManager::ShowDebugScreen();
    std::vector<std::shared_ptr<IFeature>> features(120);
    for (auto& feature : features) feature = std::make_shared<Offer>();
    const auto list = SceneObject::Create("List");
    const auto header = Instantiate(Assets::Load<SceneObject>("liveops/debugger/OffersSubHeader"))
                            ->GetComponent<OffersSubHeader>();
    header->Init(features, list);
    const auto pages = list->GetComponentInChildren<TeskerLivePaginationDebugger>();
    // Going back from the first page must change nothing.
    pages->PreviousPage();
    std::vector<std::size_t> sizes;
    // Each size is noted before the page is turned. 120 offers make pages of 50, 50 and 20, and
    // turning past the third stays there, which gives the second 20.
    for (int page = 0; page < 4; ++page, pages->NextPage()) sizes.push_back(header->LiveDebugUis.size());
    EXPECT_THAT(sizes, testing::ElementsAre(50, 50, 20, 20));
    EXPECT_EQ(pages->Owner()->FindBelow("Counter")->GetComponent<Text>()->GetText(), "3/3");
}

TEST(SampleOperatorsTest, OffersTakeTurnsAndHaveCountdowns) {
    DateTime now(2026, 3, 2, 23, 50);
    Engine::Reset();
    // The clock reads the local variable by reference, so adding to now moves the time for all
    // operators. It must not be asked again once the test has returned.
    Clock::ReplaceUtc([&] { return now; });
    Clock::ReplaceLocalOffset([](DateTime) { return TimeSpan(); });
    PersistentData blackboard("offer");
    const auto offer = std::make_shared<Offer>();
    offer->Tags = {"Rotation_A"};
    ActivationDecorator(blackboard).OnStatusChanged("Shown", offer);

    // False can mean invalid arguments as well as an unmet condition.
    const auto isTrue = [&]<class Operator>(Operator check, const std::vector<std::string>& arguments) {
        check.Mount(arguments, &blackboard);
        return check.IsValid() && check.Evaluate(&blackboard);
    };
    now += TimeSpan::FromMinutes(15);  // over midnight
    // The offer was shown at 23:50 and it is now 00:05, so 15 minutes have passed: within 30, but
    // beyond 10. With "true" as the second argument the same ten minutes give the opposite answer.
    EXPECT_TRUE(isTrue(CountdownCondition(), {"00:30", "false"}));
    EXPECT_FALSE(isTrue(CountdownCondition(), {"00:10", "false"}));
    EXPECT_TRUE(isTrue(CountdownCondition(), {"00:10", "true"}));
    // A new day counts from midnight, although only 15 minutes have passed.
    EXPECT_TRUE(isTrue(RotationCondition(), {"1", "2", "Daily"}));
    EXPECT_TRUE(isTrue(RotationCondition(), {"0", "1", "Weekly"}));
    now += TimeSpan::FromDays(6);
    // It is now Monday, 9 March, 00:05. That is less than seven full days after the offer was
    // shown, but already in the next calendar week.
    EXPECT_TRUE(isTrue(RotationCondition(), {"1", "1", "Weekly"}));
    EXPECT_FALSE(isTrue(RotationCondition(), {"0", "-1", "Daily"}));
    Engine::Reset();
}

}  // namespace
}  // namespace ombrik::Tesker
