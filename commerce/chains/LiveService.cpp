/*
 * Starts the package and gives it the factory through which it shows offers. A chain that can be
 * played and isn't over opens a ChainedOfferPopup, and its feature is set to Closed once that
 * popup ends. Whatever can't be shown is closed the same way, without a popup.
 */
#include "commerce/chains/LiveService.h"

#include "commerce/chains/ChainedOfferPopup.h"
#include "commerce/chains/ChainedOfferUtility.h"
#include "commerce/chains/LiveOpsManager.h"
#include "liveops/package/TeskerLive.h"
#include "liveops/payments/TeskerLiveBridge.h"
#include "platform/data/Describe.h"
#include "platform/system/MainThread.h"

namespace ombrik {

DESCRIBE(LiveService)

Task<> LiveService::InitializeAsync() {
    co_await Tesker::TeskerLive::Initialize(std::make_shared<Tesker::TeskerLiveBridge>(), nullptr, nullptr,
                                            std::make_shared<OmbrikUIFactory>(), nullptr);
    _isInitialized = true;
}

void OmbrikUIFactory::ShowFeature(const std::shared_ptr<Tesker::IFeature>& feature) {
    // Closes the feature in the next frame, because the package sets it "Shown" when this returns.
    const auto closeSoon = [feature] {
        MainThread::Post([feature] { feature->SetStatus(Tesker::FeatureStatus::Closed); });
    };
    const auto chain = std::dynamic_pointer_cast<Tesker::NPO>(feature);
    // The cast is tested first, because a feature of another kind gives null here and CanBePlayed
    // needs a chain.
    if (!chain || !ChainedOfferUtility::CanBePlayed(*chain) || LiveFeatureDefinition(*feature).IsOver() ||
        !PopupSystem::Current())
        return closeSoon();
    Popup::New<ChainedOfferPopup>()
        .OnOpen([feature](ChainedOfferPopup& popup) {
            // The feature is set before the popup is announced, so listeners of
            // OnLiveOpsPopupShown get a popup that already has it.
            popup.Initialize(feature);
            GetLiveOpsManager()->DisplayedPopup(Ref<OmbrikFeaturePopUp>(&popup));
        })
        .OnEnd(closeSoon)
        .SetBackdrop(BackdropUsage::TriggerEvent);
}

}  // namespace ombrik
