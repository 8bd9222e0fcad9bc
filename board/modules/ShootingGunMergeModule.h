#pragma once

#include "board/modules/SpawnerMergeModule.h"

namespace ombrik {

class GunDisplayIconReference;

// A merged gun gear shoots from each of its guns.
class ShootingGunMergeModule : public SpawnerMergeModule {
public:
    using SpawnerMergeModule::SpawnerMergeModule;

    const std::vector<Ref<GunDisplayIconReference>>& MergedIconReferences() const {
        return _mergedIconReferences;
    }

protected:
    void OnMergeTierVisualsClearing() override;
    void OnMergeTierIconCloneCreated(const Ref<SpriteRenderer>& iconClone) override;

private:
    std::vector<Ref<GunDisplayIconReference>> _mergedIconReferences;
};

}  // namespace ombrik
