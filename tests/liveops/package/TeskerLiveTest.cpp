/*
 * Starts the package as a game does and follows it from the addresses of its requests through
 * purchases and reloads to analytics and the shop. Begin publishes the offers to the local server
 * and initializes TeskerLive with the inventory bridge. TestedDevice stands in for the Grindle
 * backend, supplies the values that go into addresses and collects analytics, while Shown notes
 * the ids of features instead of displaying them. Events returns the names added since its last
 * call, so a call whose result is dropped marks where the part under test begins.
 */
#include "liveops/package/TeskerLive.h"

#include "liveops/conditions/OperatorFactory.h"
#include "liveops/offers/FeatureSet.h"
#include "liveops/offers/Spin.h"
#include "liveops/package/TeskerLiveSettings.h"
#include "liveops/payments/InventorySystem.h"
#include "liveops/payments/TeskerLiveBridge.h"
#include "liveops/payments/TransactionRegistry.h"
#include "liveops/shop/ShopManager.h"
#include "liveops/tracking/OfferEvents.h"
#include "platform/system/Build.h"
#include "platform/system/Device.h"
#include "sdk_bridge/LocalGrindleBackend.h"
#include "tests/liveops/offers/Offers.h"

namespace ombrik::Tesker {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// A device that takes part in a test of remote values, or uses a sandbox.
class TestedDevice : public LocalGrindleBackend {
public:
    // State is returned by reference, so what a test changes in it counts for the next address.
    const PlaxonPersistentData& RemoteConfigState() const override { return State; }
    // The space and the ampersand must arrive escaped, as user%20id=a%26b; otherwise the ampersand
    // would begin another parameter.
    std::map<std::string, std::string> RequestParameters() const override { return {{"user id", "a&b"}}; }

    PlaxonPersistentData State;
};

class Shown : public IUIFactory {
public:
    void ShowFeature(const std::shared_ptr<IFeature>& feature) override { Ids.push_back(feature->Id); }
    std::vector<std::string> Ids;
};

class TeskerLiveTest : public OffersTest {
protected:
    TeskerLiveTest() {
        auto owned = std::make_unique<TestedDevice>();
        // Grindle owns the backend after the move and device merely points to it, so it must not
        // be used once another backend is set.
        device = owned.get();
        Grindle::SetBackend(std::move(owned));
    }
    // The offers are put into the array as raw text, so several of them have to be joined with
    // commas. The rewards refer to the item "coins", which is why it is published along with them.
    void Begin(const std::string& offers) {
        Publish(R"({"items": [{"id": "coins", "name": "coins"}], "offers": [)" + offers + "]}");
        Finish(
            TeskerLive::Initialize(std::make_shared<TeskerLiveBridge>(), nullptr, nullptr, shown, nullptr));
    }
    // The names of the analytics events about offers since the last call.
    std::vector<std::string> Events() {
        std::vector<std::string> names;
        // _seen goes on from call to call. Records that are filtered out are passed over too and
        // don't turn up later.
        for (; _seen < device->Records().size(); ++_seen) {
            const AnalyticsRecord& record = device->Records()[_seen];
            if (record.Kind == "custom" && record.Name != "teskerlive_offer_config_status")
                names.push_back(record.Name);
        }
        return names;
    }
    // Unlike Events this doesn't filter: it is the newest record of any kind, and there must be at
    // least one.
    const Json& Last() const { return device->Records().back().Properties; }

    TestedDevice* device;
    std::shared_ptr<Shown> shown = std::make_shared<Shown>();

private:
    std::size_t _seen = 0;
};

// A piece of an object without its outer braces, to be placed after a comma as the last member.
// Being a plain pointer, it can be joined with + to a std::string but not to another literal.
constexpr const char* Coins = R"("reward": {"hashId": "h", "items": [{"itemId": "coins", "quantity": 5}]})";
std::string Free(const std::string& id) {
    return R"({"type": "1PO", "id": ")" + id +
           R"(", "name": "N", "triggers": ["t"], "price": {"type": "FREE"}, )" + Coins + "}";
}

