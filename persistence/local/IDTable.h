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

// The assets of the first versions, by the ids under which these saved their state.
class IDTable {
public:
    static bool Contains(AssetKind kind, std::string_view id);
};

}  // namespace ombrik
