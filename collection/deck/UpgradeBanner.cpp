/*
 * Switches its own object on when the main tutorials are done and the deck is weak enough, and off
 * on Hide.
 */
#include "collection/deck/UpgradeBanner.h"

#include "collection/deck/UpgradeTooltipHelpers.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "tutorial/TutorialHelpers.h"

namespace ombrik {

DESCRIBE(UpgradeBanner, Hide)

void UpgradeBanner::RefreshOnTabBattleClicked() {
    // The constant true picks DeckPowerForceShowThreshold.
    Owner()->SetActive(TutorialHelpers::AreMainTutorialsCompleted() &&
                       UpgradeTooltipHelpers::ShouldShowUpgradeTooltipPopup(true));
}

void UpgradeBanner::Hide() { Owner()->SetActive(false); }

}  // namespace ombrik
