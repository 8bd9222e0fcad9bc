#include "lobby/DeckPopupButton.h"

#include "collection/deck/DeckBuildingScreen.h"
#include "framework/screens/MainMenuScreen.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/controls/Button.h"

namespace ombrik {

DESCRIBE(BottomScreenBar, _button)
DESCRIBE(DeckPopupButton, _button)

void BottomScreenBar::OnCreated() {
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
    const auto menu = GetMainMenuScreen();
    menu->ScreenSystem()->Open<DeckBuildingScreen>()->Closed.Add(this, &DeckPopupButton::OnDeckClosed);
    menu->TabsController()->FadeOut(true);
    Bar()->Open();
    Bar()->ButtonClicked.Add(this, &DeckPopupButton::CloseCallback);
}

void DeckPopupButton::CloseCallback() { GetMainMenuScreen()->ScreenSystem()->CloseCurrentScreen(); }

void DeckPopupButton::OnDeckClosed() {
    GetMainMenuSubScreen<DeckBuildingScreen>()->Closed.Remove(this, &DeckPopupButton::OnDeckClosed);
    Bar()->ButtonClicked.Remove(this, &DeckPopupButton::CloseCallback);
    Bar()->Close();
}

}  // namespace ombrik
