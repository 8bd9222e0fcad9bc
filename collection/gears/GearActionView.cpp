/*
 * Runs the panel of actions for the gear in View. Open switches the buttons by a set of flags, and
 * the upgrade button leads to ShowCard, which reads those buttons back to tell the large card what
 * it may offer. Close hides the panel and tells the listeners.
 */
#include "collection/gears/GearActionView.h"

#include "actions/perks/gear/GearPerkService.h"
#include "collection/gears/CardPopUp.h"
#include "collection/gears/GearView.h"
#include "framework/localization/Translator.h"
#include "framework/views/UIService.h"
#include "framework/widgets/AccessControlButton.h"
#include "items/config/RunSettings.h"
#include "items/gears/Gear.h"
#include "items/gears/GearService.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/RectTransform.h"
#include "platform/ui/controls/Button.h"

namespace ombrik {

DESCRIBE(GearActionView, View, Upgrade, Add, Break, Remove, NotifUpgrade, _panel, _panelSizeWithBreakButton,
         _panelSizeWithoutBreakButton)

void GearActionView::Open(int actions) {
    _isOpen = true;
    _panel->Owner()->SetActive(true);
    // The actions are bits: 5 is UpgradeAction + AddAction and leaves Remove hidden.
    Upgrade->Owner()->SetActive(actions & UpgradeAction);
    Remove->Owner()->SetActive(actions & RemoveAction);
    Add->Owner()->SetActive(actions & AddAction);
    ShowWhatIsLeft();
    // The panel can be opened many times. Without this, each opening would add a handler, and one
    // click would ask for several cards.
    Upgrade->Button()->Clicked.RemoveAll();
    Upgrade->Button()->Clicked.Add(this, &GearActionView::ShowCard);
    _panel->Owner()->SetAsLastSibling();
}

// The card of a finished gear leads to its abilities.
void GearActionView::ShowWhatIsLeft() const {
    const Gear& gear = *View->AssociatedGear();
    const auto& upgrades = GetGearService()->UpgradeSystem();
    // Both the level and the rank must be at their maximum; the label changes only if the gear
    // perks are enabled too.
    const bool isFinished = upgrades.IsMaxLevel(gear) && upgrades.IsMaxRank(gear);
    const auto translator = Upgrade->Owner()->GetComponentInChildren<Translator>();
    translator->Key = isFinished && GetGearPerkService()->Config()->Enable ? "l_abilities" : "l_gear_upgrade";
    // The new key was only stored, so the text is translated again.
    translator->Translate();
}

void GearActionView::ShowCard() {
    const auto data = std::make_shared<CardPopUpViewData>();
    data->AssociatedGear = View->AssociatedGear();
    data->ScriptableGear = data->AssociatedGear->GearSettings;
    // Taken from the buttons as Open set them, so the card offers to add or remove just as the
    // panel does.
    data->AddCard = Add->Owner()->IsActive();
    data->RemoveCard = Remove->Owner()->IsActive();
    // Always both, because the card itself leaves out whatever is at its maximum.
    data->LevelUp = data->RankUp = true;
    GetUIService()->ShowPopUp<CardPopUp>(data).Forget();
}

void GearActionView::SetBreakButtonActive(bool on) {
    Break->Owner()->SetActive(on);
    _panel->SetHeight(on ? _panelSizeWithBreakButton : _panelSizeWithoutBreakButton);
}

float GearActionView::Height() const { return _panel->Height(); }

void GearActionView::Close() {
    // Makes a second call harmless: onClose is raised once per opening.
    if (!_isOpen) return;
    // Cleared before the event, so a listener that calls Close again returns at once.
    _isOpen = false;
    _panel->Owner()->SetActive(false);
    onClose.Raise();
}

}  // namespace ombrik
