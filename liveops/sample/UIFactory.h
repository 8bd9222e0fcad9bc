#pragma once

#include "liveops/package/Host.h"

namespace ombrik::Tesker {

// Shows each kind of offer in the package's own popup. A game that has its own popup for chains passes a
// factory for them, which then shows chains.
class UIFactory : public IUIFactory {
public:
    explicit UIFactory(std::shared_ptr<IUIFactory> chains = nullptr) : _chains(std::move(chains)) {}
    void ShowFeature(const std::shared_ptr<IFeature>& feature) override;

private:
    std::shared_ptr<IUIFactory> _chains;
};

}  // namespace ombrik::Tesker
