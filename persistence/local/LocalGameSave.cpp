/*
 * Lists the members to be stored; two of them have a stored name that differs in case.
 */
#include "persistence/local/LocalGameSave.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(LocalGameSave, (RVValues, "RvValues"), PendingIAPs, CharacterData, ScriptableLevelData,
         MigrationHelperSave, GameVersionSave, (LocalTransientSave, "localTransientSave"), ResumeRunSave)

}  // namespace ombrik
