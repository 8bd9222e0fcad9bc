#pragma once

#include <memory>

#include "actions/perks/APerkSO.h"
#include "battlefield/actions/runtime/ActionReferences.h"

namespace ombrik {

class ActionSequenceRunner;

// A perk as players see it, of a run or of a gear.
class IPerk {
public:
    virtual ~IPerk() = default;
    virtual Ref<APerkSO> Settings() const = 0;
    virtual int Level() const = 0;

    ItemNames Id() const { return Settings()->Id; }
    Ref<RaritySO> Rarity() const { return Settings()->GetRarity(Level()); }
    Ref<Sprite> Icon() const { return Settings()->Icon; }
    std::string Title() const { return Settings()->GetTitle(Level()); }
    std::string Description() const { return Settings()->GetDescription(Level()); }
};

// A perk of a run, offered or taken. What it does begins when it is activated, and ends with it.
class Perk : public IPerk {
public:
    Perk(Ref<PerkSO> data, int level, const ActionReferences& references);
    ~Perk() override { Deactivate(); }
    Perk(const Perk&) = delete;
    Perk& operator=(const Perk&) = delete;

    Ref<APerkSO> Settings() const override { return _data; }
    int Level() const override { return _level; }
    const Ref<PerkSO>& Data() const { return _data; }

    void Activate();
    void Deactivate();
    bool IsActive() const { return _isActive; }

private:
    const Ref<PerkSO> _data;
    const int _level;
    bool _isActive = false;
    std::shared_ptr<ActionSequenceRunner> _runner;
};

}  // namespace ombrik