TEST_F(TeskerLiveTest, TheAddressSaysWhoAsks) {
    OfferUrlHandler offers;
    EXPECT_EQ(
        offers.GetURL(),
        "local://live/api/offers?user%20id=a%26b&bundle_id=com.ombrik.game&app_version=" + build::Version() +
            "&platform=android&date_time=2025-06-04T12%3A00%3A00.000Z&tl_version=3.4.1");
    EXPECT_EQ(ShopUrlHandler().GetURL(), "local://live/shops/com.ombrik.game/default.json");

    // A saved sandbox changes the address as a whole: the parameters of the device and the saved
    // version are left out.
    device->State.SavedAppId = "app";
    device->State.SavedVersionId = "7";
    device->State.SavedSandbox = {"box", "A sandbox", {}};
    EXPECT_EQ(offers.GetURL(), "local://live/api/offers/sandboxes?appId=app&sandboxId=box&tl_version=3.4.1");

    const std::string simulation =
        "local://live/api/offers/simulations?appId=app&platform=android&appVersion=" + build::Version() +
        "&versionId=7";
    // The sandbox is still saved here, so segments take precedence over it.
    device->State.SavedSegments = {{"s1", ""}, {"s2", ""}};
    // Tests and cohorts go together. Two tests with one cohort are both left out of the address;
    // with the second cohort both lists appear.
    device->State.SavedABTests = {{"t1", ""}, {"t2", ""}};
    device->State.SavedCohorts = {{"c1", ""}};
    EXPECT_EQ(offers.GetURL(), simulation + "&segments=s1,s2&tl_version=3.4.1");
    device->State.SavedCohorts = {{"c1", ""}, {"c2", ""}};
    EXPECT_EQ(offers.GetURL(), simulation + "&segments=s1,s2&abTestId=t1,t2&cohortId=c1,c2&tl_version=3.4.1");
    // The wip status takes the place of the saved version 7. The shop sends the bundle id as its
    // appId, not the saved "app".
    device->State.SavedStatus = PlaxonStatus::wip;
    EXPECT_THAT(
        ShopUrlHandler().GetURL(),
        testing::EndsWith("/api/shop/simulations?appId=com.ombrik.game&versionId=wip&shopId=default"));
}

TEST_F(TeskerLiveTest, ARequestEndsWithAnAnswerOrItsTime) {
    // A refusal by the server becomes an error message made of the address, the reason and the
    // details, and the text stays empty so that it can't be taken for a configuration.
    Publish(R"({"success": false, "reason": "R", "details": "D"})");
    const std::string address = "local://live/api/offers";
    ConfigResponse answer = Finish(ConfigLoader::GetConfigAsync(address));
    EXPECT_EQ(answer.ErrorMessage, "error : " + address + ", R. D");
    EXPECT_EQ(answer.Text, "");
    // With a limit of 0 the time is over before an answer is taken; -1 stands where a response
    // code would be.
    answer = Finish(ConfigLoader::GetConfigAsync(address, 0));
    EXPECT_TRUE(answer.HasTimeout);
    EXPECT_EQ(answer.ResponseCode, -1);
    EXPECT_EQ(Finish(ConfigLoader::GetConfigAsync("local://live/elsewhere")).ResponseCode, 501);
    Device::SetInternetReachable(false);
    // Without a connection the task is done on return. Finish isn't used, since it would step
    // frames and hide a task that waits.
    const Task<ConfigResponse> offline = ConfigLoader::GetConfigAsync(address);
    EXPECT_TRUE(offline.IsDone());
}

TEST_F(TeskerLiveTest, AReloadBeginsAnewWithTheSameGame) {
    int starts = 0;
    TeskerLive::SubscribeOnInitFinishedEvent([&] { ++starts; });
    Begin(Free("a"));
    // Kept beyond the reload to show later that a feature of the replaced client can still change
    // its status.
    const auto old = TeskerLive::FeatureClient();
    old->Trigger("t");
    EXPECT_THAT(shown->Ids, ElementsAre("a"));

    Publish(R"({"items": [{"id": "coins", "name": "coins"}], "offers": [)" + Free("b") + "]}");
    const Task<> reload = TeskerLive::Reload();
    // The new client is in place as soon as the reload begins, but it has no configuration until
    // the task is done.
    EXPECT_FALSE(TeskerLive::FeatureClient()->HasConfiguration());
    Finish(reload);
    // The listener was added once and is called for the reload as well. The UI factory is kept
    // too, as the next trigger adds "b" to the same list.
    EXPECT_EQ(starts, 2);
    TeskerLive::FeatureClient()->Trigger("t");
    EXPECT_THAT(shown->Ids, ElementsAre("a", "b"));
    old->GetFeatureById("a")->SetStatus(FeatureStatus::Closed);  // its popup is still open after the reload

    // As after a restart: earlier listeners aren't called.
    Finish(TeskerLive::Initialize(nullptr, nullptr, nullptr, nullptr, nullptr));
    EXPECT_EQ(starts, 2);
    // Initialization is already finished, so a late listener is called at once.
    TeskerLive::SubscribeOnInitFinishedEvent([&] { ++starts; });
    EXPECT_EQ(starts, 3);
}

