#pragma once

#include "framework/IService.h"
#include "liveops/package/Host.h"

namespace ombrik {

// Starts the package of live operations, which fetches the offers of this player.
class LiveService : public Service {
    DESCRIBED_CLASS(LiveService, Service)

public:
    Task<> InitializeAsync() override;
};

// Shows offers of the package. The game has chains only: others are closed at once, so that the next one follows.
class OmbrikUIFactory : public Tesker::IUIFactory {
public:
    void ShowFeature(const std::shared_ptr<Tesker::IFeature>& feature) override;
};

}  // namespace ombrik
