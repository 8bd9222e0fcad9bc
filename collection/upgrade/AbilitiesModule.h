#pragma once

#include "actions/perks/PerkView.h"
#include "actions/perks/gear/GearPerkService.h"
#include "collection/upgrade/UpgradeModule.h"

namespace ombrik {

class AudioSource;

// An ability of the player, and the gear that has it.
class AbilityView : public PerkView {
    DESCRIBED_CLASS(AbilityView, PerkView)

public:
    void Initialize(const std::shared_ptr<IPerk>& perk) override;

private:
    Ref<Image> _gearIcon;
    Ref<SceneObject> _locked, _stars;  // one of them is shown
    Ref<Text> _opensAt;
};

// Puts abilities into the slots of a gear.
class AbilitiesModule : public UpgradeModule {
    DESCRIBED_CLASS(AbilitiesModule, UpgradeModule)

public:
    void Initialize(const std::shared_ptr<Gear>& gear) override;
    void OnClose() override { _listening.clear(); }
    bool ShouldAccessBeHidden() const override;

private:
    std::vector<std::shared_ptr<IPerk>> Choice() const;
    void Choose(const std::shared_ptr<GearPerk>& ability) const;
    void ShowSlots() const;
    void Refresh() const;

    Ref<PerkCollectionView> _collection;
    std::vector<Ref<PerkSlotView>> _slots;
    Ref<SceneObject> _hint, _nothing;  // whether there is something to choose
    Ref<SceneObject> _noSlots;         // says that common gears have no slots
    Ref<AudioSource> _equipped;        // an ability has gone into a slot
    std::vector<ScopedConnection> _listening;
};

}  // namespace ombrik
