#pragma once

namespace ombrik {

// For developers: sets the tree as if that many nodes of each column had been bought before the tree grew.
class SkillTreeDebugger {
public:
    static void ResetMigrationValueAndMigrate(int a = 3, int b = 3, int c = 2);
};

}  // namespace ombrik
