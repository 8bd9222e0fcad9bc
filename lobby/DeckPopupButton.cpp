/*
 * Opens the deck from a button and shows a bar with a way back while the deck is open. The button
 * is listened to only between OnEnabled and OnDisabled. OpenDeckView adds the handlers for closing
 * and for the bar's button, and OnPageClosed takes these off again.
 */
#include "lobby/DeckPopupButton.h"

#include "collection/deck/DeckBuildingScreen.h"
#include "collection/deck/DeckScreen.h"
#include "framework/screens/MainMenuScreen.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/controls/Button.h"

namespace ombrik {

DESCRIBE(BottomScreenBar, _button)
DESCRIBE(DeckPopupButton, _button)

void BottomScreenBar::OnCreated() {
    // Passes the click on as the bar's own event, so others can listen without reaching the
    // private button.
    _button->Clicked.Add(this, [this] { ButtonClicked.Raise(); });
}

namespace {

Ref<BottomScreenBar> Bar() {
    return GetMainMenuScreen()->Owner()->GetComponentInChildren<BottomScreenBar>(true);
}

}  // namespace

void DeckPopupButton::OnEnabled() { _button->Clicked.Add(this, &DeckPopupButton::OpenDeckView); }
void DeckPopupButton::OnDisabled() { _button->Clicked.Remove(this, &DeckPopupButton::OpenDeckView); }

void DeckPopupButton::OpenDeckView() {
    const auto page = GetMainMenuScreen()->ScreenSystem()->Open<DeckBuildingScreen>();
    page->DeckOpened.Add(this, &DeckPopupButton::ShowWayBack);
    page->ScreenSystem()->GetScreen<DeckScreen>()->Closed.Add(this, &DeckPopupButton::HideWayBack);
    page->Closed.Add(this, &DeckPopupButton::OnPageClosed);
    Bar()->ButtonClicked.Add(this, &DeckPopupButton::CloseCallback);
    // The handler for DeckOpened is added only after Open has returned, so the first showing is
    // started by hand.
    ShowWayBack();
}

void DeckPopupButton::CloseCallback() { GetMainMenuScreen()->ScreenSystem()->CloseCurrentScreen(); }

void DeckPopupButton::ShowWayBack() {
    GetMainMenuScreen()->TabsController()->FadeOut(true);
    Bar()->Open();
}

void DeckPopupButton::HideWayBack() { Bar()->Close(); }

void DeckPopupButton::OnPageClosed() {
    // The page is not stored by OpenDeckView, so it is looked up again here to remove the
    // handlers.
    const auto page = GetMainMenuSubScreen<DeckBuildingScreen>();
    page->Closed.Remove(this, &DeckPopupButton::OnPageClosed);
    page->ScreenSystem()->GetScreen<DeckScreen>()->Closed.Remove(this, &DeckPopupButton::HideWayBack);
    Bar()->ButtonClicked.Remove(this, &DeckPopupButton::CloseCallback);
}

}  // namespace ombrik
