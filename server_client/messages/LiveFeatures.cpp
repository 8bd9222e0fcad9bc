/*
 * Gives the messages about timed features, battle pass configurations and feature rounds their
 * snake_case keys. The messages build on each other: the "instance_id" of a listed FeatureInstance
 * goes into "instance_ids" of the configuration request, and the answer's "configs" is a map by
 * that same id. Each entry there wraps the configuration together with its version.
 */
#include "server_client/messages/LiveFeatures.h"

#include "platform/data/Describe.h"

namespace ombrik {

// Units are part of some keys and must stay true to the values. For a feature that began 60
// seconds before the answer and ends an hour after it, "start_delta_seconds" is 60 and
// "end_delta_seconds" is -3600. Here "level" and "win_rate" are text, although "best_score" and
// "games_count" are numbers.
DESCRIBE(PLParams, (AppOpenCount, "app_open_count"), (AppVersion, "app_version"), (BundleId, "bundle_id"),
         (DeviceManufacturer, "device_manufacturer"), (DeviceModel, "device_model"),
         (GamesCount, "games_count"), (Platform, "platform"), (SessionsCount, "sessions_count"),
         (UserId, "user_id"), (GrVersion, "gr_version"), (AdvertisingId, "advertising_id"),
         (BestScore, "best_score"), (DeveloperDeviceId, "developer_device_id"), (Level, "level"),
         (WinRate, "win_rate"), (AdjustAdId, "adjust_ad_id"), (Locale, "locale"), (SessionId, "session_id"))
DESCRIBE(FeatureInstanceListReq, (PlParams, "pl_params"))
DESCRIBE(TimingData, (StartDeltaSeconds, "start_delta_seconds"), (EndDeltaSeconds, "end_delta_seconds"))
DESCRIBE(Requirement, (Type, "type"), (Value, "value"))
DESCRIBE(FeatureInstance, (TimingData, "timing_data"), (Requirements, "requirements"),
         (FeatureId, "feature_id"), (InstanceId, "instance_id"), (State, "state"),
         (AnticipationSecs, "anticipation_secs"), (ConfigVersion, "config_version"),
         (ContainerId, "container_id"))
DESCRIBE(FeatureInstanceListResp, (Instances, "instances"))
DESCRIBE(OmbrikBattlePassGetConfigsReq, (InstanceIds, "instance_ids"))
DESCRIBE(OmbrikBattlePassConfig, (Data, "data"))
DESCRIBE(OmbrikBattlePassVersionedConfig, (Config, "config"), (Version, "version"))
DESCRIBE(OmbrikBattlePassGetConfigsResp, (Configs, "configs"))
DESCRIBE(FeatureRoundOptions, (FeatureId, "feature_id"), (StartInSecondsFromNow, "start_in_seconds_from_now"),
         (DurationInSeconds, "duration_in_seconds"), (Data, "data"))
DESCRIBE(FeatureRound, (FeatureId, "feature_id"), (RoundId, "round_id"), (StartEpoch, "start_epoch"),
         (EndEpoch, "end_epoch"), (RoundData, "round_data"))
DESCRIBE(FeatureRoundsResp, (Rounds, "rounds"))
DESCRIBE(FeatureRoundDeleteReq, (FeatureId, "feature_id"), (RoundId, "round_id"))
DESCRIBE(FeatureId, (Id, "id"))

}  // namespace ombrik
