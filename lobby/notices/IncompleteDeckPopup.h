#pragma once

#include <functional>

#include "framework/popups/Popup.h"

namespace ombrik {

class MainMenuScreen;

// Says that the deck has room for more gears.
class IncompleteDeckPopup : public Popup {
    DESCRIBED_CLASS(IncompleteDeckPopup, Popup)

public:
    // Opens the popup, and the deck's page when it closes.
    static void LeadToDeck(const Ref<MainMenuScreen>& menu, std::function<void()> onDeckOpened = nullptr);
};

}  // namespace ombrik
