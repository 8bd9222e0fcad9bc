/*
 * Loads the settings of the offers and the shop from one asset and describes the fields it holds.
 */
#include "liveops/package/TeskerLiveSettings.h"

#include "liveops/offers/FeaturesConfig.h"
#include "liveops/shop/ShopManager.h"
#include "platform/content/Assets.h"
#include "platform/data/Describe.h"

namespace ombrik::Tesker {

// `Version` isn't listed, as it is a constant of the class and not a value of the asset.
DESCRIBE(TeskerLiveSettings, IsOfferEnabled, IsShopEnabled, DrawMode, OffersHost, ShopHost, OffersConfig,
         ShopConfig)

Ref<TeskerLiveSettings> TeskerLiveSettings::Load() {
    return Assets::Load<TeskerLiveSettings>("liveops/TeskerLiveSettings");
}

}  // namespace ombrik::Tesker
