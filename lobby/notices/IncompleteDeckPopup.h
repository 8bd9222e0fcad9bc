#pragma once

#include <functional>

#include "framework/popups/Popup.h"

namespace ombrik {

class MainMenuScreen;

// Says that the deck has room for more gears.
class IncompleteDeckPopup : public Popup {
    DESCRIBED_CLASS(IncompleteDeckPopup, Popup)

public:
    // Opens it, and the page of the deck when it closes.
    static void LeadToDeck(const Ref<MainMenuScreen>& menu, std::function<void()> onDeckOpened = nullptr);
};

}  // namespace ombrik
