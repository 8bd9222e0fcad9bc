/*
 * Declares the records for listing collect events, for listing, syncing and voting in stories, and
 * for paging through chat messages. A story holds its episodes, and each episode has its own
 * voting time and results. A vote is sent with the ids of story and episode, and its answer can
 * bring the story back, so that the client can replace its copy. TimingData comes from the live
 * features.
 */
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "platform/data/Described.h"
#include "platform/data/Enumeration.h"
#include "platform/data/OrderedMap.h"
#include "server_client/messages/LiveFeatures.h"

namespace ombrik {

// Collect events, stories whose players vote, and the messages of chat channels.

DESCRIBED_ENUM(CollectStatus, ANTICIPATION, RUNNING_WITHOUT_PLAYER, RUNNING_WITH_PLAYER, FINISHED)

struct CollectListReq {
    DESCRIBED_RECORD(CollectListReq)
};

struct CollectConfiguration {
    DESCRIBED_RECORD(CollectConfiguration)
    std::optional<std::string> Title;
    std::optional<std::string> ChallengeName;
    std::optional<std::string> RewardName;
    std::optional<std::string> ResourceName;
    std::optional<std::string> EventConfig;
    std::optional<std::string> RewardType;
    std::optional<std::string> Icon;
    std::optional<std::string> Background;
    std::optional<std::string> Gradient1;
    std::optional<std::string> Gradient2;
    int MinDioramaIndex = 0;
    int ForcedSmallChallengesAmount = 0;
};

// The type is written ombrik::TimingData because the member has the same name; StoryEventEpisode
// can do without, as its member is called VoteTimingData.
struct CollectEvent {
    DESCRIBED_RECORD(CollectEvent)
    std::optional<ombrik::TimingData> TimingData;
    std::optional<CollectConfiguration> Configuration;
    std::optional<std::string> Id;
    // Holds ANTICIPATION until it is assigned, so that value alone doesn't prove that a status was
    // received.
    CollectStatus EventStatus = CollectStatus::ANTICIPATION;
};

struct CollectListResp {
    DESCRIBED_RECORD(CollectListResp)
    std::vector<CollectEvent> Events;
};

struct StoryEventListReq {
    DESCRIBED_RECORD(StoryEventListReq)
};

struct StoryEventEpisode {
    DESCRIBED_RECORD(StoryEventEpisode)
    std::optional<TimingData> VoteTimingData;
    // The keys are text while VotedOption is a number, so finding the votes of the player's own
    // option takes a conversion.
    OrderedMap<std::string, int> Results;  // votes by option
    int Number = 0;
    int TotalVotes = 0;
    // Can't be none: a 0 is also what stands here when nothing was assigned.
    int VotedOption = 0;
};

struct StoryEvent {
    DESCRIBED_RECORD(StoryEvent)
    std::vector<StoryEventEpisode> Episodes;
    std::optional<std::string> Id;
};

struct StoryEventListResp {
    DESCRIBED_RECORD(StoryEventListResp)
    std::vector<StoryEvent> StoryEvents;
};

struct StoryEventSyncReq {
    DESCRIBED_RECORD(StoryEventSyncReq)
    std::optional<std::string> Id;
};

struct StoryEventSyncResp {
    DESCRIBED_RECORD(StoryEventSyncResp)
    std::optional<ombrik::StoryEvent> StoryEvent;
    bool StoryActive = false;
};

struct StoryEventVoteReq {
    DESCRIBED_RECORD(StoryEventVoteReq)
    std::optional<std::string> Id;
    // Corresponds to Number of an episode; that is a member of its own, so don't take it for the
    // position in Episodes.
    int EpisodeNumber = 0;
    int Option = 0;
};

struct StoryEventVoteResp {
    DESCRIBED_RECORD(StoryEventVoteResp)
    std::optional<ombrik::StoryEvent> StoryEvent;
    // Separate from the story, which is optional: check this for the outcome and test the story
    // before using it.
    bool Success = false;
};

struct ListChannelMessagesRequest {
    DESCRIBED_RECORD(ListChannelMessagesRequest)
    std::optional<std::string> ChannelId;
    // Optional, like the next member, so that leaving the choice to the server differs from asking
    // for 0 or for false.
    std::optional<int> Limit;
    std::optional<bool> Forward;
    // None for a first page; after that a cursor from ChannelMessageList, handed back unchanged.
    std::optional<std::string> Cursor;
};

struct ChannelMessage {
    DESCRIBED_RECORD(ChannelMessage)
    std::optional<std::string> ChannelId;
    std::optional<std::string> MessageId;
    std::optional<int> Code;
    std::optional<std::string> SenderId;
    std::optional<std::string> Content;
    std::optional<std::string> CreateTime;
    std::optional<std::string> UpdateTime;
    std::optional<bool> Persistent;
    // As in Nakama, the kind of channel decides which of these are filled: the room name, the
    // group, or the two users of a direct chat.
    std::optional<std::string> RoomName;
    std::optional<std::string> GroupId;
    std::optional<std::string> UserIdOne;
    std::optional<std::string> UserIdTwo;
};

struct ChannelMessageList {
    DESCRIBED_RECORD(ChannelMessageList)
    std::vector<ChannelMessage> Messages;
    std::optional<std::string> NextCursor;
    std::optional<std::string> PrevCursor;
    std::optional<std::string> CacheableCursor;  // of this page
};

}  // namespace ombrik
