#include "collection/upgrade/LevelupPurchaseButton.h"

#include <algorithm>

#include "collection/upgrade/GearQuestions.h"
#include "collection/upgrade/ILevelupScreen.h"
#include "common/localization/Localization.h"
#include "items/gears/Gear.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(LevelupPurchaseButton, _noGearSelected)

void LevelupPurchaseButton::SetStateNogear(bool isEmpty) { _noGearSelected->SetActive(isEmpty); }

bool LevelupPurchaseButton::NeedsConfirmation() const {
    return std::ranges::any_of(_screen->SelectedGears(), [](const auto& gear) {
        return !gear->IsDummy() && (gear->Rank() > 3 || gear->Rarity()->Stars >= 4);
    });
}

void LevelupPurchaseButton::ExecutePurchase() {
    if (_screen->SelectedGears().empty()) return;
    if (!NeedsConfirmation()) return PurchaseButton::ExecutePurchase();
    Popup::New<SacrificePopup>()
        .OnOpen([self = Ref(this)](SacrificePopup& popup) {
            popup.SetMessage(Localization::GetTranslation("l_high_rank_gear_description"), nullptr, [self] {
                if (self && self->IsPurchasable()) self->PurchaseButton::ExecutePurchase();
            });
        })
        .SetBackdrop(BackdropUsage::TriggerEvent);
}

}  // namespace ombrik
