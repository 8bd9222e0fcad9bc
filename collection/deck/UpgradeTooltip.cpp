#include "collection/deck/UpgradeTooltip.h"

#include "collection/deck/UpgradeTooltipHelpers.h"
#include "collection/summon/SummonManager.h"
#include "framework/screens/MainMenuScreen.h"
#include "items/gears/GearService.h"
#include "platform/data/Describe.h"
#include "tutorial/TutorialSystem.h"

namespace ombrik {

DESCRIBE(UpgradeTooltip, (_deckTabBadge, Optional), RefreshTooltipFromDeckScreen, RefreshFromGearReplacerView)

void UpgradeTooltip::Initialize() {
    const auto menu = GetMainMenuScreen();
    auto& onTabClicked = menu->TabsController()->onTabClicked;
    if (!onTabClicked.Has(this, &UpgradeTooltip::Refresh)) onTabClicked.Add(this, &UpgradeTooltip::Refresh);
    Refresh(menu->CurrentTab());
}

void UpgradeTooltip::Refresh(TabId tab) {
    if (tab != TabId::Root || !TutorialHelpers::AreMainTutorialsCompleted() || HasFreePurchaseAvailable())
        return Owner()->SetActive(false);
    if (!UpgradeTooltipHelpers::ShouldShowUpgradeTooltipPopup(_hasBeenShown)) return;
    if (_deckTabBadge) _deckTabBadge->SetActive(false);
    Owner()->SetActive(true);
    _hasBeenShown = true;
}

void UpgradeTooltip::RefreshTooltipFromDeckScreen() {
    Owner()->SetActive(TutorialHelpers::AreMainTutorialsCompleted() &&
                       GetGearService()->Deckbuilding().CurrentDeckIsFull() &&
                       UpgradeTooltipHelpers::ShouldShowUpgradeTooltipPopup(false));
}

void UpgradeTooltip::RefreshFromGearReplacerView(bool isShown) {
    if (isShown)
        Owner()->SetActive(false);
    else
        RefreshTooltipFromDeckScreen();
}

bool UpgradeTooltip::HasFreePurchaseAvailable() const {
    const auto summons = SummonManager::Instance();
    return summons && summons->HasFreeSummonUp();
}

}  // namespace ombrik
