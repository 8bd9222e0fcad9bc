#pragma once

#include <memory>
#include <string>
#include <vector>

namespace ombrik {

class Perk;

// What a player has besides his deck, for the measures: "blessings" for as long as he plays, "abilities" in all slots of his
// deck, a gear such as "GearCannon" in place of his weakest one, or a perk of a run with its level, such as "Perk_AttackAll:2".
class Powers {
public:
    // At home, before his run. Raises an Error for something that there isn't.
    void Give(const std::vector<std::string>& names);
    // Once the run has its battlefield: perks follow the units there. They end with this.
    void BeginRun() const;

private:
    std::vector<std::shared_ptr<Perk>> _perks;
};

}  // namespace ombrik
