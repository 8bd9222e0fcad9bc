#pragma once

#include <string_view>

namespace ombrik {

enum class AssetKind {
    Gear,
    Currency,
    Skill,
    UnlockableUpgradable,
    LockedTabButton,
    SkillButton,
    Chapter,
};

// Assets by the ids with which the first versions of the game saved their state.
class IDTable {
public:
    static bool Contains(AssetKind kind, std::string_view id);
};

}  // namespace ombrik
