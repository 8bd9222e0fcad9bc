/*
 * Loads the shop from the first usable text among the service's answer, the cache and the packaged
 * config, and finds products by their store id. Init fetches the answer and lets Read try the
 * candidates in turn; Read fills the shop and remembers the text it came from. The packaged config
 * is checked separately and more strictly when it is loaded.
 */
#include "liveops/shop/ShopManager.h"

#include <fmt/format.h>

#include <algorithm>

#include "liveops/offers/OfferJson.h"
#include "liveops/package/TeskerLiveSettings.h"
#include "liveops/tracking/OfferEvents.h"
#include "platform/content/Assets.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Suggestion.h"
#include "platform/data/TextCase.h"
#include "sdk_bridge/Grindle.h"

namespace ombrik::Tesker::Shop {

DESCRIBE(ShopConfigSO, _id, _name, _isdefaultstore, _sections)

namespace {

const std::vector<std::string> priceTypes{"IAP", "ADS", "SOFT"};  // those that the shop has a button for

}  // namespace

// The service's answers are read with patience, what comes with the game isn't.
void ShopConfigSO::OnLoaded() {
    JsonReadOptions options = OfferReadOptions();
    // An unknown field, such as a misspelt one, is an error here.
    options.RefuseUnknown = true;
    Json text;
    // The reader expects a whole shop, so the sections are wrapped in an object. The shop read
    // from it serves the check alone and is then dropped.
    text.Set("sections", _sections);
    Shop::GameShop shop;
    JsonReader(options).Read(shop, text);
    for (const ShopSections& section : shop.Sections) {
        for (const ProductDTO& product : section.Purchasable) {
            const std::string& type = product.Price.Type;
            if (std::ranges::none_of(priceTypes, [&](auto& each) { return EqualIgnoringCase(each, type); }))
                throw JsonError("sections: the product \"" + product.Id + "\" has no price of the type \"" +
                                type + "\"" + DidYouMean(type, priceTypes));
        }
    }
    // Keeps the file's raw text, since ShopManager parses it in the same way as the other
    // candidates.
    _shopConfig = Assets::ReadText(Path() + ".json");
}

ShopManager::ShopManager()
    : _cache("teskerlive_local_shop_cache.json", TeskerLiveSettings::Load()->ShopConfig->ShopConfig()) {}

Task<> ShopManager::Init() {
    _configResponse = co_await ConfigLoader::GetConfigAsync(_urlHandler.GetURL());
    const auto packaged = TeskerLiveSettings::Load()->ShopConfig->ShopConfig();
    const auto texts = TextsToTry(*_configResponse, _cache, packaged);
    // Stops at the first text that Read accepts, so the order of the texts is their priority. If
    // none is accepted, or there are none, Init ends before the cache is updated or the status is
    // tracked.
    if (std::ranges::none_of(texts, [this](const ConfigText& each) { return Read(each); })) {
        const Error error("TeskerLive: No cache or default data found for the shop");
        Log::Error(error.what());
        Grindle::LogException(error);
        co_return;
    }
    // Reached only with a text that could be read, so an unreadable answer can't replace the
    // cached one. Despite its name, _remoteConfig may hold the cached or packaged text.
    Guarded("the last shop", [&] { _cache.UpdateCacheIfNeeded(_remoteConfig); });
    Log::Information(
        fmt::format("ShopManager: Loaded game shop with {} sections.", _gameShop.Sections.size()));
    AnalyticsTracker::TrackShopConfigStatus(_configResponse, _gameShop.Id);
}

bool ShopManager::Read(const ConfigText& answer) {
    try {
        _gameShop = ReadOfferJson<Shop::GameShop>(answer.Text);
        _gameShop.SetupSections();
        _remoteConfig = answer.Text;
        return true;
    } catch (const JsonError& error) {
        // The error can also come after the shop was assigned, while its products are being
        // created. Emptying it keeps a half-built shop from being used. _remoteConfig is
        // unchanged, as it is set only on success.
        _gameShop = {};
        Log::Error(fmt::format("TeskerLive: the shop can't be read. {}: {}", answer.Source, error.what()));
        return false;
    }
}

// Searches the products of all sections and returns the first match, or null after a log entry, so
// callers must test the result.
std::shared_ptr<Product> ShopManager::GetProductByIapId(const std::string& id) const {
    const auto found = std::ranges::find_if(
        _gameShop.ShopProducts, [&](const auto& product) { return product->Price.GetProductIAPId() == id; });
    if (found != _gameShop.ShopProducts.end()) return *found;
    Log::Information("The following product was not found: '" + id + "'");
    return nullptr;
}

}  // namespace ombrik::Tesker::Shop