TEST_F(TeskerLiveTest, AnInterruptedPurchaseComesBackToItsOffer) {
    const std::string chain =
        R"({"type": "NPO", "id": "chain", "triggers": ["t"], "isChained": true,
        "buyAllPrice": {"type": "IAP", "productId": "all"}, "Features": [
        {"type": "1PO", "id": "step", "price": {"type": "IAP", "productId": "p"}, )" +
        std::string(Coins) + "}]}";
    Begin(chain);
    // Looks the chain up again on each call, because a reload builds new feature objects and an
    // earlier pointer would belong to the old client.
    const auto buy = [] {
        const auto feature =
            std::dynamic_pointer_cast<NPO>(TeskerLive::FeatureClient()->GetFeatureById("chain"));
        feature->SelectedFeature = feature->Features[0];
        return feature;
    };
    // A store price stays open after Purchase until the payment is confirmed, so the reload below
    // comes in the middle of it.
    buy()->Purchase();
    Finish(TeskerLive::Reload());
    const auto feature = buy();
    // Confirms the payment in place of the store. The transaction outlived the reload, and its
    // result has to reach the chain of the new client.
    TransactionRegistry::GetTransactionBySKU("p")->ValidatePayment();
    // The chain has a single step, so buying it ends the first cycle and the count goes to 2.
    EXPECT_EQ(feature->CurrentCycle, 2);
    EXPECT_EQ(InventorySystem::GetItemAmount("coins"), 5);

    // The same for the price of the whole set, which has its own product id and no selected step
    // behind it.
    feature->PurchaseAllFeatures();
    Finish(TeskerLive::Reload());
    TransactionRegistry::GetTransactionBySKU("all")->ValidatePayment();
    EXPECT_EQ(TeskerLive::FeatureClient()->GetFeatureById("chain")->Status(), NPOStatus::NPOCompleted);
}

TEST_F(TeskerLiveTest, AnalyticsFollowAnOffer) {
    InventorySystem::AddItem("gems", 100);
    Begin(
        R"({"type": "1PO", "id": "o", "name": "N", "triggers": ["t"], "price": {"type": "VIRTUAL_CURRENCY", "currencyType": "gems", "amount": 60}, )" +
        std::string(Coins) + "}," + Free("other"));
    const auto offer = TeskerLive::FeatureClient()->GetFeatureById("o");
    // Drops what starting the package recorded.
    Events();
    // An empty trigger with true is reported as opened from the badge.
    offer->TryTrigger("", true);
    EXPECT_THAT(Events(), ElementsAre("offer_try_to_show", "offer_shown"));
    EXPECT_EQ(Last().At("offer_open_source"), Json("badge"));
    // Takes 60 of the 100 gems. The second purchase finds 40 and fails, after its click has been
    // reported.
    offer->Purchase();
    EXPECT_THAT(Events(), ElementsAre("offer_product_clicked", "non_cash_transaction"));
    EXPECT_EQ(Last().At("currency_cost"), Json("60"));
    EXPECT_EQ(Last().At("reward_name"), Json("coins-5"));
    offer->Purchase();  // the player can't pay any more
    EXPECT_THAT(Events(), ElementsAre("offer_product_clicked", "non_cash_transaction_failed"));
    // Analytics end with the feature: neither the invalidation nor the status set after it is
    // reported.
    offer->InvalidateFeature();
    offer->SetStatus(FeatureStatus::Shown);
    EXPECT_THAT(Events(), IsEmpty());
}

TEST_F(TeskerLiveTest, AnalyticsFollowAChainAndAWheel) {
    Begin(
        R"({"type": "NPO", "id": "c", "triggers": ["t"], "isChained": true, "isEndless": true, "Features": [
                {"type": "1PO", "id": "s1", "title": "S", "price": {"type": "FREE"}, )" +
        std::string(Coins) +
        R"(}]}, {"type": "SPIN", "id": "w", "triggers": ["w"], "probabilities": [1], "rewards": [{"hashId": "h", "items": [{"itemId": "coins", "quantity": 1}]}],
                "spinPrice": {"type": "FREE"}, "rerollPrice": {"type": "FREE"}, "rerollLimit": 1})");
    const auto client = TeskerLive::FeatureClient();
    const auto chain = std::dynamic_pointer_cast<NPO>(client->GetFeatureById("c"));
    Events();
    chain->TryTrigger("", true);
    EXPECT_THAT(Events(), ElementsAre("offer_try_to_show", "offer_shown"));
    // Steps are reported from 1 and as text, so index 0 becomes "1".
    EXPECT_EQ(Last().At("offer_step_number"), Json("1"));
    EXPECT_EQ(Last().At("offer_step_type"), Json("FREE"));
    chain->Purchase();
    EXPECT_THAT(Events(), ElementsAre("offer_product_clicked", "non_cash_transaction"));
    // Buying the one step ends the cycle, yet the event names cycle 1, to which the purchase
    // belongs.
    EXPECT_EQ(Last().At("endless_offer_cycle_count"), Json("1"));
    EXPECT_EQ(Last().At("offer_step_number"), Json("1"));

    const auto wheel = std::dynamic_pointer_cast<Spin>(client->GetFeatureById("w"));
    // This wheel draws first and is paid afterwards, so the result is reported before any
    // transaction.
    wheel->SpinWheel();
    EXPECT_THAT(Events(), ElementsAre("offer_product_clicked", "spin_roll_result"));
    wheel->Purchase();
    EXPECT_THAT(Events(), ElementsAre("spin_pay_clicked", "non_cash_transaction"));
    // A reroll is paid before the new draw. With a limit of 1 the first one already reaches it,
    // and that is told before the result.
    wheel->Reroll();
    EXPECT_THAT(Events(),
                ElementsAre("non_cash_transaction", "spin_reroll", "spin_limit_reached", "spin_roll_result"));
}

