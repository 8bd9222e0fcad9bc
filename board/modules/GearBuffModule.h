#pragma once

#include <vector>

#include "board/gear/AGearModule.h"

namespace ombrik {

class Type;

// Which kinds of boosts a gear carries: one of each.
class GearBuffModule : public AGearModule {
public:
    explicit GearBuffModule(GearController& gear) : AGearModule(gear) {}

    const std::vector<const Type*>& ActiveBuffs() const { return _activeBuffs; }
    bool TryAddBuff(const Object& buffController);
    void RemoveBuff(const Object& buffController);

private:
    std::vector<const Type*> _activeBuffs;
};

}  // namespace ombrik
