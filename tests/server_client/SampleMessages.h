#pragma once

#include <string_view>
#include <utility>

namespace ombrik {

// All messages of the game server, by class, with all members set. Classes without members are left out.
inline constexpr std::pair<std::string_view, std::string_view> SampleMessages[] = {
    {"Account",
     R"({"user":{"device_ids":["d"],"tesker_ids":["t"],"id":"i","display_name":"d","avatar_url":"a",)"
     R"("facebook_id":"f","google_id":"g","gamecenter_id":"g","steam_id":"s","create_time":"c",)"
     R"("update_time":"u","facebook_instant_game_id":"f","apple_id":"a"},"devices":[{"id":"i"}],"email":"e",)"
     R"("verify_time":"v","disable_time":"d"})"},
    {"AccountApple", R"({"token":"t"})"},
    {"AccountDevice", R"({"id":"i"})"},
    {"AccountEmail", R"({"email":"e","password":"p"})"},
    {"AccountFacebook", R"({"token":"t"})"},
    {"AccountFacebookInstantGame", R"({"signed_player_info":"s"})"},
    {"AccountGameCenter",
     R"({"player_id":"p","bundle_id":"b","timestamp_seconds":5000000000,"salt":"s","signature":"s",)"
     R"("public_key_url":"p"})"},
    {"AccountGoogle", R"({"code":"c"})"},
    {"AddRewardItemsDebugReq", R"({"reward_items":[{"identifier":"i","description":"d","version":"v"}]})"},
    {"AddRewardItemsDebugResp", R"({"reward_items":[{"identifier":"i","description":"d","version":"v"}]})"},
    {"AuthenticateAppleRequest", R"({"account":{"token":"t"},"create":true})"},
    {"AuthenticateDeviceRequest", R"({"account":{"id":"i"},"create":true,"tesker_id":"t","utc_offset":10})"},
    {"AuthenticateEmailRequest", R"({"account":{"email":"e","password":"p"},"create":true})"},
    {"AuthenticateEmailRequestCodeRequest", R"({"email":"e","create":true})"},
    {"AuthenticateEmailVerifyCodeRequest", R"({"email":"e","code":"c","create":true})"},
    {"AuthenticateFacebookInstantGameRequest", R"({"account":{"signed_player_info":"s"},"create":true})"},
    {"AuthenticateFacebookRequest", R"({"account":{"token":"t"},"create":true,"sync":true})"},
    {"AuthenticateGameCenterRequest",
     R"({"account":{"player_id":"p","bundle_id":"b","timestamp_seconds":5000000000,"salt":"s",)"
     R"("signature":"s","public_key_url":"p"},"create":true})"},
    {"AuthenticateGoogleRequest", R"({"account":{"code":"c"},"create":true})"},
    {"BoolValue", R"({"value":true})"},
    {"ChannelMessageList",
     R"({"messages":[{"channel_id":"c","message_id":"m","code":4,"sender_id":"s","content":"c",)"
     R"("create_time":"c","update_time":"u","persistent":true,"room_name":"r","group_id":"g",)"
     R"("user_id_one":"u","user_id_two":"u"}],"next_cursor":"n","prev_cursor":"p","cacheable_cursor":"c"})"},
    {"ClaimGiftsReq", R"({"gift_ids":["g"]})"},
    {"ClaimGiftsResp", R"({"data":{"gifts":[{"items":{"k":5},"id":"i","message":"m","sent_at_unix_secs":17,)"
                       R"("claimed_at_unix_secs":20,"type":"WEB_STORE"}]},"claimed_gifts":{"k":true}})"},
    {"CodegenEchoMessage",
     R"({"filled_message":{"string_int64_map":{"k":5000000000},"repeated_string":["r"],"int32_field":11,)"
     R"("int64_field":5000000000},"string_string_map":{"k":"s"},"string_int32_map":{"k":16},)"
     R"("string_int64_map":{"k":5000000000},"string_double_map":{"k":0.5},"string_bool_map":{"k":true},)"
     R"("string_message_map":{"k":{"string_int64_map":{"k":5000000000},"repeated_string":["r"],)"
     R"("int32_field":11,"int64_field":5000000000}},"string_enum_map":{"k":"ENUM_VAL_2"},)"
     R"("int32_list_empty":[],"int32_list_single_item":[22],"int32_list_multi_item":[21,21],)"
     R"("int64_list_empty":[],"int64_list_single_item":[5000000000],"int64_list_multi_item":[5000000000,)"
     R"(5000000000],"bool_list_empty":[],"bool_list_single_item":[true],"bool_list_multi_item":[true,true],)"
     R"("double_list_empty":[],"double_list_single_item":[0.5],"double_list_multi_item":[0.5,0.5],)"
     R"("message_list_empty":[],"message_list_single_item":[{"string_int64_map":{"k":5000000000},)"
     R"("repeated_string":["r"],"int32_field":11,"int64_field":5000000000}],)"
     R"("message_list_multi_item":[{"string_int64_map":{"k":5000000000},"repeated_string":["r"],)"
     R"("int32_field":11,"int64_field":5000000000},{"string_int64_map":{"k":5000000000},)"
     R"("repeated_string":["r"],"int32_field":11,"int64_field":5000000000}],"string_list_empty":[],)"
     R"("string_list_single_item":["s"],"string_list_multi_item":["s","s"],"enum_list_empty":[],)"
     R"("enum_list_single_item":["ENUM_VAL_2"],"enum_list_multi_item":["ENUM_VAL_2","ENUM_VAL_2"],)"
     R"("null_int32":0,"null_int64":0,"null_bool":false,"null_double":0,"empty_string":"e","filled_string":"f","filled_int32":12,"filled_int64":5000000000,)"
     R"("filled_bool":true,"filled_double":0.5,"filled_enum":"ENUM_VAL_2"})"},
    {"CollectListResp",
     R"({"events":[{"timing_data":{"start_delta_seconds":19,"end_delta_seconds":17},)"
     R"("configuration":{"title":"t","challenge_name":"c","reward_name":"r","resource_name":"r",)"
     R"("event_config":"e","reward_type":"r","icon":"i","background":"b","gradient1":"g","gradient2":"g",)"
     R"("min_diorama_index":17,"forced_small_challenges_amount":30},"id":"i",)"
     R"("event_status":"RUNNING_WITHOUT_PLAYER"}]})"},
    {"CreateAccountTemplateDebugReq", R"({"template_name":"t","user_id":"u"})"},
    {"CreateAccountTemplateDebugResp", R"({"template_id":"t"})"},
    {"CreateLeaderboard", R"({"id":"i","sort_order":"s","operator":"o","title":"t"})"},
    {"DeleteLeaderboardRecordRequest", R"({"leaderboard_id":"l"})"},
    {"DeleteRewardItemsDebugReq", R"({"identifiers":["i"]})"},
    {"DeleteRewardItemsDebugResp",
     R"({"reward_items":[{"identifier":"i","description":"d","version":"v"}]})"},
    {"DeleteStorageObjectsRequest", R"({"object_ids":[{"collection":"c","key":"k"}]})"},
    {"EchoResponse", R"({"ips":["i"]})"},
    {"FeatureId", R"({"id":"i"})"},
    {"FeatureInstanceListReq",
     R"({"pl_params":{"app_open_count":14,"app_version":"a","bundle_id":"b","device_manufacturer":"d",)"
     R"("device_model":"d","games_count":11,"platform":"p","sessions_count":14,"user_id":"u",)"
     R"("gr_version":"g","advertising_id":"a","best_score":10,"developer_device_id":"d","level":"l",)"
     R"("win_rate":"w","adjust_ad_id":"a","locale":"l","session_id":"s"}})"},
    {"FeatureInstanceListResp",
     R"({"instances":[{"timing_data":{"start_delta_seconds":19,"end_delta_seconds":17},)"
     R"("requirements":[{"type":"t","value":"v"}],"feature_id":"f","instance_id":"i","state":"ANTICIPATION",)"
     R"("anticipation_secs":17,"config_version":"c","container_id":"c"}]})"},
    {"FeatureRoundDeleteReq", R"({"feature_id":"f","round_id":"r"})"},
    {"FeatureRoundOptions",
     R"({"feature_id":"f","start_in_seconds_from_now":25,"duration_in_seconds":19,"data":"d"})"},
    {"FeatureRoundsResp",
     R"({"rounds":[{"feature_id":"f","round_id":"r","start_epoch":11,"end_epoch":9,"round_data":"r"}]})"},
    {"GenericRpcMessageContainer", R"({"rpc":{"id":"i","payload":"p","http_key":"h"}})"},
    {"GetCompetitiveEventsMinVersionResp",
     R"({"min_version_feature_enabled":"m","min_version_to_join":"m"})"},
    {"GetPendingGiftsResp",
     R"({"data":{"gifts":[{"items":{"k":5},"id":"i","message":"m","sent_at_unix_secs":17,)"
     R"("claimed_at_unix_secs":20,"type":"WEB_STORE"}]}})"},
    {"GetPlaxonConfigReq", R"({"config_id":"c","feature_id":"f"})"},
    {"GetPlaxonConfigResp", R"({"config_id":"c","config_json":"c"})"},
    {"GetPlayerProfileResp",
     R"({"player_profile":{"badge":{"best_position":13,"counter":7},"user_id":"u","display_name":"d",)"
     R"("avatar_url":"a","avatar_id":"a","points":6,"position_in_ranking":19,"country_code":"c",)"
     R"("frame_id":"f"}})"},
    {"GetPlayerProfilesReq", R"({"user_ids":["u"]})"},
    {"GetPlayerProfilesResp",
     R"({"player_profiles":{"k":{"badge":{"best_position":13,"counter":7},"user_id":"u","display_name":"d",)"
     R"("avatar_url":"a","avatar_id":"a","points":6,"position_in_ranking":19,"country_code":"c",)"
     R"("frame_id":"f"}}})"},
    {"GetUserClientAttributesReq", R"({"user_id":"u"})"},
    {"GetUserClientAttributesResp",
     R"({"client_attributes":{"platform":{"platform":"p","updated_unix":12},"version":{"version":"v",)"
     R"("updated_unix":12}},"user_id":"u"})"},
    {"ImportFacebookFriendsRequest", R"({"account":{"token":"t"},"reset":true})"},
    {"InvitationsAcceptDebugReq", R"({"num_accepts":11})"},
    {"InvitationsAcceptReq", R"({"invite_code":"i"})"},
    {"InvitationsAcceptResp",
     R"({"data":{"data":{"rewards":{"7":{"items":{"k":5}}},"invite_code":"i","can_claim_code":true,)"
     R"("invited_players":15,"highest_claimed_invited_player":30},"success":true},"enabled":true})"},
    {"InvitationsSyncReq", R"({"acked_join_reward":true,"highest_acked_invited_player":28})"},
    {"InvitationsSyncResp",
     R"({"data":{"data":{"rewards":{"7":{"items":{"k":5}}},"invite_code":"i","can_claim_code":true,)"
     R"("invited_players":15,"highest_claimed_invited_player":30},"claimed_join_reward":true},)"
     R"("enabled":true})"},
    {"Leaderboard", R"({"id":"i","sort_order":10,"operator":"BEST","title":"t"})"},
    {"LeaderboardCleanupRequest",
     R"({"leaderboard_id":"l","time_unix":9,"limit":5,"confirm":true,"password":"p"})"},
    {"LeaderboardCleanupResponse", R"({"owners":["o"],"total_existing":14})"},
    {"LeaderboardPlayerDataRecordList",
     R"({"records":[{"player_data":{"badge":{"best_position":13,"counter":7},"user_id":"u",)"
     R"("display_name":"d","avatar_url":"a","avatar_id":"a","points":6,"position_in_ranking":19,)"
     R"("country_code":"c","frame_id":"f"},"leaderboard_id":"l"}],)"
     R"("owner_records":[{"player_data":{"badge":{"best_position":13,"counter":7},"user_id":"u",)"
     R"("display_name":"d","avatar_url":"a","avatar_id":"a","points":6,"position_in_ranking":19,)"
     R"("country_code":"c","frame_id":"f"},"leaderboard_id":"l"}],"total":5})"},
    {"LeaderboardRecord", R"({"leaderboard_id":"l","owner_id":"o","score":5,"rank":4})"},
    {"LeaderboardRecordList",
     R"({"records":[{"leaderboard_id":"l","owner_id":"o","score":5,"rank":4}],)"
     R"("owner_records":[{"leaderboard_id":"l","owner_id":"o","score":5,"rank":4}],"total":5})"},
    {"LinkEmailRequestCodeRequest", R"({"email":"e"})"},
    {"LinkEmailVerifyCodeRequest", R"({"email":"e","code":"c"})"},
    {"LinkFacebookRequest", R"({"account":{"token":"t"},"sync":true})"},
    {"ListChannelMessagesRequest", R"({"channel_id":"c","limit":5,"forward":true,"cursor":"c"})"},
    {"ListLeaderboardRecordsAroundOwnerRequest", R"({"leaderboard_id":"l","limit":5,"owner_id":"o"})"},
    {"ListLeaderboardRecordsRequest",
     R"({"owner_ids":["o"],"leaderboard_id":"l","sort_order":"s","limit":5,"offset":6})"},
    {"MergeAccountRequest", R"({"from_account_session_token":"f"})"},
    {"MergeAccountResponse",
     R"({"account":{"user":{"device_ids":["d"],"tesker_ids":["t"],"id":"i","display_name":"d",)"
     R"("avatar_url":"a","facebook_id":"f","google_id":"g","gamecenter_id":"g","steam_id":"s",)"
     R"("create_time":"c","update_time":"u","facebook_instant_game_id":"f","apple_id":"a"},)"
     R"("devices":[{"id":"i"}],"email":"e","verify_time":"v","disable_time":"d"}})"},
    {"OmbrikBattlePassGetConfigsReq", R"({"instance_ids":["i"]})"},
    {"OmbrikBattlePassGetConfigsResp", R"({"configs":{"k":{"config":{"data":"d"},"version":"v"}}})"},
    {"OneSignalSendStringNotificationDebugRequest", R"({"content":{"k":"c"}})"},
    {"OneSignalSendTemplateNotificationDebugRequest", R"({"tags":{"k":"t"},"template_id":"t"})"},
    {"ReadStorageObjectsRequest", R"({"object_ids":[{"collection":"c","key":"k","user_id":"u"}]})"},
    {"RestoreAccountTemplateDebugReq", R"({"template_id":"t","destination_user_id":"d"})"},
    {"SendGiftsDebugReq", R"({"new_gifts":[{"items":{"k":5},"message":"m"}],"user_id":"u"})"},
    {"SendGiftsDebugResp",
     R"({"gifts":[{"items":{"k":5},"id":"i","message":"m","sent_at_unix_secs":17,"claimed_at_unix_secs":20,)"
     R"("type":"WEB_STORE"}],"user_id":"u"})"},
    {"ServerTime", R"({"epoch_seconds":13})"},
    {"Session", R"({"created":true,"token":"a.eyJleHAiOjIsInVpZCI6InUifQ.b",)"
                R"("refresh_token":"a.eyJleHAiOjIsInVpZCI6InUifQ.b","user_id":"u"})"},
    {"SessionRefreshRequest", R"({"token":"t"})"},
    {"SetPlaxonConfigReq", R"({"config_id":"c","config_json":"c"})"},
    {"SetPlaxonConfigResp", R"({"config_id":"c","config_json":"c"})"},
    {"SleepReq", R"({"duration":8})"},
    {"StorageObjectAcks", R"({"acks":[{"collection":"c","key":"k","version":"v","user_id":"u"}]})"},
    {"StorageObjects",
     R"({"objects":[{"collection":"c","key":"k","user_id":"u","value":"v","version":"v","update_time":"u"}]})"},
    {"StoryEventListResp",
     R"({"story_events":[{"episodes":[{"vote_timing_data":{"start_delta_seconds":19,"end_delta_seconds":17},)"
     R"("results":{"k":7},"number":6,"total_votes":11,"voted_option":12}],"id":"i"}]})"},
    {"StoryEventSyncReq", R"({"id":"i"})"},
    {"StoryEventSyncResp",
     R"({"story_event":{"episodes":[{"vote_timing_data":{"start_delta_seconds":19,"end_delta_seconds":17},)"
     R"("results":{"k":7},"number":6,"total_votes":11,"voted_option":12}],"id":"i"},"story_active":true})"},
    {"StoryEventVoteReq", R"({"id":"i","episode_number":14,"option":6})"},
    {"StoryEventVoteResp",
     R"({"story_event":{"episodes":[{"vote_timing_data":{"start_delta_seconds":19,"end_delta_seconds":17},)"
     R"("results":{"k":7},"number":6,"total_votes":11,"voted_option":12}],"id":"i"},"success":true})"},
    {"StringValue", R"({"value":"v"})"},
    {"TeskerAccount",
     R"({"account":{"user":{"device_ids":["d"],"tesker_ids":["t"],"id":"i","display_name":"d",)"
     R"("avatar_url":"a","facebook_id":"f","google_id":"g","gamecenter_id":"g","steam_id":"s",)"
     R"("create_time":"c","update_time":"u","facebook_instant_game_id":"f","apple_id":"a"},)"
     R"("devices":[{"id":"i"}],"email":"e","verify_time":"v","disable_time":"d"},"tesker_ids":[{"id":"i"}]})"},
    {"TeskerId", R"({"id":"i"})"},
    {"UpdateAccountRequest", R"({"display_name":"d","avatar_url":"a"})"},
    {"UpdateCheckRequest", R"({"platform":"IOS","current_version":"c"})"},
    {"UpdateCheckResponse", R"({"update_url":"u","action":"RECOMMEND"})"},
    {"UpdateCheckRuleRequest",
     R"({"platform":"IOS","version_start":"v","version_end":"v","action":"RECOMMEND"})"},
    {"UpdatePlayerProfileReq",
     R"({"badge_ids":["b"],"display_name":"d","avatar_id":"a","avatar_url":"a","country_code":"c",)"
     R"("frame_id":"f"})"},
    {"UpdatePlayerProfileResp",
     R"({"player_profile":{"badge":{"best_position":13,"counter":7},"user_id":"u","display_name":"d",)"
     R"("avatar_url":"a","avatar_id":"a","points":6,"position_in_ranking":19,"country_code":"c",)"
     R"("frame_id":"f"},"result":"INVALID_DISPLAY_NAME"})"},
    {"WriteLeaderboardRecordRequest", R"({"leaderboard_id":"l","score":5})"},
    {"WriteStorageObjectsRequest", R"({"objects":[{"collection":"c","key":"k","value":"v","version":"v"}]})"},
};

}  // namespace ombrik
