#pragma once

#include "framework/popups/Popup.h"
#include "items/rewards/TransactionLocation.h"

namespace ombrik {

// Sells gems to somebody who lacks them, wherever that is.
class BuyGemsCanvasController : public Popup {
    DESCRIBED_CLASS(BuyGemsCanvasController, Popup)

public:
    static Ref<BuyGemsCanvasController> Open(TransactionLocation location, BackdropUsage backdrop);
    // What the purchases made here are reported with.
    void SetTransactionLocation(TransactionLocation location);

    void OnEnabled() override;
    void OnDisabled() override;

private:
    void Refresh();

    std::vector<Ref<SceneObject>> _noAdsTags;  // whoever buys such a pack also ends the adverts
};

}  // namespace ombrik
