#pragma once

#include <string_view>

#include "platform/content/Asset.h"
#include "platform/data/Enumeration.h"

namespace ombrik::Tesker {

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
};

}  // namespace ombrik::Tesker
