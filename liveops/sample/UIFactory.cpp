/*
 * Chooses a popup by the feature's type, creates it and shows it, or closes a feature whose type
 * it doesn't know.
 */
#include "liveops/sample/UIFactory.h"

#include <optional>

#include "liveops/package/UIOffersConfigSO.h"
#include "liveops/sample/FeaturePopup.h"
#include "platform/core/Log.h"
#include "platform/scene/SceneObject.h"
#include "platform/system/MainThread.h"

namespace ombrik::Tesker {

namespace {
// The numbers are positions in the OfferPopups list of the config, so that list's order must agree
// with them.
std::optional<int> PopupOf(const std::string& type) {
    if (type == "1PO" || type == "ONE_PO") return 0;
    if (type == "SPIN") return 1;
    if (type == "NPO") return 2;
    if (type == "2PO" || type == "3PO") return 3;
    return std::nullopt;
}
}  // namespace

void UIFactory::ShowFeature(const std::shared_ptr<IFeature>& feature) {
    // Tested before the lookup, so popup 2 serves chains only when no factory for them was passed.
    if (feature->Type == "NPO" && _chains) return _chains->ShowFeature(feature);
    const auto index = PopupOf(feature->Type);
    if (!index) {
        Log::Error("Feature type not recognized: " + feature->Type);
        // The queue waits until the feature is closed. Posted, since it is only marked as shown after this call.
        MainThread::Post([feature] { feature->SetStatus(FeatureStatus::Closed); });
        return;
    }
    const auto popup =
        Instantiate(UIOffersConfigSO::Load()->OfferPopups.at(*index))->GetComponent<FeaturePopup>();
    // Must come before Show, which may already read the feature, as the wheel's does.
    popup->Initialize(feature);
    popup->Show();
}

}  // namespace ombrik::Tesker
