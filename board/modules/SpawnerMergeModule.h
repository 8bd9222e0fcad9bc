#pragma once

#include "board/modules/GearMergeModule.h"

namespace ombrik {

class GearSpawnerController;

// The energy of a spawner shows on all icons of its tier.
class SpawnerMergeModule : public GearMergeModule {
public:
    explicit SpawnerMergeModule(GearSpawnerController& spawner);

protected:
    void OnMergeTierVisualsClearing() override;
    void OnMergeTierIconCloneCreated(const Ref<SpriteRenderer>& iconClone) override;

private:
    GearSpawnerController& _spawner;
    std::vector<Ref<SpriteRenderer>> _fills;
};

}  // namespace ombrik
