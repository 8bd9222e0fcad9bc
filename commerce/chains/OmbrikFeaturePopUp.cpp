/*
 * Ties a popup to one feature of the package. Initialize subscribes to its status, and Hide, which
 * InvalidData also triggers, ends that subscription. Disabling the popup sets the feature to
 * Closed.
 */
#include "commerce/chains/OmbrikFeaturePopUp.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(OmbrikFeaturePopUp)

void OmbrikFeaturePopUp::Initialize(const std::shared_ptr<Tesker::IFeature>& feature) {
    _feature = feature;
    feature->StatusChanged.Add(this, &OmbrikFeaturePopUp::OnStatusChanged);
}

void OmbrikFeaturePopUp::Hide() {
    if (_feature) _feature->StatusChanged.Remove(this, &OmbrikFeaturePopUp::OnStatusChanged);
}

void OmbrikFeaturePopUp::Purchase() { _feature->Purchase(); }

void OmbrikFeaturePopUp::OnStatusChanged(std::string status, std::shared_ptr<Tesker::IFeature>) {
    if (status == Tesker::FeatureStatus::InvalidData) Hide();
}

// The feature is null if the popup is disabled before Initialize.
void OmbrikFeaturePopUp::OnDisabled() {
    if (_feature) _feature->SetStatus(Tesker::FeatureStatus::Closed);
}

}  // namespace ombrik
