#pragma once

namespace ombrik {

// Whatever stands on one of the two sides: a unit, a tower.
class ITeamAffiliated {
public:
    virtual ~ITeamAffiliated() = default;
    virtual bool IsAlly() const = 0;  // on the player's side
};

}  // namespace ombrik
