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

// How wheels draw their rewards; without replacement the current one can't come again.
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

    // Where the services are. "{0}" is the kind of server: tech, staging or dev; for shops it is "-staging" or nothing.
    // Addresses that begin with "local:" are answered inside the program.
    std::string OffersHost;
    std::string ShopHost;

    // What the first start without a network has.
    Ref<OffersConfigSO> OffersConfig;
    Ref<Shop::ShopConfigSO> ShopConfig;
};

}  // namespace ombrik::Tesker
