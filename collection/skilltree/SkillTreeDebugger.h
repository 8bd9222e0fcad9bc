#pragma once

namespace ombrik {

// For developers: the tree as if so many nodes of each column had been bought before it grew.
class SkillTreeDebugger {
public:
    static void ResetMigrationValueAndMigrate(int a = 3, int b = 3, int c = 2);
};

}  // namespace ombrik
