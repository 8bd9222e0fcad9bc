/*
 * Replays the migration with chosen counts, for those with granted access only.
 */
#include "collection/skilltree/SkillTreeDebugger.h"

#include "collection/skilltree/SkillTreeManager.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/session/NakamaManager.h"
#include "sdk_bridge/AccessProcess.h"

namespace ombrik {

void SkillTreeDebugger::ResetMigrationValueAndMigrate(int a, int b, int c) {
    if (!AccessProcess::IsGranted()) return;
    const auto save = GetData<SkillTreeSave>();
    // Migrate returns early while this flag is set, so it has to be cleared before the call.
    save->MigrationDone_6_1_1 = false;
    // One count for each column. Migrate uses their sum and deals it out anew.
    save->UpgradeBought = {a, b, c};
    save->Save();
    SkillTreeManager::Instance()->Migrate();
}

}  // namespace ombrik
