#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/data/Described.h"
#include "platform/data/Enumeration.h"
#include "platform/data/Json.h"
#include "sdk_bridge/TransactionTypes.h"

namespace ombrik {

// Data that is exchanged with the publisher SDK (see Grindle). Maps with values of any type are JSON objects.

struct GrindleInitCallbackResult {
    bool AdsConsentGranted = false;
    bool AnalyticsConsentGranted = false;
    bool IsEmbargoCountry = false;
    bool IsAnalyticsEnforcementEnabled = false;
    std::string CountryCode;
};

// Parameters of analytics events. The game leaves most of them empty. Enumerators are written as texts.

// One play attempt begins. The game sends a pair of these for each wave.
struct GameStartedParameters {
    DESCRIBED_RECORD(GameStartedParameters)
    std::string level;
    int ordinal = 0;
    std::optional<int> loop;
    std::optional<std::string> levelDefinitionID;
    std::optional<std::string> progression;
    std::optional<int> levelMoves;
    std::optional<int> additionalMovesGranted;
    std::optional<float> numberOfObjectives;
    std::optional<std::string> gameMode;
    std::optional<std::string> seed;
    Json eventContextProperties;
};

// One play attempt ends.
struct GameFinishedParameters {
    DESCRIBED_RECORD(GameFinishedParameters)
    int gameDuration = 0;  // milliseconds, filled in by the SDK
    std::string level;
    bool status = false;  // whether the run was won
    float score = 0;
    std::optional<std::string> levelDefinitionID;
    std::optional<std::string> gameEndReason;
    std::optional<int> nbStars, movesUsed, movesLeft, objectivesLeft;
    std::optional<float> softCurrencyUsed, hardCurrencyUsed;
    std::optional<int> egpsUsed, egpsRvUsed;
    std::optional<int> levelMoves, additionalMovesGranted, egpMoves, nbInGameBoostersUsed;
    Json eventContextProperties;
};

struct ItemTransactionInfo {
    DESCRIBED_RECORD(ItemTransactionInfo)
    std::string itemName;
    ItemType itemType = ItemType::unknown;
};

// An item gained or spent.
struct ItemTransactionParameters {
    DESCRIBED_RECORD(ItemTransactionParameters)
    ItemTransactionInfo item;
    double nbUnits = 0;
    TransactionType transactionType = TransactionType::In;
    std::string level;
    std::optional<double> unitCost;
    std::optional<std::string> currencyUsed;
    std::optional<double> balance;  // the amount afterwards
    std::optional<std::string> iapLocalCurrency;
    std::string placement;
    std::optional<std::string> subPlacement;
    std::optional<std::string> placementId;
    std::optional<ResourceType> resourceType;
    Json eventContextProperties;
};

// The services to which a custom event can be sent.
DESCRIBED_ENUM(AnalyticsProvider, TeskerAnalytics = 0, AppAnalytics = 2, Attribution = 3)

struct Reward {
    std::string id;
    int quantity = 0;
    std::string additionalData;
};

// A product to buy.
struct Bundle {
    explicit Bundle(std::string productId) : ProductId(std::move(productId)) {}
    std::string ProductId;
    std::vector<Reward> Rewards;
    int Quantity = 1;
    std::string placement;
    float discount = 0;
    std::string additionalData;
    std::string name;
    std::string paymentProvider;
    Json customAnalyticsProperties;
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
    std::string Token;
    std::string TransactionID;  // stays the same when a purchase is reported again
    bool IsAvailable = false;
    bool IsRestorationPurchase = false;
    std::string ProductFamily;
    float UsdPrice = 0;
    std::vector<Reward> Rewards;
    std::string AdditionalData;
};

DESCRIBED_ENUM(TeskerPurchaseFailureReason, PurchasingUnavailable, ExistingPurchasePending,
               ProductUnavailable, SignatureInvalid, UserCancelled, PaymentDeclined, DuplicateTransaction,
               ValidationFailure, StoreNotConnected, PurchaseMissing, IAPValidationFailed, NotInitialized,
               Unknown)

// Base of listeners for purchases and the state of the store.
class IIAPListener {
public:
    virtual ~IIAPListener() = default;
};

class IPurchaseListener : public virtual IIAPListener {
public:
    // Returns true if the game has handled the purchase, or if this listener has nothing to do with it. If a
    // listener returns false or fails, the store keeps the purchase and reports it again after the next start.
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
