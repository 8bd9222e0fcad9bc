#pragma once

#include "framework/popups/APopupOpener.h"
#include "items/rewards/TransactionLocation.h"

namespace ombrik {

// Sells gems to somebody who lacks them, wherever that is.
class BuyGemsCanvasController : public Popup {
    DESCRIBED_CLASS(BuyGemsCanvasController, Popup)

public:
    static Ref<BuyGemsCanvasController> Open(TransactionLocation location, BackdropUsage backdrop);
    // The location that analytics get for purchases made here.
    void SetTransactionLocation(TransactionLocation location);

    void OnEnabled() override;
    void OnDisabled() override;

private:
    void Refresh();

    std::vector<Ref<SceneObject>> _noAdsTags;  // shown on packs that also end the adverts
};

class BuyGemsPopupOpener : public APopupOpener<BuyGemsCanvasController> {
    DESCRIBED_CLASS(BuyGemsPopupOpener, PopupOpener)

protected:
    PopupBuilder<BuyGemsCanvasController> CreatePopupBuilder() override;

private:
    TransactionLocation _transactionLocation = TransactionLocation::BossModeTicketPack;
};

}  // namespace ombrik
