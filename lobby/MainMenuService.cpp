/*
 * Tells whether the deck is too incomplete for a run and leads the player to it if so.
 */
#include "lobby/MainMenuService.h"

#include "framework/screens/MainMenuScreen.h"
#include "items/gears/GearService.h"
#include "lobby/notices/IncompleteDeckPopup.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(MainMenuService, _gearService)

bool MainMenuService::HasIncompletedDeck() const {
    const auto& decks = _gearService->Deckbuilding();
    // Ignoring the restrictions excuses a deck only if IsDeckNotCompleted is false as well.
    // MainMenu::BeginRun is more lenient, as ignoring them is enough there.
    const bool isExcused = _gearService->IgnoreDeckSlotRestrictions() && !decks.IsDeckNotCompleted();
    return !decks.CanPlay() && !isExcused;
}

bool MainMenuService::TryOpenIncompleteDeckPopup(const Ref<MainMenuScreen>& screen,
                                                 std::function<void()> onDeckOpened) const {
    // On this path onDeckOpened is dropped without being called.
    if (!HasIncompletedDeck()) return false;
    IncompleteDeckPopup::LeadToDeck(screen, std::move(onDeckOpened));
    return true;
}

}  // namespace ombrik
