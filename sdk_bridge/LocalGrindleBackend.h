#pragma once

#include <string>
#include <vector>

#include "platform/content/Asset.h"
#include "platform/core/Task.h"
#include "sdk_bridge/IGrindleBackend.h"
#include "sdk_bridge/LocalPurchases.h"
#include "sdk_bridge/zub/LocalAdNetwork.h"
#include "sdk_bridge/zub/ZubAdsAdapter.h"

namespace ombrik {

// How the local store behaves. `Next` lists the results of the next purchases: a reason to fail, "Deferred" (it
// is delivered later, or at the next start), "Late" (the same without telling the game), "Twice" or "Never".
struct LocalStoreSettings {
    DESCRIBED_RECORD(LocalStoreSettings)
    double AnswerSeconds = 0;
    std::vector<std::string> Next;
};

// The answers of the local backend, in assets/sdk/LocalSdk.json.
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

    // Adds remote values that replace its own. Call it before the game starts: {"ReviveConfig": {"RerollCost": 25}}
    void AddRemoteItems(std::string_view text);
    // Adds another file of this kind: its ads and store settings replace these, and its remote items are
    // added one by one. If it can't be read nothing changes.
    void Add(std::string_view text);

    // False, for tests and automatic players: ads and purchases answer at once, and nothing fails. Becomes
    // true when other settings are added.
    static inline bool IsLifelike = false;
    LocalAdSettings Ads;
    LocalStoreSettings Store;
    Json RemoteItems;  // remote values by record class
    std::vector<Product> Products;
    PlaxonPersistentData RemoteConfigState;
    std::map<std::string, std::string> RequestParameters;
};

// Runs the game without a publisher. Analytics are written to "analytics.jsonl" in the data folder, one
// record per line; a full file becomes "analytics.old.jsonl". Purchases are written to "purchases.json". Ads come
// from the local ad network.
class LocalGrindleBackend : public IGrindleBackend {
public:
    void Initialize(std::function<void(GrindleInitCallbackResult)> onFinished) override;
    const Json* FindRemoteItem(std::string_view className) const override;

    const PlaxonPersistentData& RemoteConfigState() const override;
    std::map<std::string, std::string> RequestParameters() const override;

    void Track(const AnalyticsRecord& record) override;
    const std::vector<AnalyticsRecord>& Records() const { return _records; }  // only the latest ones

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
    // The result of the next purchases, unless the store's settings list one.
    std::optional<TeskerPurchaseFailureReason> PurchaseFailure;

private:
    void Charge(PurchaseResult& result);  // the goods are owed from then on, or the purchase fails
    void Keep(LocalPurchases purchases);  // raises a FileError if saving fails; then nothing changes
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
