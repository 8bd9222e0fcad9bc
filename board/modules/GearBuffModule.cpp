/*
 * Holds the types of a gear's buffs, not their controllers: a second of the same type is refused,
 * and removing any one frees the type.
 */
#include "board/modules/GearBuffModule.h"

#include <algorithm>

namespace ombrik {

bool GearBuffModule::TryAddBuff(const Object& buffController) {
    const Type* kind = &buffController.GetType();
    if (std::ranges::find(_activeBuffs, kind) != _activeBuffs.end()) return false;
    _activeBuffs.push_back(kind);
    return true;
}

void GearBuffModule::RemoveBuff(const Object& buffController) {
    std::erase(_activeBuffs, &buffController.GetType());
}

}  // namespace ombrik
