#pragma once

#include "framework/IService.h"
#include "framework/Inject.h"
#include "platform/core/Announcement.h"
#include "sdk_bridge/GrindleTypes.h"

namespace ombrik {

class NakamaManager;

// Knows whether the player owns the double speed for fights, which two products of the store contain, and grants it.
class DoubleSpeedService : public Service {
    DESCRIBED_CLASS(DoubleSpeedService, Service)

public:
    static constexpr const char* PRODUCT = "com.ombrik.double.speed";
    static constexpr const char* DISCOUNTED_PRODUCT = "com.ombrik.double.speed.discount";

    Task<> InitializeAsync() override;

    bool IsOwned() const;
    Announcement<> Bought;

private:
    void OnPurchaseConcluded(ProductReceivedInfo product, bool succeeded);

    Inject<NakamaManager> _nakamaManager;
};

Ref<DoubleSpeedService> GetDoubleSpeedService();

}  // namespace ombrik
