/*
 * Tests the SDK facade with a local backend whose remote values and products are set here: remote
 * records, purchases, ads, analytics context and the local settings. Requests made in one frame
 * are answered in a later one, so the tests call, check that nothing has been heard, step the
 * engine and compare what the listeners noted. Listeners write plain words into a list, and the
 * tests empty it with std::exchange before the next stage.
 */
#include "sdk_bridge/Grindle.h"

#include <gmock/gmock.h>

#include "framework/RemoteConfigService.h"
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
// Gets one valid and one invalid value, to show that a record is taken as a whole or not at all.
class BrokenRemoteConfig : public IRemoteConfig {
    DESCRIBED_CLASS(BrokenRemoteConfig, IRemoteConfig)
public:
    int First = 1;
    int Second = 2;
};
// A record with a value that has a format of its own.
class ParsedRemoteConfig : public IRemoteConfig {
    DESCRIBED_CLASS(ParsedRemoteConfig, IRemoteConfig)
public:
    // std::stoi throws for text without a number, so a record can also fail after its fields have
    // been read.
    void OnRead() { Parsed = std::stoi(Number); }
    std::string Number = "5";
    int Parsed = 0;
};
// Parsed is not described, because it is worked out from Number and doesn't come from the data.
DESCRIBE(ParsedRemoteConfig, Number)
DESCRIBE(TestRemoteConfig, RerollCost, Title)
DESCRIBE(BrokenRemoteConfig, First, Second)

class Customer : public Object, public IPurchaseListener {
    DESCRIBED_CLASS(Customer, Object)
public:
    bool OnPurchaseComplete(const ProductReceivedInfo& product) override {
        // Noted before the throw, so that failed deliveries are visible to the tests as well.
        Heard.push_back("bought " + product.ProductId);
        if (Fails) throw Error("no room for it");
        return true;
    }
    void OnPurchaseFailure(TeskerPurchaseFailureReason reason, const ProductReceivedInfo& product,
                           const std::string&) override {
        Heard.push_back(NameOf(reason) + " " + product.ProductId);
    }
    void OnPurchaseDeferred(const ProductReceivedInfo&) override {}
    std::vector<std::string> Heard;
    bool Fails = false;
};
DESCRIBE(Customer)

// Subscribes after everything has happened.
class Latecomer : public Object, public IStoreListener {
    DESCRIBED_CLASS(Latecomer, Object)
public:
    void OnInitializationStateChanged(const IdentifiedIAPStatus& status) override {
        Heard.push_back("store " + NameOf(status.Status.iapInitializationState));
    }
    void OnVideoLoaded(bool isLoaded) { Heard.push_back(isLoaded ? "video" : "no video"); }
    void OnVideoNotAvailable() { Heard.push_back("refused"); }
    std::vector<std::string> Heard;
};
DESCRIBE(Latecomer)

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

// The local backend with values that the test sets.
class TestBackend : public LocalGrindleBackend {
public:
    // The pointer leads into Remote, which must not be changed while a caller still uses it.
    const Json* FindRemoteItem(std::string_view className) const override { return Remote.Find(className); }
    std::optional<ProductReceivedInfo> FindProduct(const std::string& productId) const override {
        ProductReceivedInfo product;
        product.ProductId = productId;
        // "gems" can be bought again and again and is not restored, while other known products
        // last. "unknown" stands for a product the store doesn't have.
        product.ProductType =
            productId == "gems" ? PurchaseProductType::Consumable : PurchaseProductType::NonConsumable;
        return productId == "unknown" ? std::nullopt : std::optional(product);
    }
    Json Remote;
};

class GrindleTest : public testing::Test {
protected:
    GrindleTest() { Restart(); }
    // Begins again like a new start of the app. Grindle owns the backend, so the raw pointer is
    // taken before the move and is renewed here; one kept from before a restart must not be used.
    void Restart() {
        Engine::Reset();
        auto owned = std::make_unique<TestBackend>();
        backend = owned.get();
        Grindle::SetBackend(std::move(owned));
    }
    ~GrindleTest() override { Engine::Reset(); }
    // Waits until ads are loaded.
    static void Warm() {
        // 20 steps of 0.1 make 2 seconds.
        for (int i = 0; i < 20; ++i) Engine::Step(0.1);
    }
    TestBackend* backend;
};

