#pragma once

#include "framework/IService.h"

namespace ombrik {

// Analytics of the framework's own, which this game has none of: it reports through GameplayAnalyticsService. Whoever
// registers this service learns so from the error of its initialisation.
class AnalyticsService : public Service {
    DESCRIBED_CLASS(AnalyticsService, Service)

public:
    Task<> InitializeAsync() override;
};

}  // namespace ombrik
