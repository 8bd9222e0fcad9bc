/*
 * Holds the device's records by value in one struct, so that they form a single record.
 */
#pragma once

#include "persistence/records/LocalSaves.h"

namespace ombrik {

// All that only this device keeps.
struct LocalGameSave {
    DESCRIBED_RECORD(LocalGameSave)
    ombrik::RVValues RVValues;
    // The type is qualified because the member takes over its name inside the struct.
    ombrik::PendingIAPs PendingIAPs;
    ombrik::CharacterData CharacterData;
    ombrik::ScriptableLevelData ScriptableLevelData;
    ombrik::MigrationHelperSave MigrationHelperSave;
    ombrik::GameVersionSave GameVersionSave;
    ombrik::LocalTransientSave LocalTransientSave;
    ombrik::ResumeRunSave ResumeRunSave;
};

}  // namespace ombrik
