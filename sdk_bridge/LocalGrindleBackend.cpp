/*
 * Answers the game's SDK requests from a settings asset and local files. Initialize loads the
 * settings, the product list and the saved purchases and sets up the ad network; the other methods
 * read what it stored, so it has to run first. A purchase goes from Purchase to Charge, which
 * saves it through Keep, and then to Answer, which tells the game in a later frame. It counts as
 * unfinished until FinishPurchase removes it. Settings can be extended with LocalSdkSettings::Add,
 * which checks a whole text before it changes anything.
 */
#include "sdk_bridge/LocalGrindleBackend.h"

#include <algorithm>
#include <cmath>
#include <fstream>

#include "common/IRemoteConfig.h"
#include "common/localization/Localization.h"
#include "framework/popups/InfoPopup.h"
#include "platform/content/Assets.h"
#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/Suggestion.h"
#include "platform/scene/Scene.h"
#include "platform/system/Device.h"
#include "platform/system/Files.h"
#include "platform/system/MainThread.h"
#include "sdk_bridge/zub/ZubSdk.h"

namespace ombrik {

// The quoted names are the keys in the JSON files, so renaming one here means changing those files
// too.
DESCRIBE(LocalSdkSettings::Product, (Id, "id"), (Name, "name"), (Type, "type"), (UsdPrice, "usdPrice"))
DESCRIBE(LocalStoreSettings, (AnswerSeconds, "answerSeconds"), (Next, "next"))
DESCRIBE(LocalSdkSettings, (Ads, "ads"), (Store, "store"), (RemoteItems, "remoteItems"),
         (Products, "products"), (RemoteConfigState, "remoteConfigState"),
         (RequestParameters, "requestParameters"))

namespace {

constexpr const char* AnalyticsFile = "analytics.jsonl";
constexpr const char* OlderAnalyticsFile = "analytics.old.jsonl";
constexpr std::uintmax_t FullFile = 5'000'000;  // bytes, about a thousand levels
constexpr int KeptRecords = 1000;

ProductReceivedInfo ToProduct(const LocalSdkSettings::Product& entry) {
    ProductReceivedInfo product;
    product.ProductId = entry.Id;
    product.ProductName = entry.Name;
    product.ProductType = entry.Type;
    product.UsdPrice = static_cast<float>(entry.UsdPrice);
    product.IsAvailable = true;
    // A price of 4.99 becomes "$4.99". It is in dollars whatever the device's region is.
    product.LocalizedPriceInfo = {entry.UsdPrice, "USD", "$" + Format("{0:0.00}", entry.UsdPrice)};
    return product;
}

// Removes infinite numbers and NaN, which JSON can't express.
Json WithoutMissingNumbers(Json properties) {
    // The parameter is a copy, so the record that Track keeps in memory still has the removed
    // values. Only direct members are checked, and properties that are no object come back as they
    // are.
    if (properties.IsObject())
        std::erase_if(properties.AsObject(), [](const Json::Member& member) {
            return member.second.IsNumber() && !std::isfinite(member.second.AsDouble());
        });
    return properties;
}

// Raises an error if that can't be the result of a purchase.
void CheckResult(const std::string& name) {
    // Purchase and Answer compare their entry with these words, so they have to be spelt the same
    // there. The failures come from the enumeration itself: a new reason is accepted here without
    // a change.
    std::vector<std::string> names{"", "Deferred", "Late", "Twice", "Never"};
    const auto& failures = EnumerationOf(TeskerPurchaseFailureReason{}).Names();
    names.insert(names.end(), failures.begin(), failures.end());
    if (std::ranges::find(names, name) == names.end())
        throw JsonError(
            Format("store.next: no purchase ends with \"{0}\"{1}", name, DidYouMean(name, names)));
}

// Reports names in the file that no remote configuration has: probably they are misspelt.
void ReportUnknownNames(const Json& remoteItems) {
    const auto report = [](const std::string& place, std::string_view name,
                           const std::vector<std::string>& names) {
        Log::Error(Format("{0}: nothing reads \"{1}\"{2}", place, name, DidYouMean(name, names)));
    };
    const auto records = Type::DerivedFrom(IRemoteConfig::StaticType());
    // Runs parallel to `records`: the index of a name is also the index of its type, so neither
    // list may be sorted or filtered alone.
    std::vector<std::string> names;
    for (const Type* record : records) names.push_back(record->Name());
    for (const auto& [name, values] : remoteItems.AsObject()) {
        const auto record = std::ranges::find(names, name);
        if (record == names.end()) {
            report("Remote configuration", name, names);
            continue;
        }
        const Type& type = *records[record - names.begin()];
        std::vector<std::string> members;
        for (const Member& member : type.Members()) members.push_back(member.Name);
        for (const auto& [member, value] : values.AsObject())
            if (!type.FindMember(member)) report("Remote configuration of " + name, member, members);
    }
}

// Servers send some tables as text. In files written by hand they stand without quotes, and become texts here.
void MakeTexts(Json& remoteItems) {
    for (auto& [name, values] : remoteItems.AsObject()) {
        const Type* record = Type::Find(name);
        if (!record || !values.IsObject()) continue;  // reported when it is read
        for (auto& [memberName, value] : values.AsObject()) {
            const Member* member = record->FindMember(memberName);
            // Only members declared as strings are converted: for them an array [1, 2] becomes its
            // JSON text, while a member of another type keeps the array.
            const bool isText = member && member->Value == &ValueTypeOf<std::string>();
            if (isText && (value.IsArray() || value.IsObject())) value = value.ToText();
        }
    }
}

}  // namespace

void LocalSdkSettings::AddRemoteItems(std::string_view text) {
    const Json added = Json::Parse(text, {.AllowComments = true});
    // Works on a copy, so that an error in a later record leaves RemoteItems as it was.
    Json items = RemoteItems;
    for (const auto& [record, values] : added.AsObject()) {
        if (!values.IsObject()) throw JsonError(record + ": expected an object");
        const Json* own = items.Find(record);
        // Members are replaced one by one: {"A": 1, "B": 2} with {"B": 3} added becomes {"A": 1,
        // "B": 3}. A member that is itself an object is replaced whole, not merged.
        Json all = own ? *own : Json(Json::Members());
        for (const auto& [name, value] : values.AsObject()) all.Set(name, value);
        items.Set(record, std::move(all));
    }
    RemoteItems = std::move(items);
}

void LocalSdkSettings::Add(std::string_view text) {
    const Json added = Json::Parse(text, {.AllowComments = true});
    // Read into copies, since a mistake further down in the text raises an error and must leave
    // the present settings alone.
    LocalAdSettings ads = Ads;
    LocalStoreSettings store = Store;
    for (const auto& [name, value] : added.AsObject()) {
        JsonReader reader({.RefuseUnknown = true}, name);
        if (name == "ads")
            reader.Read(ads, value);
        else if (name == "store")
            reader.Read(store, value);
        else if (name != "remoteItems")
            throw JsonError(name + ": expected ads, store or remoteItems");
    }
    for (const std::string& result : store.Next) CheckResult(result);
    // This can still refuse the text, and it changes RemoteItems only if it succeeds. Ads and
    // store are therefore assigned after it; the other way round, a bad remote item would leave
    // half of the file in effect.
    if (const Json* items = added.Find("remoteItems")) AddRemoteItems(items->ToText());
    Ads = ads;
    Store = std::move(store);
    // Initialize reads this flag once, when it copies the ad settings for the network, so it has
    // to be set before then to have an effect on ads. Answer reads it at each purchase.
    IsLifelike = true;
}

void LocalGrindleBackend::Initialize(std::function<void(GrindleInitCallbackResult)> onFinished) {
    _settings = Assets::Load<LocalSdkSettings>("sdk/LocalSdk");
    ReportUnknownNames(_settings->RemoteItems);
    MakeTexts(_settings->RemoteItems);
    for (const auto& product : _settings->Products) _products.push_back(ToProduct(product));
    _purchases = LocalPurchases::Read();
    LocalAdSettings ads = _settings->Ads;
    // Clears only the copy that goes to the network; the loaded settings keep their values.
    if (!LocalSdkSettings::IsLifelike)
        ads.LoadSeconds = ads.SecondsBetweenAds = ads.NoFill = ads.ShowFails = ads.NeverAnswers = 0;
    _adNetwork = std::make_shared<LocalAdNetwork>(ads);
    ZubSdk::SetPlugin(_adNetwork);
    // Posted because the callback must not come during the call. The flag is set before
    // onFinished, so the game can already use the store and ads inside its callback. The step
    // holds a bare `this`: the backend has to outlive it.
    MainThread::Post([this, onFinished] {
        _isInitialized = true;
        constexpr bool hasConsent = true;  // since nothing leaves this device
        _ads.Start(hasConsent);
        onFinished({.AdsConsentGranted = hasConsent,
                    .AnalyticsConsentGranted = hasConsent,
                    .CountryCode = Device::Region()});
    });
}

const Json* LocalGrindleBackend::FindRemoteItem(std::string_view className) const {
    // The pointer leads into the settings' own values, so a change of RemoteItems can make it
    // invalid.
    return _settings->RemoteItems.Find(className);
}

const PlaxonPersistentData& LocalGrindleBackend::RemoteConfigState() const {
    return _settings->RemoteConfigState;
}

std::map<std::string, std::string> LocalGrindleBackend::RequestParameters() const {
    return _settings->RequestParameters;
}

void LocalGrindleBackend::Track(const AnalyticsRecord& record) {
    // Drops the older half at once, which spares moving the whole list at every call: at 1000
    // records the first 500 go, and with the new one 501 remain.
    if (_records.size() >= KeptRecords) _records.erase(_records.begin(), _records.begin() + KeptRecords / 2);
    _records.push_back(record);
    Json line;
    line.Set("time", Clock::UtcNow().ToUnixSeconds());
    line.Set("kind", record.Kind);
    if (!record.Name.empty()) line.Set("name", record.Name);
    line.Set("properties", WithoutMissingNumbers(record.Properties));
    if (!record.Providers.empty()) {
        Json::Array providers;
        for (const AnalyticsProvider provider : record.Providers) providers.push_back(NameOf(provider));
        line.Set("providers", std::move(providers));
    }
    // If this fails, the game goes on without its analytics.
    Guarded("the analytics file", [&] {
        Files::MakeFolder(Files::DataFolder());
        const auto file = Files::DataFolder() / AnalyticsFile;
        // The size is checked before writing, so the last line can take a file past the limit. The
        // rename replaces an earlier old file, whose records are then gone.
        if (std::filesystem::exists(file) && std::filesystem::file_size(file) >= FullFile)
            std::filesystem::rename(file, Files::DataFolder() / OlderAnalyticsFile);
        std::ofstream(file, std::ios::app) << line.ToText() << "\n";
    });
}

// The products are there as soon as Initialize returns, but the store counts as ready only after
// its posted step. Settings without products look like a store that failed to start.
IAPStatus LocalGrindleBackend::StoreStatus() const {
    if (!_isInitialized) return {.iapInitializationState = IAPInitializationState::InitializationInProgress};
    if (!_products.empty()) return {.iapInitializationState = IAPInitializationState::Initialized};
    return {.iapInitializationState = IAPInitializationState::InitializationFailed,
            .initializationFailureReason = TeskerInitializationFailureReason::NoProductsAvailable};
}

std::optional<ProductReceivedInfo> LocalGrindleBackend::FindProduct(const std::string& productId) const {
    const auto found = std::ranges::find_if(
        _products, [&](const ProductReceivedInfo& product) { return product.ProductId == productId; });
    return found == _products.end() ? std::nullopt : std::optional(*found);
}

// Decides the result at once and leaves the telling to Answer. Later checks override earlier ones:
// first the unknown product or PurchaseFailure, then a failure from the settings' list, last an
// unfinished purchase of the same product. With "Late" listed and PurchaseFailure set, the
// purchase still fails, only later.
void LocalGrindleBackend::Purchase(const Bundle& bundle, std::function<void(PurchaseResult)> onResult) {
    PurchaseResult result;
    if (const auto product = FindProduct(bundle.ProductId)) {
        result.Product = *product;
        result.Failure = PurchaseFailure;
    } else {
        result.Product.ProductId = bundle.ProductId;
        result.Failure = TeskerPurchaseFailureReason::ProductUnavailable;
        result.Description = "The store does not know " + bundle.ProductId + ".";
    }
    // A reference, because each purchase uses up the first entry, even if its product is unknown
    // or still pending.
    auto& next = _settings->Store.Next;
    std::string how;
    if (!next.empty()) {
        how = next.front();
        next.erase(next.begin());
        if (const auto failure = EnumFromName<TeskerPurchaseFailureReason>(how)) result.Failure = failure;
    }
    // Leaves before Charge, so nothing is owed and onResult is never called.
    if (how == "Never") return;
    // Holds over restarts too, since the unfinished purchases are read from the file.
    // FinishPurchase lifts it.
    const bool isWaiting = std::ranges::any_of(
        _purchases.Unfinished, [&](const auto& purchase) { return purchase.second == bundle.ProductId; });
    if (isWaiting) result.Failure = TeskerPurchaseFailureReason::ExistingPurchasePending;
    // Charged before the answer is on its way: if the game quits while Answer waits, the purchase
    // is already saved and UnfinishedPurchases returns it at the next start.
    if (!result.Failure) Charge(result);
    Answer(std::move(result), std::move(onResult), std::move(how)).Forget();
}

void LocalGrindleBackend::Charge(PurchaseResult& result) {
    // The key in Unfinished. Buying the same product again after finishing it gives a new
    // transaction, while Products still lists it once.
    result.Product.TransactionID = Device::NewUuid();
    const std::string& product = result.Product.ProductId;
    LocalPurchases purchases = _purchases;
    purchases.Unfinished[result.Product.TransactionID] = product;
    if (std::ranges::find(purchases.Products, product) == purchases.Products.end())
        purchases.Products.push_back(product);
    try {
        Keep(std::move(purchases));
    } catch (const FileError& error) {
        // A purchase that can't be saved would be forgotten at a restart, so it is reported as
        // failed instead of being delivered.
        result.Failure = TeskerPurchaseFailureReason::Unknown;
        result.Description = error.what();
    }
}

// Takes its parameters by value because it runs on after Purchase has returned. With AnswerSeconds
// at 2, "Deferred" tells the game of the delay after 2 seconds and gives the result 10 seconds
// later; "Late" leaves out the first call. Without IsLifelike the 2 seconds are dropped, but the
// 10 remain.
Task<> LocalGrindleBackend::Answer(PurchaseResult result, std::function<void(PurchaseResult)> onResult,
                                   std::string how) const {
    constexpr double lateSeconds = 10;
    // Needed even if no delay follows: otherwise onResult would be called during Purchase.
    co_await tasks::NextFrame();
    if (LocalSdkSettings::IsLifelike) co_await tasks::DelayRealtime(_settings->Store.AnswerSeconds);
    if (how == "Deferred") {
        PurchaseResult deferred = result;
        deferred.IsDeferred = true;
        onResult(deferred);
    }
    if (how == "Deferred" || how == "Late") co_await tasks::DelayRealtime(lateSeconds);
    onResult(result);
    // Carries the same TransactionID as the first call, by which the game can tell that it has
    // handled it.
    if (how == "Twice") onResult(result);
}

void LocalGrindleBackend::Keep(LocalPurchases purchases) {
    // Written first: if this raises an error, the assignment is skipped and memory still agrees
    // with what was last saved.
    purchases.Write();
    _purchases = std::move(purchases);
}

std::vector<ProductReceivedInfo> LocalGrindleBackend::UnfinishedPurchases() const {
    std::vector<ProductReceivedInfo> products;
    for (const auto& [transaction, id] : _purchases.Unfinished) {
        const auto product = FindProduct(id);
        if (!product) continue;  // the product isn't sold any more: its purchase stays unfinished until it is
        products.push_back(*product);
        // The entries of _products have no transaction, and FinishPurchase needs it to find this
        // purchase.
        products.back().TransactionID = transaction;
    }
    return products;
}

void LocalGrindleBackend::FinishPurchase(const std::string& transactionId) {
    LocalPurchases purchases = _purchases;
    // An unknown or already finished id erases nothing, and then nothing is written. Products
    // stays as it is, so PurchasedProducts still returns the item. Unlike in Charge, a FileError
    // reaches the caller.
    if (purchases.Unfinished.erase(transactionId) > 0) Keep(std::move(purchases));
}

std::vector<ProductReceivedInfo> LocalGrindleBackend::PurchasedProducts() const {
    std::vector<ProductReceivedInfo> products;
    for (const std::string& id : _purchases.Products) {
        // A product that has left the settings is skipped but stays in the file, so it is returned
        // again once it is back.
        if (const auto product = FindProduct(id)) products.push_back(*product);
    }
    return products;
}

bool LocalGrindleBackend::IsAdAvailable(bool isRewarded) const {
    return _isInitialized && _ads.IsAdAvailable(isRewarded);
}

bool LocalGrindleBackend::AreInterstitialDisplayConditionsMet() const {
    // IsAdAvailable has to come first: _adNetwork is null until Initialize. With a pause of 30
    // seconds, 29 are too few and 30 are enough.
    return IsAdAvailable(false) && _ads.SecondsSinceLastAd() >= _adNetwork->Settings.SecondsBetweenAds;
}

void LocalGrindleBackend::ShowAd(bool isRewarded, std::function<void()> onShown,
                                 std::function<void(bool)> onClosed) {
    _ads.Show(isRewarded, std::move(onShown), std::move(onClosed));
}

void LocalGrindleBackend::ShowConsentSettings(std::function<void()> onClosed) {
    // There is nothing to choose, and the player learns why.
    const auto end = [onClosed = std::move(onClosed)] {
        if (onClosed) onClosed();
    };
    // Without a popup system the callback is posted, so that it doesn't come during the call here
    // either.
    if (!PopupSystem::Current()) return MainThread::Post(end);
    Popup::New<InfoPopup>()
        .OnOpen([](InfoPopup& popup) {
            popup.SetTexts(Localization::GetTranslation("l_privacy"),
                           Localization::GetTranslation("l_privacy_description"));
        })
        .OnEnd(end)
        .SetBackdrop(BackdropUsage::TriggerEvent);
}

}  // namespace ombrik
