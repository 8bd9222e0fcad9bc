#pragma once

#include "board/gear/AGearModule.h"

namespace ombrik {

// How often a gear was merged, and what that changes.
class GearMergeModule : public AGearModule {
public:
    explicit GearMergeModule(GearController& gear) : AGearModule(gear) {}

    int MergeTier() const { return _mergeTier; }  // 1 for a fresh gear
    int GetMaxMergeTier() const;
    // As high as the gear can be, at most.
    void InitializeMergeTier(int tier);

private:
    int _mergeTier = 1;
};

}  // namespace ombrik
