#pragma once

#include "platform/core/Ref.h"
#include "platform/data/Described.h"
#include "platform/data/Enumeration.h"

namespace ombrik {

class DeckBuildingScreen;
class DeckScreen;
class GearView;

namespace FTUE {

// The deck's page in the lobby; null if there is none.
Ref<DeckScreen> FindDeckScreen();
Ref<DeckScreen> DeckOrWarning();  // the same, with a warning in the log

// Chooses a card of the deck's page for a step. Returns null, with a warning in the log, if there is none.
class IGearViewSelector : public Described {
    DESCRIBED_CLASS(IGearViewSelector, Described)

public:
    virtual Ref<GearView> GetGearView() const = 0;
};

DESCRIBED_ENUM(Position, First, Last)

// The first or the last card below the deck that is no dummy.
class GearViewSelector : public IGearViewSelector {
    DESCRIBED_CLASS(GearViewSelector, IGearViewSelector)

public:
    Ref<GearView> GetGearView() const override;

protected:
    FTUE::Position _position{};
};

// Prefers a gear that the player has looked at.
class OldGearViewSelector : public GearViewSelector {
    DESCRIBED_CLASS(OldGearViewSelector, GearViewSelector)

public:
    Ref<GearView> GetGearView() const override;
};

// A gear of a kind that was added to the game later; prefers one that the player hasn't looked at.
class NewGearViewSelector : public GearViewSelector {
    DESCRIBED_CLASS(NewGearViewSelector, GearViewSelector)

public:
    Ref<GearView> GetGearView() const override;
};

// The strongest gear in the deck.
class BestGearInDeckSelector : public IGearViewSelector {
    DESCRIBED_CLASS(BestGearInDeckSelector, IGearViewSelector)

public:
    Ref<GearView> GetGearView() const override;
};

}  // namespace FTUE
}  // namespace ombrik
