#pragma once

#include <memory>

#include "items/ItemNames.h"
#include "platform/scene/Component.h"

namespace ombrik {

class Gear;

// A gear on the board.
class GearController : public Component {
    DESCRIBED_CLASS(GearController, Component)

public:
    virtual void Initialize(std::shared_ptr<Gear> gear) { _gear = std::move(gear); }
    const std::shared_ptr<Gear>& GetGear() const { return _gear; }

    ItemNames gearName = ItemNames::UNDEFINED;

private:
    std::shared_ptr<Gear> _gear;
};

}  // namespace ombrik
