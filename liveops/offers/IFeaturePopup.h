#pragma once

#include <memory>

namespace ombrik::Tesker {

class IFeature;

// A popup that shows an offer.
class IFeaturePopup {
public:
    virtual ~IFeaturePopup() = default;
    virtual void Initialize(const std::shared_ptr<IFeature>& feature) = 0;  // before it is shown
    virtual void Show() = 0;
    virtual void Hide() = 0;
};

}  // namespace ombrik::Tesker
