/*
 * Remote-configuration records that each carry a whole catalogue as one JSON text. The offer and
 * product services parse theirs while they initialize; where the remote configuration is silent,
 * the text stays empty.
 */
#pragma once

#include <string>

#include "common/IRemoteConfig.h"

namespace ombrik {

// Catalogues of the shop, as texts.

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

}  // namespace ombrik
