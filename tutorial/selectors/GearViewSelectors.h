#pragma once

#include "platform/core/Ref.h"
#include "platform/data/Described.h"
#include "platform/data/Enumeration.h"

namespace ombrik {

class DeckBuildingScreen;
class DeckScreen;
class GearView;

namespace FTUE {

// The lobby's deck, or null while there is none.
Ref<DeckScreen> FindDeckScreen();

// Chooses a card of the deck screen for a step. Null, with a warning in the log, when there is none.
class IGearViewSelector : public Described {
    DESCRIBED_CLASS(IGearViewSelector, Described)

public:
    virtual Ref<GearView> GetGearView() const = 0;
};

DESCRIBED_ENUM(Position, First, Last)

// Of the cards below the deck, the first or the last that is no dummy.
class GearViewSelector : public IGearViewSelector {
    DESCRIBED_CLASS(GearViewSelector, IGearViewSelector)

public:
    Ref<GearView> GetGearView() const override;

protected:
    FTUE::Position _position{};
};

// One that isn't new, if there is any.
class OldGearViewSelector : public GearViewSelector {
    DESCRIBED_CLASS(OldGearViewSelector, GearViewSelector)

public:
    Ref<GearView> GetGearView() const override;
};

// One of a kind that came to the game later, best one that is new to the player too.
class NewGearViewSelector : public GearViewSelector {
    DESCRIBED_CLASS(NewGearViewSelector, GearViewSelector)

public:
    Ref<GearView> GetGearView() const override;
};

// The strongest one in the deck.
class BestGearInDeckSelector : public IGearViewSelector {
    DESCRIBED_CLASS(BestGearInDeckSelector, IGearViewSelector)

public:
    Ref<GearView> GetGearView() const override;
};

}  // namespace FTUE
}  // namespace ombrik
