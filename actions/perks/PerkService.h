#pragma once

#include <map>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "actions/perks/Perk.h"
#include "actions/perks/PlayerReference.h"
#include "framework/IService.h"

namespace ombrik {

struct PerkSerializer;
struct PerkServiceData;

// The perks of a run: those that the player has taken, and a pool of those that can be offered. A taken perk brings its next
// level into the pool. Both are saved, under a name of their own. It belongs to a PerkModeModule, not to the context.
class PerkService : public Service {
    DESCRIBED_CLASS(PerkService, Service)

public:
    using PerkList = std::vector<std::shared_ptr<Perk>>;

    explicit PerkService(std::string id) : _id(std::move(id)) {}
    Task<> InitializeAsync() override;  // takes what is saved; nothing of it is active

    const PerkList& Perks() const { return _perks; }
    const PerkList& DropPool() const { return _dropPool; }

    // Each perk comes at the level after the one that the player has; one at its last level isn't added.
    void AddToPerkPool(std::span<const Ref<PerkSO>> perks);
    // That many at random, or all if there are fewer. They stay in the pool.
    PerkList GetPerksFromDropPool(int amount);
    PerkList LastFromDropPool(int amount) const;  // the same once more

    void AddPerk(std::shared_ptr<Perk> perk, bool activate);  // in place of its lower level
    void RemovePerk(const std::shared_ptr<Perk>& perk);
    void Clear();
    // For an unfinished run.
    PerkServiceData State() const;
    void Restore(const PerkServiceData& state);  // and activates them
    void ActivateAllPerks();
    void DeactivateAllPerks();

    void RegisterPerksSet(PerkSetId perkListId, Ref<PerksSet> perksSet);  // once for each id
    bool IsInPerkList(PerkSetId perkListId, const Perk& perk) const;

    Event<const std::shared_ptr<Perk>&> onPerkAdded, onPerkRemoved;
    Event<const std::shared_ptr<Perk>&, const std::shared_ptr<Perk>&> onPerkUpgraded;  // before, after

private:
    PerkList Read(const std::vector<PerkSerializer>& saved);
    std::shared_ptr<Perk> Owned(ItemNames id) const;  // or null
    void Save() const;

    const std::string _id;
    PlayerReference _player;  // the one who acts, for all perks
    PerkList _perks, _dropPool;
    std::map<PerkSetId, Ref<PerksSet>> _sets;
};

}  // namespace ombrik
