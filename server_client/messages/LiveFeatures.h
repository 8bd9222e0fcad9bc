#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "platform/data/Described.h"
#include "platform/data/Enumeration.h"
#include "platform/data/OrderedMap.h"

namespace ombrik {

// Features that the server runs for a limited time, such as a season of the battle pass, and their rounds.

DESCRIBED_ENUM(FeatureState, NOT_STARTED, ANTICIPATION, RUNNING, FINISHED)

// What the server may choose features by.
struct PLParams {
    DESCRIBED_RECORD(PLParams)
    int AppOpenCount = 0;
    std::optional<std::string> AppVersion;
    std::optional<std::string> BundleId;
    std::optional<std::string> DeviceManufacturer;
    std::optional<std::string> DeviceModel;
    int GamesCount = 0;
    std::optional<std::string> Platform;
    int SessionsCount = 0;
    std::optional<std::string> UserId;
    std::optional<std::string> GrVersion;
    std::optional<std::string> AdvertisingId;
    int BestScore = 0;
    std::optional<std::string> DeveloperDeviceId;
    std::optional<std::string> Level;
    std::optional<std::string> WinRate;
    std::optional<std::string> AdjustAdId;
    std::optional<std::string> Locale;
    std::optional<std::string> SessionId;
};

struct FeatureInstanceListReq {
    DESCRIBED_RECORD(FeatureInstanceListReq)
    std::optional<PLParams> PlParams;
};

// Seconds from the start and from the end to the moment of the answer: negative while that moment lies ahead.
struct TimingData {
    DESCRIBED_RECORD(TimingData)
    int StartDeltaSeconds = 0;
    int EndDeltaSeconds = 0;
};

struct Requirement {
    DESCRIBED_RECORD(Requirement)
    std::optional<std::string> Type;
    std::optional<std::string> Value;
};

struct FeatureInstance {
    DESCRIBED_RECORD(FeatureInstance)
    std::optional<ombrik::TimingData> TimingData;
    std::vector<Requirement> Requirements;
    std::optional<std::string> FeatureId;
    std::optional<std::string> InstanceId;  // finds its configuration
    FeatureState State = FeatureState::NOT_STARTED;
    int AnticipationSecs = 0;
    std::optional<std::string> ConfigVersion;
    std::optional<std::string> ContainerId;  // names this run of the feature
};

struct FeatureInstanceListResp {
    DESCRIBED_RECORD(FeatureInstanceListResp)
    std::vector<FeatureInstance> Instances;
};

struct OmbrikBattlePassGetConfigsReq {
    DESCRIBED_RECORD(OmbrikBattlePassGetConfigsReq)
    std::vector<std::string> InstanceIds;
};

struct OmbrikBattlePassConfig {
    DESCRIBED_RECORD(OmbrikBattlePassConfig)
    std::optional<std::string> Data;  // a JSON document; its "Type" says what kind of pass it is
};

struct OmbrikBattlePassVersionedConfig {
    DESCRIBED_RECORD(OmbrikBattlePassVersionedConfig)
    std::optional<OmbrikBattlePassConfig> Config;
    std::optional<std::string> Version;
};

struct OmbrikBattlePassGetConfigsResp {
    DESCRIBED_RECORD(OmbrikBattlePassGetConfigsResp)
    OrderedMap<std::string, OmbrikBattlePassVersionedConfig> Configs;  // by instance id
};

struct FeatureRoundOptions {
    DESCRIBED_RECORD(FeatureRoundOptions)
    std::optional<std::string> FeatureId;
    int StartInSecondsFromNow = 0;
    int DurationInSeconds = 0;
    std::optional<std::string> Data;
};

struct FeatureRound {
    DESCRIBED_RECORD(FeatureRound)
    std::optional<std::string> FeatureId;
    std::optional<std::string> RoundId;
    std::int64_t StartEpoch = 0;
    std::int64_t EndEpoch = 0;
    std::optional<std::string> RoundData;
};

struct FeatureRoundsResp {
    DESCRIBED_RECORD(FeatureRoundsResp)
    std::vector<FeatureRound> Rounds;
};

struct FeatureRoundDeleteReq {
    DESCRIBED_RECORD(FeatureRoundDeleteReq)
    std::optional<std::string> FeatureId;
    std::optional<std::string> RoundId;
};

struct FeatureId {
    DESCRIBED_RECORD(FeatureId)
    std::optional<std::string> Id;
};

}  // namespace ombrik