TEST_F(GrindleTest, OneBadRemoteRecordKeepsItsDefaultsAndHoldsNothingUp) {
    backend->Remote = Json::Parse(R"({"TestRemoteConfig": {"RerollCost": 25, "New": 1},
                                      "BrokenRemoteConfig": {"First": 5, "Second": "many"},
                                      "ParsedRemoteConfig": {"Number": "many"}})");
    LogCapture log;
    RemoteConfigService service;
    const Task<> initialized = service.InitializeAsync();
    EXPECT_FALSE(initialized.IsDone());
    Engine::Step(0.1);
    Engine::Step(0.1);
    EXPECT_TRUE(initialized.IsDone());
    // The key "New" has no field and is ignored, and Title is missing in the data and keeps its
    // default.
    EXPECT_EQ(service.GetRemoteConfiguration<TestRemoteConfig>()->RerollCost, 25);
    EXPECT_EQ(service.GetRemoteConfiguration<TestRemoteConfig>()->Title, "default");
    // First stays at 1 although its 5 is valid, because Second cannot be read and the whole record
    // falls back.
    EXPECT_EQ(service.GetRemoteConfiguration<BrokenRemoteConfig>()->First, 1);
    // The result is 5 and not the initial 0, so the defaults have gone through OnRead as well.
    EXPECT_EQ(service.GetRemoteConfiguration<ParsedRemoteConfig>()->Parsed, 5);
    EXPECT_TRUE(log.Contains(LogLevel::Error, "Second: expected an integer"));
    EXPECT_TRUE(log.Contains(LogLevel::Error, "ParsedRemoteConfig cannot be read"));
    EXPECT_EQ(Grindle::GetItem<TestRemoteConfig>()->RerollCost, 25);
    // The base type is no record of its own; asking for it gives an empty reference and, from the
    // service, an error in the log.
    EXPECT_FALSE(Grindle::GetItem<IRemoteConfig>());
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
    // The chosen failure hits the purchase but not the restoring, which brings back "noads" and
    // leaves out the consumable "gems". The order of the two answers is left open.
    EXPECT_THAT(customer.Heard, UnorderedElementsAre("UserCancelled gems", "bought noads"));
}

TEST_F(GrindleTest, ThePurchaseThatFailedToBeHandledComesAgainAfterTheNextStart) {
    int rewarded = 0;
    const auto countRewarded = [&] {
        AnalyticsManager::Events().OnPurchaseRewarded.Add([&](IIAPRewardedInfo) { ++rewarded; });
    };
    // Simulates one start of the app. The restart drops the subscriptions, so the counter and the
    // listener are added anew before unfinished purchases are delivered. What is still known
    // afterwards must have been saved.
    const auto start = [&](Customer& customer) {
        Restart();
        countRewarded();
        Grindle::RegisterIAPListener(&customer);
        Grindle::OnGameInteractable();
        Grindle::DeliverUnfinished();
        Engine::Step(0.1);
        return std::exchange(customer.Heard, {});
    };
    Customer customer;
    customer.Fails = true;
    EXPECT_THAT(start(customer), IsEmpty());
    Grindle::Purchase(Bundle("gems"));
    Engine::Step(0.1);
    EXPECT_THAT(std::exchange(customer.Heard, {}), ElementsAre("bought gems"));
    // The listener threw, so the purchase stays unfinished. Its transaction is remembered to prove
    // that the next start repeats this purchase and doesn't make a new one.
    const std::string transaction = backend->UnfinishedPurchases().at(0).TransactionID;
    EXPECT_THAT(start(customer), ElementsAre("bought gems"));
    EXPECT_EQ(backend->UnfinishedPurchases().at(0).TransactionID, transaction);
    EXPECT_EQ(rewarded, 0);
    customer.Fails = false;
    EXPECT_THAT(start(customer), ElementsAre("bought gems"));
    EXPECT_EQ(rewarded, 1);
    // Once it has been handled, the purchase is rewarded one time and no longer delivered, but it
    // stays in the list of purchased products.
    EXPECT_THAT(start(customer), IsEmpty());
    EXPECT_EQ(UserPurchasedProducts::All().at(0).ProductId, "gems");
}

TEST_F(GrindleTest, WhoComesLateLearnsTheStateAndEveryChange) {
    backend->AdNetwork().Settings = {.VideoSeconds = 0.3, .InterstitialSeconds = 0.3};
    Warm();
    Latecomer latecomer;
    // The interstitial takes the screen first. The latecomer therefore learns that no video can be
    // shown, and the request for one is refused.
    Grindle::ShowInterstitial([](bool) {}, false);
    Grindle::RegisterIAPListener(&latecomer);
    Grindle::SubscribeOnRewardedVideoLoaded(&latecomer, &Latecomer::OnVideoLoaded);
    Grindle::SubscribeOnRewardedVideoNotAvailable(&latecomer, &Latecomer::OnVideoNotAvailable);
    EXPECT_THAT(latecomer.Heard, IsEmpty());
    Grindle::ShowRewardedVideo([](bool) {});
    Engine::Step(0.1);
    EXPECT_THAT(std::exchange(latecomer.Heard, {}), ElementsAre("store Initialized", "no video", "refused"));
    // Half a second outlasts the interstitial of 0.3 seconds, after which the video is announced
    // as available again.
    for (int i = 0; i < 5; ++i) Engine::Step(0.1);
    EXPECT_THAT(std::exchange(latecomer.Heard, {}), ElementsAre("video"));
    Grindle::ShowRewardedVideo([](bool) {});
    for (int i = 0; i < 10; ++i) Engine::Step(0.1);
    EXPECT_THAT(latecomer.Heard, ElementsAre("no video", "video"));
}

