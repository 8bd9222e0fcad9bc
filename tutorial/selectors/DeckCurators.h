#pragma once

#include <memory>
#include <vector>

#include "platform/data/Described.h"

namespace ombrik {

class Gear;

namespace FTUE {

// Chooses gears of the player for a deck.
class IDeckCurator : public Described {
    DESCRIBED_CLASS(IDeckCurator, Described)

public:
    virtual std::vector<std::shared_ptr<Gear>> GetGears(int count) const = 0;
};

// Chooses any gears, dummies too.
class RandomDeckCurator : public IDeckCurator {
    DESCRIBED_CLASS(RandomDeckCurator, IDeckCurator)

public:
    std::vector<std::shared_ptr<Gear>> GetGears(int count) const override;
};

// Chooses three well-known gears, and then the rarest ones. No kind comes twice as long as there are enough kinds.
class MigrationDeckCurator : public IDeckCurator {
    DESCRIBED_CLASS(MigrationDeckCurator, IDeckCurator)

public:
    std::vector<std::shared_ptr<Gear>> GetGears(int count) const override;
};

}  // namespace FTUE
}  // namespace ombrik
