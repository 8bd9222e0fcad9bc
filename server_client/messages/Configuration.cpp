/*
 * Gives the messages about configuration documents, client attributes and update checks their JSON
 * names. Keys such as "platform" recur in several messages with different types behind them: a
 * text, a nested record or an enumeration.
 */
#include "server_client/messages/Configuration.h"

#include "platform/data/Describe.h"

namespace ombrik {

// By its name, config_json is a text that itself holds JSON, so it is escaped within the message:
// {"a":1} travels as "{\"a\":1}". Adding it as a nested object instead would no longer match the
// text member behind it.
DESCRIBE(GetPlaxonConfigReq, (ConfigId, "config_id"), (FeatureId, "feature_id"))
DESCRIBE(GetPlaxonConfigResp, (ConfigId, "config_id"), (ConfigJson, "config_json"))
DESCRIBE(SetPlaxonConfigReq, (ConfigId, "config_id"), (ConfigJson, "config_json"))
DESCRIBE(SetPlaxonConfigResp, (ConfigId, "config_id"), (ConfigJson, "config_json"))
DESCRIBE(GetUserClientAttributesReq, (UserId, "user_id"))
DESCRIBE(ClientPlatform, (Platform, "platform"), (UpdatedUnix, "updated_unix"))
DESCRIBE(ClientVersion, (Version, "version"), (UpdatedUnix, "updated_unix"))
DESCRIBE(ClientAttributes, (Platform, "platform"), (Version, "version"))
DESCRIBE(GetUserClientAttributesResp, (ClientAttributes, "client_attributes"), (UserId, "user_id"))
DESCRIBE(GetCompetitiveEventsMinVersionReq)
DESCRIBE(GetCompetitiveEventsMinVersionResp, (MinVersionFeatureEnabled, "min_version_feature_enabled"),
         (MinVersionToJoin, "min_version_to_join"))
DESCRIBE(ResetCompetitiveEventsMinVersionReq)
DESCRIBE(UpdateCheckRuleRequest, (Platform, "platform"), (VersionStart, "version_start"),
         (VersionEnd, "version_end"), (Action, "action"))
DESCRIBE(UpdateCheckRequest, (Platform, "platform"), (CurrentVersion, "current_version"))
DESCRIBE(UpdateCheckResponse, (UpdateUrl, "update_url"), (Action, "action"))
DESCRIBE(BoolValue, (Value, "value"))
DESCRIBE(ResetCompetitiveEventsMinVersionResp)

}  // namespace ombrik
