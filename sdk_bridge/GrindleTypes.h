#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/data/Enumeration.h"
#include "platform/data/Json.h"

namespace ombrik {

// What crosses the facade of the publisher SDK (see Grindle). Maps of any values are JSON objects.

struct GrindleInitCallbackResult {
    bool AdsConsentGranted = false;
    bool AnalyticsConsentGranted = false;
    bool IsEmbargoCountry = false;
    bool IsAnalyticsEnforcementEnabled = false;
    std::string CountryCode;
};

// One play attempt begins. The game sends a pair of these for each wave.
struct GameStartedParameters {
    std::string level;
    int ordinal = 0;
    Json eventContextProperties;
};

// One play attempt ends.
struct GameFinishedParameters {
    int gameDuration = 0;  // milliseconds, filled in by the SDK
    std::string level;
    bool status = false;  // won
    float score = 0;      // the game sets none
    Json eventContextProperties;
};

DESCRIBED_ENUM(ItemType, soft_currency, hard_currency, consumable, persistent, other, unknown)
DESCRIBED_ENUM(TransactionType, In, Out)

struct ItemTransactionInfo {
    std::string itemName;
    ItemType itemType = ItemType::unknown;
};

// An item gained or spent.
struct ItemTransactionParameters {
    ItemTransactionInfo item;
    double nbUnits = 0;
    TransactionType transactionType = TransactionType::In;
    std::string level;
    std::optional<double> balance;  // owned afterwards
    std::string placement;
    std::string subPlacement;
    Json eventContextProperties;
};

// Where a custom event goes.
DESCRIBED_ENUM(AnalyticsProvider, TeskerAnalytics = 0, AppAnalytics = 2, Attribution = 3)

struct Reward {
    std::string id;
    int quantity = 0;
    std::string additionalData;
};

// What to buy.
struct Bundle {
    explicit Bundle(std::string productId) : ProductId(std::move(productId)) {}
    std::string ProductId;
    int Quantity = 1;
};

DESCRIBED_ENUM(IAPInitializationState, Disabled, NotInitialized, InitializationInProgress,
               InitializationFailed, Initialized)
DESCRIBED_ENUM(TeskerInitializationFailureReason, PurchasingUnavailable, NoProductsAvailable, AppNotKnown,
               IAPModuleDisabled, StoreDisconnected, StoreServicesNotInitialized, UnsupportedStore)

struct IAPStatus {
    IAPInitializationState iapInitializationState = IAPInitializationState::NotInitialized;
    std::optional<TeskerInitializationFailureReason> initializationFailureReason;
    std::string error;
};

struct IdentifiedIAPStatus {
    std::string Store;
    IAPStatus Status;
};

DESCRIBED_ENUM(PurchaseProductType, Consumable, NonConsumable, Subscription, Unknown)

struct LocalizedPriceInfo {
    double price = 0;
    std::string isoCurrencyCode;
    std::string formattedPrice;
};

// A store product, or a purchase of it.
struct ProductReceivedInfo {
    ombrik::LocalizedPriceInfo LocalizedPriceInfo;
    std::string ProductId;
    std::string ProductName;
    PurchaseProductType ProductType = PurchaseProductType::Unknown;
    std::string TransactionID;
    bool IsAvailable = false;
    bool IsRestorationPurchase = false;
    float UsdPrice = 0;
    std::vector<Reward> Rewards;
};

DESCRIBED_ENUM(TeskerPurchaseFailureReason, PurchasingUnavailable, ExistingPurchasePending,
               ProductUnavailable, SignatureInvalid, UserCancelled, PaymentDeclined, DuplicateTransaction,
               ValidationFailure, StoreNotConnected, PurchaseMissing, IAPValidationFailed, NotInitialized,
               Unknown)

// Base of those who hear about purchases and the store.
class IIAPListener {
public:
    virtual ~IIAPListener() = default;
};

class IPurchaseListener : public virtual IIAPListener {
public:
    // Tells whether the game handled the purchase.
    virtual bool OnPurchaseComplete(const ProductReceivedInfo& product) = 0;
    virtual void OnPurchaseFailure(TeskerPurchaseFailureReason reason, const ProductReceivedInfo& product,
                                   const std::string& description) = 0;
    virtual void OnPurchaseDeferred(const ProductReceivedInfo& product) = 0;
};

class IStoreListener : public virtual IIAPListener {
public:
    virtual void OnInitializationStateChanged(const IdentifiedIAPStatus& status) = 0;
};

}  // namespace ombrik
