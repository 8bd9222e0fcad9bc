#pragma once

#include <string>
#include <string_view>

#include "platform/content/Asset.h"
#include "platform/data/Enumeration.h"

namespace ombrik::Tesker {

class OffersConfigSO;
namespace Shop {
class ShopConfigSO;
}

// How wheels draw their rewards. With NoReplacement the present reward isn't drawn again.
DESCRIBED_ENUM(DrawMode, Replacement, NoReplacement)

// assets/liveops/TeskerLiveSettings.json
class TeskerLiveSettings : public Asset {
    DESCRIBED_CLASS(TeskerLiveSettings, Asset)

public:
    static constexpr std::string_view Version = "3.4.1";  // as the services know it
    static Ref<TeskerLiveSettings> Load();

    bool IsOfferEnabled = false;
    bool IsShopEnabled = false;
    ombrik::Tesker::DrawMode DrawMode = ombrik::Tesker::DrawMode::Replacement;

    // The addresses of the services. "{0}" is the kind of server: tech, staging or dev; for shops "-staging"
    // or nothing. Addresses that begin with "local:" are answered inside the program.
    std::string OffersHost;
    std::string ShopHost;

    // Used by a first start without a network.
    Ref<OffersConfigSO> OffersConfig;
    Ref<Shop::ShopConfigSO> ShopConfig;
};

}  // namespace ombrik::Tesker
