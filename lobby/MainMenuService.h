#pragma once

#include <functional>

#include "framework/IService.h"
#include "framework/Inject.h"

namespace ombrik {

class GearService;
class MainMenuScreen;

// Checks for the screens of bosses and of the tower whether the player's deck is complete.
class MainMenuService : public Service {
    DESCRIBED_CLASS(MainMenuService, Service)

public:
    bool HasIncompletedDeck() const;
    // If the deck isn't complete, leads the player to it and returns true.
    bool TryOpenIncompleteDeckPopup(const Ref<MainMenuScreen>& screen,
                                    std::function<void()> onDeckOpened = nullptr) const;

private:
    Inject<GearService> _gearService;
};

}  // namespace ombrik
