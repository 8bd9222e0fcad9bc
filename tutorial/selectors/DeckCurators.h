#pragma once

#include <memory>
#include <vector>

#include "platform/data/Described.h"

namespace ombrik {

class Gear;

namespace FTUE {

// Chooses gears that the player owns for a deck.
class IDeckCurator : public Described {
    DESCRIBED_CLASS(IDeckCurator, Described)

public:
    virtual std::vector<std::shared_ptr<Gear>> GetGears(int count) const = 0;
};

// Any, dummies too.
class RandomDeckCurator : public IDeckCurator {
    DESCRIBED_CLASS(RandomDeckCurator, IDeckCurator)

public:
    std::vector<std::shared_ptr<Gear>> GetGears(int count) const override;
};

// Three that everybody knows, which always come, and then the rarest, one of each kind as long as there are enough kinds.
class MigrationDeckCurator : public IDeckCurator {
    DESCRIBED_CLASS(MigrationDeckCurator, IDeckCurator)

public:
    std::vector<std::shared_ptr<Gear>> GetGears(int count) const override;
};

}  // namespace FTUE
}  // namespace ombrik
