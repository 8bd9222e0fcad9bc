#pragma once

#include <functional>

#include "framework/IService.h"
#include "framework/Inject.h"

namespace ombrik {

class GearService;
class MainMenuScreen;

// For the screens of bosses and of the tower: whether the player's deck may go there.
class MainMenuService : public Service {
    DESCRIBED_CLASS(MainMenuService, Service)

public:
    bool HasIncompletedDeck() const;
    // Leads the player to the deck when it isn't complete. False when it is.
    bool TryOpenIncompleteDeckPopup(const Ref<MainMenuScreen>& screen,
                                    std::function<void()> onDeckOpened = nullptr) const;

private:
    Inject<GearService> _gearService;
};

}  // namespace ombrik
