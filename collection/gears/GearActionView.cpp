#include "collection/gears/GearActionView.h"

#include "collection/gears/CardPopUp.h"
#include "collection/gears/GearView.h"
#include "framework/views/UIService.h"
#include "framework/widgets/AccessControlButton.h"
#include "items/gears/Gear.h"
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
    Upgrade->Owner()->SetActive(actions & UpgradeAction);
    Remove->Owner()->SetActive(actions & RemoveAction);
    Add->Owner()->SetActive(actions & AddAction);
    Upgrade->Button()->Clicked.RemoveAll();
    Upgrade->Button()->Clicked.Add(this, &GearActionView::ShowCard);
    _panel->Owner()->SetAsLastSibling();
}

void GearActionView::ShowCard() {
    const auto data = std::make_shared<CardPopUpViewData>();
    data->AssociatedGear = View->AssociatedGear();
    data->ScriptableGear = data->AssociatedGear->GearSettings;
    data->AddCard = Add->Owner()->IsActive();
    data->RemoveCard = Remove->Owner()->IsActive();
    data->LevelUp = data->RankUp = true;
    GetUIService()->ShowPopUp<CardPopUp>(data).Forget();
}

void GearActionView::SetBreakButtonActive(bool on) {
    Break->Owner()->SetActive(on);
    _panel->SetHeight(on ? _panelSizeWithBreakButton : _panelSizeWithoutBreakButton);
}

float GearActionView::Height() const { return _panel->Height(); }

void GearActionView::Close() {
    if (!_isOpen) return;
    _isOpen = false;
    _panel->Owner()->SetActive(false);
    onClose.Raise();
}

}  // namespace ombrik
