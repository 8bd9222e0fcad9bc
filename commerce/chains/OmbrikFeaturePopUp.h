#pragma once

#include "framework/popups/Popup.h"
#include "liveops/offers/IFeature.h"
#include "liveops/offers/IFeaturePopup.h"

namespace ombrik {

// Base of popups that show an offer of the package. While one is open no other offer is shown.
class OmbrikFeaturePopUp : public Popup, public Tesker::IFeaturePopup {
    DESCRIBED_CLASS(OmbrikFeaturePopUp, Popup)

public:
    void Initialize(const std::shared_ptr<Tesker::IFeature>& feature) override;
    void Show() override {}
    void Hide() override;     // stops listening to the feature, but stays open
    virtual void Purchase();  // by the package; not for chains, whose steps are paid with the game's prices
    virtual void OnStatusChanged(std::string status, std::shared_ptr<Tesker::IFeature> feature);

    void OnDisabled() override;

protected:
    std::shared_ptr<Tesker::IFeature> _feature;
};

}  // namespace ombrik
