#pragma once

#include <string>
#include <vector>

#include "platform/content/Asset.h"
#include "platform/core/Task.h"
#include "platform/data/OrderedMap.h"
#include "sdk_bridge/IGrindleBackend.h"

namespace ombrik {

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
// purchases to "purchases.json". Ads are a card that covers the screen for some seconds.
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
    void ShowAd(bool isRewarded, std::function<void()> onShown, std::function<void(bool)> onClosed) override;

    void ShowConsentSettings(std::function<void()> onClosed) override;
    bool IsTrusted() const override;
    bool HasAccess() const override;

    // What the next ads and purchases answer.
    bool AdResult = true;
    std::optional<TeskerPurchaseFailureReason> PurchaseFailure;
    double AdSeconds = 3;

private:
    static LocalPurchases ReadPurchases();
    void Keep(LocalPurchases purchases);  // raises a FileError, and everything stays as it was
    void ReportAvailability();
    Task<> ShowCard(bool isRewarded, std::function<void()> onShown, std::function<void(bool)> onClosed);

    bool _isInitialized = false;
    bool _isShowingAd = false;
    Ref<LocalSdkSettings> _settings;
    std::vector<ProductReceivedInfo> _products;
    LocalPurchases _purchases;
    std::vector<AnalyticsRecord> _records;
};

}  // namespace ombrik
