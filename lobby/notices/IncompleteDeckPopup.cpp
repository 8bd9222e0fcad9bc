/*
 * Opens the popup with a handler for its closing, which first switches the menu to the deck's tab
 * and then runs the callback. A null menu or an empty callback is skipped.
 */
#include "lobby/notices/IncompleteDeckPopup.h"

#include "framework/screens/MainMenuScreen.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(IncompleteDeckPopup)

void IncompleteDeckPopup::LeadToDeck(const Ref<MainMenuScreen>& menu, std::function<void()> onDeckOpened) {
    Popup::New<IncompleteDeckPopup>()
        .OnClose([=](IncompleteDeckPopup&) {
            if (menu) menu->SimulateClickOnTab(TabId::Deck, false);
            if (onDeckOpened) onDeckOpened();
        })
        .SetBackdrop(BackdropUsage::TriggerEvent);
}

}  // namespace ombrik
