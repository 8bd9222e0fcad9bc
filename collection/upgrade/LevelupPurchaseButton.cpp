/*
 * Puts a question between the tap and the payment when the selected gears are worth a second
 * thought. Question picks the text, and an empty one means that the payment goes ahead at once;
 * otherwise the popup's callback pays.
 */
#include "collection/upgrade/LevelupPurchaseButton.h"

#include <algorithm>

#include "collection/upgrade/GearQuestions.h"
#include "collection/upgrade/ILevelupScreen.h"
#include "common/localization/Localization.h"
#include "items/gears/Gear.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(LevelupPurchaseButton, _noGearSelected)

void LevelupPurchaseButton::SetStateNogear(bool isEmpty) { _noGearSelected->SetActive(isEmpty); }

std::string LevelupPurchaseButton::Question() const {
    // Losing the last gear of a kind outranks the general warning, so only one question is asked.
    if (const auto last = _screen->LastOfItsKind())
        return Format(Localization::GetTranslation("l_last_gear_question"), last->Name());
    const bool isPrecious = std::ranges::any_of(_screen->SelectedGears(), [](const auto& gear) {
        // Dummies don't count. Rank 4 or four stars is enough: a gear of rank 3 with three stars
        // passes without a question.
        return !gear->IsDummy() && (gear->Rank() > 3 || gear->Rarity()->Stars >= 4);
    });
    return isPrecious ? Localization::GetTranslation("l_high_rank_gear_description") : "";
}

void LevelupPurchaseButton::ExecutePurchase() {
    if (_screen->SelectedGears().empty()) return;
    const std::string question = Question();
    if (question.empty()) return PurchaseButton::ExecutePurchase();
    Popup::New<SacrificePopup>()
        .OnOpen([self = Ref(this), question](SacrificePopup& popup) {
            popup.SetMessage(question, nullptr, [self] {
                // Checked again, since the state may have changed while the popup was open. The
                // qualified call skips the override, which would ask the same question again.
                if (self && self->IsPurchasable()) self->PurchaseButton::ExecutePurchase();
            });
        })
        .SetBackdrop(BackdropUsage::TriggerEvent);
}

}  // namespace ombrik
