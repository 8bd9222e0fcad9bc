#pragma once

#include <memory>
#include <optional>
#include <string>

#include "liveops/package/CacheSystem.h"
#include "liveops/package/ConfigLoader.h"
#include "liveops/shop/GameShop.h"
#include "platform/content/Asset.h"
#include "platform/core/Task.h"
#include "platform/data/Json.h"

namespace ombrik::Tesker::Shop {

// The shop that comes with the game: assets/liveops/Shop.json, a shop as the service writes it.
class ShopConfigSO : public Asset {
    DESCRIBED_CLASS(ShopConfigSO, Asset)

public:
    const std::string& ShopConfig() const { return _shopConfig; }
    void CacheShopData(std::string text) { _shopConfig = std::move(text); }
    void ClearCache() { _shopConfig.clear(); }

private:
    void OnLoaded() override;

    Json _id, _name, _isdefaultstore, _sections;
    std::string _shopConfig;
};

// The shop that the service has for this player, or else the last one that can be read.
class ShopManager {
public:
    ShopManager();

    // Never fails: if no shop can be read, it is empty.
    Task<> Init();
    Shop::GameShop& GameShop() { return _gameShop; }
    const std::optional<Tesker::ConfigResponse>& ConfigResponse() const { return _configResponse; }
    const std::string& RemoteConfig() const { return _remoteConfig; }  // the text that was read
    // Null, with a line in the log, when no product has this id in the store.
    std::shared_ptr<Product> GetProductByIapId(const std::string& id) const;

private:
    bool Read(const ConfigText& answer);  // false if it can't be read

    ShopUrlHandler _urlHandler;
    CacheSystem _cache;
    std::optional<Tesker::ConfigResponse> _configResponse;
    std::string _remoteConfig;
    Shop::GameShop _gameShop;
};

}  // namespace ombrik::Tesker::Shop
