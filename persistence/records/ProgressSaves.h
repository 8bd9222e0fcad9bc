#pragma once

// The player's progress, and what the game has shown him.

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "common/names/TutorialId.h"
#include "persistence/ServerBaseData.h"
#include "platform/data/DateTime.h"
#include "platform/data/OrderedMap.h"

namespace ombrik {

class RollbackSave : public ServerBaseData {
    DESCRIBED_CLASS(RollbackSave, ServerBaseData)

public:
    bool UserCompensated = false;
    bool UserMigrated = false;
    bool WasInGxpCohort = false;
    double BlueCoins = 0;
    double GreenCoins = 0;
};

class GameParams : public ServerBaseData {
    DESCRIBED_CLASS(GameParams, ServerBaseData)

public:
    // The chapter in which the player is, from 1 and through all rounds of the campaign: what he reads, and what rules mean.
    int Chapter() const { return SceneOn + OverScene + 1; }

    bool DoubleSpeedActive = false;
    DateTime SpeedBoostExpiryTime;
    double TrailingBonusBlueCoins = 0;
    int NumFails = 0;
    int SceneOn = 0;            // its place in the present round, from 0
    int OverScene = 0;          // chapters of earlier rounds
    int AnalyticsTracking = 0;  // despite the name the player's level: the levels reached over all chapters
    int Loses = 0;
    float Playtime = 0;
    DateTime FirstOpen;
    int MiniBossSeed = 0;
    int StructureChestSeed = -1;
    int LastClaimedChestLevel = -1;
    float RunningLevelClock = -1;
    bool DiscordFreeCurrencyClaimed = false;
    bool SurveyFreeCurrencyClaimed = false;
    bool SurveyPopUpShown = false;
    DateTime SurveyEndTime;
};

class GameVariables : public ServerBaseData {
    DESCRIBED_CLASS(GameVariables, ServerBaseData)

public:
    int Level = 0;  // in the chapter, from 0
    std::optional<std::string> FirstBuild;
    bool FirstTutorial = false;
    std::vector<std::string> CompletedTutorialFunnelSteps;
    int LastCombatState = -1;
    int LastBossCombatState = -1;
};

class ChapterSave : public ServerBaseData {
    DESCRIBED_CLASS(ChapterSave, ServerBaseData)

public:
    void OnRewardsClaimed();

    int ChapterRewardsPending = 0;
    int ChapterRewardsClaimed = 0;
    int ChapterRewardsChestsClaimed = 0;
};

// A feature of the world map and whether it is open.
struct UnlockDetail {
    DESCRIBED_RECORD(UnlockDetail)
    std::string Key;
    bool IsUnlocked = false;
    int UnlockLevel = 0;
};

class MetaSave : public ServerBaseData {
    DESCRIBED_CLASS(MetaSave, ServerBaseData)

public:
    bool CountsAsPlaying() const override { return false; }
    std::optional<std::string> GetString(const std::string& key) const;
    void SetString(const std::string& key, const std::string& value);

    OrderedMap<std::string, std::string> StringsDictionary;
    std::vector<UnlockDetail> UnlockDetails;
};

class UIUnlockSave : public ServerBaseData {
    DESCRIBED_CLASS(UIUnlockSave, ServerBaseData)

public:
    bool CountsAsPlaying() const override { return false; }
    bool IsUnlocked(const std::string& assetId) const { return UIAsset.contains(assetId); }
    void Unlock(const std::string& assetId);

    OrderedMap<std::string, bool> UIAsset;
};

class MiniBossSave : public ServerBaseData {
    DESCRIBED_CLASS(MiniBossSave, ServerBaseData)

public:
    int MiniBossSeed = 0;
    int MiniBossRewardBundleOn = 0;
    int MiniBossRewardForcedBundleOn = 0;
    int MiniBossRewardBundleSeed = 0;
};

class TutorialData : public ServerBaseData {
    DESCRIBED_CLASS(TutorialData, ServerBaseData)

public:
    OrderedMap<TutorialId, int> Tutorials;  // the step at which each continues
    OrderedMap<TutorialId, std::string> CompletedVersions;
    OrderedMap<std::string, bool> MissionResults;
    bool SkipTicketTutorialCompleted = false;
};

class MigrationData : public ServerBaseData {
    DESCRIBED_CLASS(MigrationData, ServerBaseData)

public:
    bool TriedRestoringScriptableGears = false;
    std::string Migration;
};

class LastConnectionSave : public ServerBaseData {
    DESCRIBED_CLASS(LastConnectionSave, ServerBaseData)

public:
    bool CountsAsPlaying() const override { return false; }
    DateTime GetLastConnectionDate() const { return DateTime::FromTicks(LastConnectionTicks); }
    void SetLastConnectionDate();  // sets it to the present time

    std::int64_t LastConnectionTicks = 0;
};

// Data that other players may read.
class SharedData : public ServerBaseData {
    DESCRIBED_CLASS(SharedData, ServerBaseData)

public:
    bool CountsAsPlaying() const override { return false; }
    void TrySetMaxGearPower(double power);

    int Chapter = 1;
    double MaxDeckPower = 0;
};

}  // namespace ombrik
