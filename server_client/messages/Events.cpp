/*
 * Gives the messages of collect events, voted stories and chat channels their JSON names. The
 * answers to a sync and to a vote both nest the story under "story_event", while the list answer
 * has an array under "story_events".
 */
#include "server_client/messages/Events.h"

#include "platform/data/Describe.h"

namespace ombrik {

// A key has to be read together with its place: "id" is that of an event in CollectEvent, but of a
// story in StoryEventVoteReq, which adds "episode_number" for the episode. The episode itself
// calls its number just "number". Gradient1 and Gradient2 become "gradient1" and "gradient2",
// without an underscore before the digit.
DESCRIBE(CollectListReq)
DESCRIBE(CollectConfiguration, (Title, "title"), (ChallengeName, "challenge_name"),
         (RewardName, "reward_name"), (ResourceName, "resource_name"), (EventConfig, "event_config"),
         (RewardType, "reward_type"), (Icon, "icon"), (Background, "background"), (Gradient1, "gradient1"),
         (Gradient2, "gradient2"), (MinDioramaIndex, "min_diorama_index"),
         (ForcedSmallChallengesAmount, "forced_small_challenges_amount"))
DESCRIBE(CollectEvent, (TimingData, "timing_data"), (Configuration, "configuration"), (Id, "id"),
         (EventStatus, "event_status"))
DESCRIBE(CollectListResp, (Events, "events"))
DESCRIBE(StoryEventListReq)
DESCRIBE(StoryEventEpisode, (VoteTimingData, "vote_timing_data"), (Results, "results"), (Number, "number"),
         (TotalVotes, "total_votes"), (VotedOption, "voted_option"))
DESCRIBE(StoryEvent, (Episodes, "episodes"), (Id, "id"))
DESCRIBE(StoryEventListResp, (StoryEvents, "story_events"))
DESCRIBE(StoryEventSyncReq, (Id, "id"))
DESCRIBE(StoryEventSyncResp, (StoryEvent, "story_event"), (StoryActive, "story_active"))
DESCRIBE(StoryEventVoteReq, (Id, "id"), (EpisodeNumber, "episode_number"), (Option, "option"))
DESCRIBE(StoryEventVoteResp, (StoryEvent, "story_event"), (Success, "success"))
DESCRIBE(ListChannelMessagesRequest, (ChannelId, "channel_id"), (Limit, "limit"), (Forward, "forward"),
         (Cursor, "cursor"))
DESCRIBE(ChannelMessage, (ChannelId, "channel_id"), (MessageId, "message_id"), (Code, "code"),
         (SenderId, "sender_id"), (Content, "content"), (CreateTime, "create_time"),
         (UpdateTime, "update_time"), (Persistent, "persistent"), (RoomName, "room_name"),
         (GroupId, "group_id"), (UserIdOne, "user_id_one"), (UserIdTwo, "user_id_two"))
DESCRIBE(ChannelMessageList, (Messages, "messages"), (NextCursor, "next_cursor"), (PrevCursor, "prev_cursor"),
         (CacheableCursor, "cacheable_cursor"))

}  // namespace ombrik
