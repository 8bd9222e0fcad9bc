/*
 * Fills in two popups about feeding gears: one asks and passes the answer to a callback, the other
 * only tells. The second is opened and closed through static methods that find it by a shared id,
 * so callers needn't keep hold of it.
 */
#include "collection/upgrade/GearQuestions.h"

#include "common/localization/Localization.h"
#include "platform/data/Describe.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "progression/locks/FeatureUnlockerService.h"

namespace ombrik {

DESCRIBE(SacrificePopup, _message, _cancel, _confirm)
DESCRIBE(CannotSacrificePopup, _message)

void SacrificePopup::SetMessage(const std::string& message, std::function<void()> onCancel,
                                std::function<void()> onConfirm) {
    _message->SetText(message);
    const auto bind = [this](const Ref<Button>& button, std::function<void()> action) {
        button->Clicked.Add([this, action = std::move(action)] {
            Close();
            // An empty callback is allowed; the button then only closes the popup.
            if (action) action();
        });
    };
    bind(_cancel, std::move(onCancel));
    bind(_confirm, std::move(onConfirm));
}

namespace {
constexpr const char* CannotSacrificeId = "cannot sacrifice";
}

void CannotSacrificePopup::Show() {
    Popup::New<CannotSacrificePopup>(CannotSacrificeId).SetBackdrop(BackdropUsage::TriggerEvent);
}

void CannotSacrificePopup::OnOpen() {
    // The text depends on whether the player has the feature for getting more gears yet.
    const bool canSummon = GetFeatureUnlockerService()->IsUnlocked("GachaDisplay");
    _message->SetText(
        Localization::GetTranslation(canSummon ? "l_cannot_sacrifice" : "l_cannot_sacrifice_yet"));
}

void CannotSacrificePopup::TakeBack() {
    // May be called when there is no popup system, and then does nothing.
    if (PopupSystem::Current()) Popup::Cancel(CannotSacrificeId);
}

}  // namespace ombrik
