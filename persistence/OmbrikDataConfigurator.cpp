/*
 * Registers each record type of the game with a DataManager. InstallData holds the one list of
 * types, and Install turns it into one AddDataToSystem call per type, so that a new record class
 * needs only its header and its name here.
 */
#include "persistence/OmbrikDataConfigurator.h"

#include "actions/perks/PerkData.h"
#include "commerce/ads/AdSaves.h"
#include "commerce/offers/LiveFeatureSave.h"
#include "commerce/offers/OfferSaves.h"
#include "items/rewards/RewardsSave.h"
#include "modes/boss/BossSave.h"
#include "persistence/DataManager.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/records/PlayerProfileSave.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/records/TimerSave.h"
#include "progression/chests/ChipDropSave.h"
#include "progression/chests/DailyChestSave.h"

namespace ombrik {

namespace {

// The fold over the comma operator makes the calls from left to right, in the order of the list.
template <class... Records>
void Install(DataManager& data) {
    (data.AddDataToSystem<Records>(), ...);
}

}  // namespace

void OmbrikDataConfigurator::InstallData(DataManager& data) const {
    // A type that is left out here isn't registered by this function, even if its header is
    // included.
    Install<RollbackSave, GameParams, GameVariables, CurrencySave, GearData, PacksSave, UnlockableUpgradables,
            BlessingsData, ChapterSave, MetaSave, UIUnlockSave, MiniBossSave, TimerSave, TutorialData,
            BulkOfferingsSave, MigrationData, RewardsSave, SummonSave, SkillTreeSave, IapOfferSave, BossSave,
            LiveOpsSave, FirstTopOpOfferSave, DailyChestSave, LastConnectionSave, RvPlacementsSaveData,
            FullScreenInterstitialSaveData, DailyDealsSaveData, PlayerProfileSave, SharedData, PerkData,
            ChipDropSave>(data);
}

}  // namespace ombrik
