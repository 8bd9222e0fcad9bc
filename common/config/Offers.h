#pragma once

#include <string>
#include <vector>

#include "common/IRemoteConfig.h"

namespace ombrik {

// What the shop sells. The texts are catalogues, which the shop's services read.

class CustomizableOfferConfig : public IRemoteConfig {
    DESCRIBED_CLASS(CustomizableOfferConfig, IRemoteConfig)

public:
    void OnRead();

    bool OfferEnabled = false;
    std::vector<std::string> OfferCalendar;
};

class OfferRemoteConfig : public IRemoteConfig {
    DESCRIBED_CLASS(OfferRemoteConfig, IRemoteConfig)

public:
    std::string OfferJsonConfig;
};

class ProductRemoteConfig : public IRemoteConfig {
    DESCRIBED_CLASS(ProductRemoteConfig, IRemoteConfig)

public:
    std::string ProductJsonConfig;
};

class PurchaseRemoteConfig : public IRemoteConfig {
    DESCRIBED_CLASS(PurchaseRemoteConfig, IRemoteConfig)

public:
    std::string PurchaseJsonConfig;
};

class BundleRemoteConfig : public IRemoteConfig {
    DESCRIBED_CLASS(BundleRemoteConfig, IRemoteConfig)

public:
    std::string BundleJsonConfig;
};

// Whether a purchase asks for a confirmation first.
class ConfirmationPopUpRemoteConfig : public IRemoteConfig {
    DESCRIBED_CLASS(ConfirmationPopUpRemoteConfig, IRemoteConfig)

public:
    bool Enabled = false;
};

}  // namespace ombrik
