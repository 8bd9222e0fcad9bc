/*
 * Hosts the deck and the upgrade screens as sub-screens of one page and switches the pre-game
 * environment off while the page is open. Opening the page opens the deck. Returning from the
 * upgrade screen calls OpenDeck too, so DeckOpened is raised each time, not just once per visit.
 */
#include "collection/deck/DeckBuildingScreen.h"

#include "collection/deck/DeckScreen.h"
#include "collection/upgrade/FeedPanel.h"
#include "collection/upgrade/GearScreens.h"
#include "collection/upgrade/LevelupModule.h"
#include "collection/upgrade/UpgradeScreen.h"
#include "framework/screens/MainMenuScreen.h"
#include "lobby/PreGameFirePitCharacterManager.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(DeckBuildingScreen, _subScreens, (_currenciesRoot, Optional))

void DeckBuildingScreen::OnOpen() {
    OpenDeck();
    PreGameFirePitCharacterManager::ShowEnvironment(false);
}

void DeckBuildingScreen::OnClose() {
    PreGameFirePitCharacterManager::ShowEnvironment(true);
    // The sub-screen gets closed along with the page, so the next OnOpen starts from a fresh deck.
    _subScreens->CloseCurrentScreen();
    if (const auto menu = GetMainMenuScreen()) menu->TabsController()->FadeIn(true);
    // Listeners last for one visit and have to subscribe again before they can hear of the next.
    DeckOpened.RemoveAll();
}

Ref<DeckScreen> DeckBuildingScreen::OpenDeck() {
    const auto deck = _subScreens->Open<DeckScreen>();
    DeckOpened.Raise();
    return deck;
}

Ref<UpgradeScreen> DeckBuildingScreen::OpenUpgradeScreen() { return _subScreens->Open<UpgradeScreen>(); }
Ref<GearLevelupScreen> DeckBuildingScreen::OpenLevelup() { return _subScreens->Open<GearLevelupScreen>(); }
Ref<GearRankupScreen> DeckBuildingScreen::OpenRankup() { return _subScreens->Open<GearRankupScreen>(); }

Ref<ILevelupScreen> DeckBuildingScreen::GetLevelupScreen() const {
    const auto modules = _subScreens->GetScreen<UpgradeScreen>()->Modules();
    return Ref<ILevelupScreen>(modules->GetModule<LevelupModule>()->Feed());
}

void DeckBuildingScreen::SetActiveCurrencies(bool isActive) {
    if (_currenciesRoot) _currenciesRoot->SetActive(isActive);
}

}  // namespace ombrik
