/*
 * Describes the fields of the progress records and implements their small changes. Each of these
 * methods changes its own record in memory and then calls Save; TrySetMaxGearPower skips both if
 * the power is no new maximum.
 */
#include "persistence/records/ProgressSaves.h"

#include <utility>

#include "framework/Realtime.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(RollbackSave, UserCompensated, UserMigrated, WasInGxpCohort, BlueCoins, GreenCoins)
DESCRIBE(GameParams, DoubleSpeedActive, SpeedBoostExpiryTime, TrailingBonusBlueCoins, NumFails, SceneOn,
         OverScene, AnalyticsTracking, Loses, Playtime, FirstOpen, MiniBossSeed, StructureChestSeed,
         LastClaimedChestLevel, RunningLevelClock, DiscordFreeCurrencyClaimed, SurveyFreeCurrencyClaimed,
         SurveyPopUpShown, SurveyEndTime)
DESCRIBE(GameVariables, Level, FirstBuild, FirstTutorial, CompletedTutorialFunnelSteps, LastCombatState,
         LastBossCombatState)
DESCRIBE(ChapterSave, ChapterRewardsPending, ChapterRewardsClaimed, ChapterRewardsChestsClaimed)
DESCRIBE(UnlockDetail, Key, IsUnlocked, UnlockLevel)
DESCRIBE(MetaSave, StringsDictionary, UnlockDetails)
DESCRIBE(UIUnlockSave, UIAsset)
DESCRIBE(MiniBossSave, MiniBossSeed, MiniBossRewardBundleOn, MiniBossRewardForcedBundleOn,
         MiniBossRewardBundleSeed)
DESCRIBE(TutorialData, Tutorials, CompletedVersions, MissionResults, SkipTicketTutorialCompleted)
DESCRIBE(MigrationData, TriedRestoringScriptableGears, Migration)
DESCRIBE(LastConnectionSave, LastConnectionTicks)
DESCRIBE(SharedData, Chapter, MaxDeckPower)

void ChapterSave::OnRewardsClaimed() {
    // The exchange empties the pending count while its old value is added: 3 pending and 5 claimed
    // become 0 and 8. A second call adds 0.
    ChapterRewardsClaimed += std::exchange(ChapterRewardsPending, 0);
    Save();
}

std::optional<std::string> MetaSave::GetString(const std::string& key) const {
    const auto found = StringsDictionary.find(key);
    // Returns a copy, which stays valid when the dictionary changes. A missing key gives nullopt
    // and so differs from a stored empty text.
    return found == StringsDictionary.end() ? std::nullopt : std::optional(found->second);
}

void MetaSave::SetString(const std::string& key, const std::string& value) {
    StringsDictionary.insert_or_assign(key, value);
    Save();
}

void UIUnlockSave::Unlock(const std::string& assetId) {
    // An existing entry is kept as it is, because IsUnlocked looks for the key and not at its
    // value.
    UIAsset.try_emplace(assetId, true);
    Save();
}

void LastConnectionSave::SetLastConnectionDate() {
    // Stored as ticks, from which GetLastConnectionDate builds the date again.
    LastConnectionTicks = Realtime::UtcNow().Ticks();
    Save();
}

void SharedData::TrySetMaxGearPower(double power) {
    // Written as a negation so that NaN is refused too: its comparisons are false, and once stored
    // it would block all later maxima.
    if (!(power > MaxDeckPower)) return;
    MaxDeckPower = power;
    Save();
}

}  // namespace ombrik