TEST_F(GrindleTest, AnAdCoversTheScreenAndAnswersWhenItIsOver) {
    Warm();
    std::vector<std::string> heard;
    AdsManager::Interstitial().OnShow.Add([&] { heard.push_back("shown"); });
    AdsManager::Interstitial().OnClosed.Add([&] { heard.push_back("closed"); });
    Grindle::ShowInterstitial([&](bool result) { heard.push_back(result ? "yes" : "no"); }, false);
    // Asked for in the same frame as the interstitial, the video loses and is answered with false
    // at the next step, so a single canvas is on the screen.
    Grindle::ShowRewardedVideo([&](bool result) { heard.push_back(result ? "reward" : "no reward"); });
    EXPECT_THAT(heard, IsEmpty());
    Engine::Step(0.1);
    EXPECT_EQ(Scenes::FindAll<Canvas>().size(), 1u);
    EXPECT_THAT(std::exchange(heard, {}), UnorderedElementsAre("shown", "no reward"));
    int milliseconds = 0;
    AnalyticsManager::Events().OnInterstitialDismissedEvent.Add(
        [&](const AdClosedEventAnalyticsInfo& info) { milliseconds = info.AdDuration; });
    // The ad appeared in the step before, so it has been open for 10 + 0.1 seconds when it is
    // dismissed, which gives the 10100 milliseconds below.
    Engine::Step(10);
    Engine::Step(0.1);
    EXPECT_THAT(heard, ElementsAre("closed", "yes"));
    EXPECT_EQ(milliseconds, 10100);
    EXPECT_TRUE(Scenes::FindAll<Canvas>().empty());
}

TEST_F(GrindleTest, AnAdIsAnsweredWhateverItsListenersDo) {
    backend->AdNetwork().Settings = {.VideoSeconds = 0.1};
    AdsManager::RewardedVideo().OnShow.Add([] { throw Error("broken"); });
    AdsManager::RewardedVideo().OnClosed.Add([] { throw Error("broken"); });
    Warm();
    std::optional<bool> earned;
    Grindle::ShowRewardedVideo([&](bool result) { earned = result; });
    for (int i = 0; i < 5; ++i) Engine::Step(0.1);
    // Errors from the listeners must not swallow the answer, nor keep the next video from being
    // loaded.
    EXPECT_EQ(earned, true);
    EXPECT_TRUE(Grindle::IsRewardedVideoAvailable());
}

TEST_F(GrindleTest, SessionContextGoesAlongUntilItIsCleared) {
    Grindle::AddTANSessionContextParameter("offer_id", "o1");
    Grindle::TrackCustomEventWithContext("iap_shown", {}, "custom", {AnalyticsProvider::Attribution});
    // This second call with the same key takes the parameter away, so the funnel event carries its
    // step alone.
    Grindle::AddTANSessionContextParameter("offer_id", "");
    Grindle::TrackFunnel("onboarding", "first");
    const auto& records = backend->Records();
    ASSERT_EQ(records.size(), 2u);
    EXPECT_EQ(records[0].Properties.ToText(), R"({"type":"custom","offer_id":"o1"})");
    EXPECT_EQ(records[1].Properties.ToText(), R"({"step":"first"})");
}

}  // namespace
TEST(LocalSdkSettingsTest, ItsRemoteItemsCanBeReplacedOneByOne) {
    LocalSdkSettings settings;
    settings.RemoteItems = Json::Parse(R"({"A": {"x": 1, "y": 2}, "B": {"z": 3}})");
    settings.AddRemoteItems(R"({"A": {"y": 5}, /* new */ "C": {"w": true}})");
    // An invalid value changes nothing.
    EXPECT_THROW(settings.AddRemoteItems(R"({"A": {"x": 9}, "B": 7})"), JsonError);
    // A is merged key by key: x stays 1 and y becomes 5. Had the rejected text been applied up to
    // its mistake in B, x would now be 9.
    EXPECT_EQ(settings.RemoteItems.ToText(), R"({"A":{"x":1,"y":5},"B":{"z":3},"C":{"w":true}})");
}

TEST(LocalSdkSettingsTest, MistakesInAnotherFileHaveAPlaceAndChangeNothing) {
    // The first two cases put a valid value next to the mistake and the third puts it in another
    // section, so a partly applied text would show in the values compared at the end.
    const std::pair<const char*, const char*> cases[] = {
        {R"({"ads": {"noFill": 1, "nofil": 0.5}})", "ads"},
        {R"({"store": {"answerSeconds": 9, "next": ["Lat"]}})", "store.next"},
        {R"({"ads": {"noFill": 1}, "stor": {}})", "stor"},
    };
    LocalSdkSettings settings;
    for (const auto& [text, place] : cases) {
        try {
            settings.Add(text);
            // Reached if the text was accepted. It records a failure without throwing, so the
            // handler below cannot hide it.
            ADD_FAILURE() << text;
        } catch (const JsonError& error) {
            EXPECT_THAT(error.what(), testing::StartsWith(place));
        }
    }
    EXPECT_EQ(settings.Ads.NoFill, 0);
    EXPECT_EQ(settings.Store.AnswerSeconds, 0);
}

}  // namespace ombrik
