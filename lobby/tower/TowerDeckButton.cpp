/*
 * Extends the general deck button for the tower: the deck opens with the faction bonuses of the
 * current chapter beside it, and closing it leads back to the tower's page. Each override calls
 * its base and adds the tower's part.
 */
#include "lobby/tower/TowerDeckButton.h"

#include "collection/deck/DeckBuildingScreen.h"
#include "framework/screens/MainMenuScreen.h"
#include "items/gears/GearDeckbuilding.h"
#include "items/gears/GearService.h"
#include "lobby/tower/TowerModeScreen.h"
#include "modes/tower/FactionPanel.h"
#include "modes/tower/TowerModeService.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(TowerDeckButton)

Ref<FactionPanel> TowerDeckButton::Factions() {
    // The panel belongs to the deck building screen, not to this button. It may be missing, so
    // callers test the result.
    return GetMainMenuSubScreen<DeckBuildingScreen>()->Owner()->GetComponentInChildren<FactionPanel>(true);
}

void TowerDeckButton::OpenDeckView() {
    DeckPopupButton::OpenDeckView();  // this also closes the tower's page
    GetGearService()->Deckbuilding().ChangeDeck(0);
}

void TowerDeckButton::ShowWayBack() {
    DeckPopupButton::ShowWayBack();
    if (const auto factions = Factions()) {
        factions->Open();
        // These are the same modifiers that the tower's page shows in its own panel.
        factions->Refresh(GetTowerModeService()->GetCurrentChapterData().FactionStatsModifiers);
    }
}

void TowerDeckButton::HideWayBack() {
    // Undoes ShowWayBack in reverse order: the panel first, then the base.
    if (const auto factions = Factions()) factions->Close();
    DeckPopupButton::HideWayBack();
}

void TowerDeckButton::CloseCallback() {
    DeckPopupButton::CloseCallback();
    GetGearService()->Deckbuilding().ChangeDeck(0);
    // Comes last, so that the deck is already set when the page opens.
    GetMainMenuScreen()->ScreenSystem()->Open<TowerModeScreen>();
}

}  // namespace ombrik
