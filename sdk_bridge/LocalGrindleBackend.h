#pragma once

#include <string>
#include <vector>

#include "platform/content/Asset.h"
#include "platform/core/Task.h"
#include "platform/data/OrderedMap.h"
#include "sdk_bridge/IGrindleBackend.h"
#include "sdk_bridge/zub/LocalAdNetwork.h"
#include "sdk_bridge/zub/ZubAdsAdapter.h"

namespace ombrik {

// How the local store behaves. `Next` has the answers to the next purchases, one after the other: a reason to fail, or
// "Deferred" (it comes later, or with the next start), "Late" (the same without a word), "Twice" or "Never".
struct LocalStoreSettings {
    DESCRIBED_RECORD(LocalStoreSettings)
    double AnswerSeconds = 0;
    std::vector<std::string> Next;
};

// What the local backend answers with, in assets/sdk/LocalSdk.json.
class LocalSdkSettings : public Asset {
    DESCRIBED_CLASS(LocalSdkSettings, Asset)

public:
    struct Product {
        DESCRIBED_RECORD(Product)
        std::string Id;
        std::string Name;
        PurchaseProductType Type = PurchaseProductType::Consumable;
        double UsdPrice = 0;
    };

    // Lays other remote values over its own, before the game starts: {"ReviveConfig": {"RerollCost": 25}}
    void AddRemoteItems(std::string_view text);
    // Lays another such file over this one: its ads and its store, and its remote items one by one. Nothing changes when it
    // can't be read.
    void Add(std::string_view text);

    // Otherwise ads and purchases answer at once, and nothing fails: for tests and players who play by themselves. On as soon as
    // somebody lays other settings over these.
    static inline bool IsLifelike = false;
    LocalAdSettings Ads;
    LocalStoreSettings Store;
    Json RemoteItems;  // remote values by record class
    std::vector<Product> Products;
    PlaxonPersistentData RemoteConfigState;
    std::map<std::string, std::string> RequestParameters;
};

// What the player has bought, in "purchases.json".
struct LocalPurchases {
    DESCRIBED_RECORD(LocalPurchases)
    std::vector<std::string> Products;                // ever bought
    OrderedMap<std::string, std::string> Unfinished;  // products by transaction
};

// Plays the game without a publisher. In the data folder, analytics go to "analytics.jsonl", one record a line, and
// purchases to "purchases.json". Ads come from the local ad network.
class LocalGrindleBackend : public IGrindleBackend {
public:
    void Initialize(std::function<void(GrindleInitCallbackResult)> onFinished) override;
    const Json* FindRemoteItem(std::string_view className) const override;

    const PlaxonPersistentData& RemoteConfigState() const override;
    std::map<std::string, std::string> RequestParameters() const override;

    void Track(const AnalyticsRecord& record) override;
    const std::vector<AnalyticsRecord>& Records() const { return _records; }  // the last ones

    IAPStatus StoreStatus() const override;
    std::optional<ProductReceivedInfo> FindProduct(const std::string& productId) const override;
    void Purchase(const Bundle& bundle, std::function<void(PurchaseResult)> onResult) override;
    std::vector<ProductReceivedInfo> UnfinishedPurchases() const override;
    void FinishPurchase(const std::string& transactionId) override;
    std::vector<ProductReceivedInfo> PurchasedProducts() const override;

    bool IsAdAvailable(bool isRewarded) const override;
    bool AreInterstitialDisplayConditionsMet() const override;
    void ShowAd(bool isRewarded, std::function<void()> onShown, std::function<void(bool)> onClosed) override;

    void ShowConsentSettings(std::function<void()> onClosed) override;

    LocalAdNetwork& AdNetwork() { return *_adNetwork; }
    // What the next purchases come to, unless the settings of the store say something.
    std::optional<TeskerPurchaseFailureReason> PurchaseFailure;

private:
    static LocalPurchases ReadPurchases();
    void Keep(LocalPurchases purchases);  // raises a FileError, and everything stays as it was
    Task<> Answer(PurchaseResult result, std::function<void(PurchaseResult)> onResult, std::string how) const;

    bool _isInitialized = false;
    std::shared_ptr<LocalAdNetwork> _adNetwork;
    ZubAdsAdapter _ads{RewardedVideoLoaded};
    Ref<LocalSdkSettings> _settings;
    std::vector<ProductReceivedInfo> _products;
    LocalPurchases _purchases;
    std::vector<AnalyticsRecord> _records;
};

}  // namespace ombrik
