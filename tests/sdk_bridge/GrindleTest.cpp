#include "sdk_bridge/Grindle.h"

#include <gmock/gmock.h>

#include "common/RemoteConfigService.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"
#include "platform/ui/Canvas.h"
#include "sdk_bridge/AdsManager.h"
#include "sdk_bridge/LocalGrindleBackend.h"

namespace ombrik {

class TestRemoteConfig : public IRemoteConfig {
    DESCRIBED_CLASS(TestRemoteConfig, IRemoteConfig)
public:
    int RerollCost = 10;
    std::string Title = "default";
};
class BrokenRemoteConfig : public IRemoteConfig {
    DESCRIBED_CLASS(BrokenRemoteConfig, IRemoteConfig)
public:
    int First = 1;
    int Second = 2;
};
DESCRIBE(TestRemoteConfig, RerollCost, Title)
DESCRIBE(BrokenRemoteConfig, First, Second)

class Customer : public Object, public IPurchaseListener {
    DESCRIBED_CLASS(Customer, Object)
public:
    bool OnPurchaseComplete(const ProductReceivedInfo& product) override {
        Heard.push_back("bought " + product.ProductId);
        return true;
    }
    void OnPurchaseFailure(TeskerPurchaseFailureReason reason, const ProductReceivedInfo& product,
                           const std::string&) override {
        Heard.push_back(NameOf(reason) + " " + product.ProductId);
    }
    void OnPurchaseDeferred(const ProductReceivedInfo&) override {}
    std::vector<std::string> Heard;
};
DESCRIBE(Customer)

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

// The local backend with values of the test's own.
class TestBackend : public LocalGrindleBackend {
public:
    const Json* FindRemoteItem(std::string_view className) const override { return Remote.Find(className); }
    std::optional<ProductReceivedInfo> FindProduct(const std::string& productId) const override {
        ProductReceivedInfo product;
        product.ProductId = productId;
        product.ProductType =
            productId == "gems" ? PurchaseProductType::Consumable : PurchaseProductType::NonConsumable;
        return productId == "unknown" ? std::nullopt : std::optional(product);
    }
    Json Remote;
};

class GrindleTest : public testing::Test {
protected:
    GrindleTest() {
        Engine::Reset();
        auto owned = std::make_unique<TestBackend>();
        backend = owned.get();
        Grindle::SetBackend(std::move(owned));
    }
    ~GrindleTest() override { Engine::Reset(); }
    TestBackend* backend;
};

TEST_F(GrindleTest, OneBadRemoteRecordKeepsItsDefaultsAndHoldsNothingUp) {
    backend->Remote = Json::Parse(R"({"TestRemoteConfig": {"RerollCost": 25, "New": 1},
                                      "BrokenRemoteConfig": {"First": 5, "Second": "many"}})");
    LogCapture log;
    RemoteConfigService service;
    const Task<> initialized = service.InitializeAsync();
    EXPECT_FALSE(initialized.IsDone());
    Engine::Step(0.1);
    Engine::Step(0.1);
    EXPECT_TRUE(initialized.IsDone());
    EXPECT_EQ(service.GetRemoteConfiguration<TestRemoteConfig>()->RerollCost, 25);
    EXPECT_EQ(service.GetRemoteConfiguration<TestRemoteConfig>()->Title, "default");
    EXPECT_EQ(service.GetRemoteConfiguration<BrokenRemoteConfig>()->First, 1);
    EXPECT_TRUE(log.Contains(LogLevel::Error, "Second: expected an integer"));
    EXPECT_FALSE(service.GetRemoteConfiguration<IRemoteConfig>());
    EXPECT_TRUE(log.Contains(LogLevel::Error, "Remote Config of type IRemoteConfig is not registered!"));
}

TEST_F(GrindleTest, PurchasesAnswerOnALaterFrameAndLastingOnesCanBeRestored) {
    Customer customer;
    Grindle::RegisterIAPListener(&customer);
    for (const char* id : {"gems", "noads", "unknown"}) Grindle::Purchase(Bundle(id));
    EXPECT_THAT(customer.Heard, IsEmpty());
    Engine::Step(0.1);
    EXPECT_THAT(std::exchange(customer.Heard, {}),
                ElementsAre("bought gems", "bought noads", "ProductUnavailable unknown"));
    backend->PurchaseFailure = TeskerPurchaseFailureReason::UserCancelled;
    Grindle::Purchase(Bundle("gems"));
    Grindle::RestorePurchases();
    Engine::Step(0.1);
    EXPECT_THAT(customer.Heard, ElementsAre("UserCancelled gems", "bought noads"));
}

TEST_F(GrindleTest, AnAdCoversTheScreenAndAnswersWhenItIsOver) {
    Engine::Step(0.1);
    std::vector<std::string> heard;
    AdsManager::Interstitial().OnShow.Add([&] { heard.push_back("shown"); });
    AdsManager::Interstitial().OnClosed.Add([&] { heard.push_back("closed"); });
    Grindle::ShowInterstitial([&](bool result) { heard.push_back(result ? "yes" : "no"); }, false);
    Grindle::ShowRewardedVideo([&](bool result) { heard.push_back(result ? "reward" : "no reward"); });
    EXPECT_THAT(heard, IsEmpty());
    Engine::Step(0.1);
    EXPECT_EQ(Scenes::FindAll<Canvas>().size(), 1u);
    EXPECT_THAT(std::exchange(heard, {}), UnorderedElementsAre("shown", "no reward"));
    int milliseconds = 0;
    AnalyticsManager::Events().OnInterstitialDismissedEvent.Add(
        [&](const AdClosedEventAnalyticsInfo& info) { milliseconds = info.AdDuration; });
    Engine::Step(10);
    Engine::Step(0.1);
    EXPECT_THAT(heard, ElementsAre("closed", "yes"));
    EXPECT_EQ(milliseconds, 10000);
    EXPECT_TRUE(Scenes::FindAll<Canvas>().empty());
}

TEST_F(GrindleTest, AnAdIsAnsweredWhateverItsListenersDo) {
    backend->AdSeconds = 0.1;
    AdsManager::RewardedVideo().OnShow.Add([] { throw Error("broken"); });
    AdsManager::RewardedVideo().OnClosed.Add([] { throw Error("broken"); });
    Engine::Step(0.1);
    std::optional<bool> earned;
    Grindle::ShowRewardedVideo([&](bool result) { earned = result; });
    for (int i = 0; i < 5; ++i) Engine::Step(0.1);
    EXPECT_EQ(earned, true);
    EXPECT_TRUE(Grindle::IsRewardedVideoAvailable());
}

TEST_F(GrindleTest, SessionContextGoesAlongUntilItIsCleared) {
    Grindle::AddTANSessionContextParameter("offer_id", "o1");
    Grindle::TrackCustomEventWithContext("iap_shown", {}, "custom", {AnalyticsProvider::Attribution});
    Grindle::AddTANSessionContextParameter("offer_id", "");
    Grindle::TrackFunnel("onboarding", "first");
    const auto& records = backend->Records();
    ASSERT_EQ(records.size(), 2u);
    EXPECT_EQ(records[0].Properties.ToText(), R"({"type":"custom","offer_id":"o1"})");
    EXPECT_EQ(records[1].Properties.ToText(), R"({"step":"first"})");
}

}  // namespace
}  // namespace ombrik