TEST_F(TeskerLiveTest, TheShopHasItsProducts) {
    Shop::ShopManager manager;
    Finish(manager.Init());
    const auto& shop = manager.GameShop();
    EXPECT_EQ(shop.Sections.size(), 3u);
    EXPECT_EQ(shop.ShopProducts.size(), 8u);
    const auto medium = manager.GetProductByIapId("com.ombrik.liveshop.gems.medium");
    ASSERT_TRUE(medium);
    EXPECT_EQ(medium->ProductIndex, 1);
    EXPECT_EQ(medium->Size, Shop::Product::Size::MEDIUM);
    EXPECT_EQ(medium->Reward.Items[0].Name, "diamonds");
    // A shop product whose id the store doesn't know could not be bought, so the two lists are
    // compared in full.
    for (const auto& product : shop.ShopProducts)
        EXPECT_TRUE(Grindle::GetProduct(product->Price.GetProductIAPId())) << product->Id;
    EXPECT_FALSE(manager.GetProductByIapId("moon"));

    AnalyticsTracker::TrackShopProductShown(shop, *medium);
    // Positions count from 0 and are sent as numbers, unlike the step numbers of offers.
    EXPECT_EQ(Last().At("section_position"), Json(0));
    EXPECT_EQ(Last().At("product_position"), Json(1));

    // In place of a damaged one stands the shop that comes with the game.
    Device::SetInternetReachable(false);
    // With no connection the shop is read from this cache. A single product without a reward makes
    // the whole cache unusable, so all eight products come from the built-in shop.
    Files::Write("liveops/teskerlive_local_shop_cache.json",
                 R"({"sections": [{"purchasable": [{"id": "nothing"}]}]})");
    Shop::ShopManager damaged;
    Finish(damaged.Init());
    EXPECT_EQ(damaged.GameShop().ShopProducts.size(), 8u);
    // The message gives the path to the faulty entry, not just the fact that reading failed.
    EXPECT_TRUE(
        log.Contains(LogLevel::Error, "sections[0].purchasable[0]: the product \"nothing\" has no reward"));
}

}  // namespace
}  // namespace ombrik::Tesker
