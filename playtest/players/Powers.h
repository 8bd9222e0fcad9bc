#pragma once

#include <memory>
#include <string>
#include <vector>

namespace ombrik {

class Perk;

// Additional powers for players, to measure what they are worth: "blessings", which never end, or one of them, such as
// "Speed", "abilities" in all slots of the deck, a gear such as "GearCannon" in place of the weakest one, or a perk
// with its level, such as "Perk_AttackAll:2".
class Powers {
public:
    // Call it in the lobby. Raises an Error for an unknown name.
    void Give(const std::vector<std::string>& names);
    // Call it when the battlefield has been loaded: perks only last for a run, and need its units.
    void BeginRun() const;

private:
    std::vector<std::shared_ptr<Perk>> _perks;
};

}  // namespace ombrik
