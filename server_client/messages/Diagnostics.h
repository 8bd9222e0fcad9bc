/*
 * Declares records for server time, echoes, generic calls, test notifications and debug changes to
 * reward items. The largest, CodegenEchoMessage, nests CodegenEchoSubMessage alone, in lists and
 * in a map, so that one round trip covers nested messages in these positions. The records only
 * hold data; their JSON names are in the .cpp file. Notifications answer with empty records, which
 * carry no details of the result.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "platform/data/Described.h"
#include "platform/data/Enumeration.h"
#include "platform/data/OrderedMap.h"

namespace ombrik {

// Health of the server, checks of the client, and debug actions.

DESCRIBED_ENUM(EnumValue, ENUM_VAL_1, ENUM_VAL_2)

struct StringValue {
    DESCRIBED_RECORD(StringValue)
    std::optional<std::string> Value;
};

struct ServerTime {
    // EpochSeconds is 64 bits wide, so the count can go past 2147483647, where a 32-bit int ends.
    DESCRIBED_RECORD(ServerTime)
    std::int64_t EpochSeconds = 0;
};

struct EchoResponse {
    DESCRIBED_RECORD(EchoResponse)
    std::vector<std::string> Ips;
};

struct SleepReq {
    DESCRIBED_RECORD(SleepReq)
    int Duration = 0;
};

struct Rpc {
    DESCRIBED_RECORD(Rpc)
    std::optional<std::string> Id;
    // A text whatever the call needs, so arguments that are JSON themselves are escaped within it.
    std::optional<std::string> Payload;
    std::optional<std::string> HttpKey;
};

// Puts the call under the key "rpc", as in {"rpc":{"id":"x"}}. The member hides the type of the
// same name, hence ombrik::Rpc.
struct GenericRpcMessageContainer {
    DESCRIBED_RECORD(GenericRpcMessageContainer)
    std::optional<ombrik::Rpc> Rpc;
};

struct CodegenEchoSubMessage {
    DESCRIBED_RECORD(CodegenEchoSubMessage)
    OrderedMap<std::string, std::int64_t> StringInt64Map;
    std::vector<std::string> RepeatedString;
    int Int32Field = 0;
    // Large values show whether the full width survives: 9007199254740993 can't be held exactly by
    // a double, which would give 9007199254740992.
    std::int64_t Int64Field = 0;
};

// Has one field of every kind that a message can carry.
struct CodegenEchoMessage {
    // The names tell what a sender is expected to fill in, but nothing here enforces it: a freshly
    // made message has its lists and maps empty, its optional members none and its numbers 0.
    DESCRIBED_RECORD(CodegenEchoMessage)
    std::optional<CodegenEchoSubMessage> NullMessage;
    std::optional<CodegenEchoSubMessage> FilledMessage;
    OrderedMap<std::string, std::string> StringStringMap;
    OrderedMap<std::string, int> StringInt32Map;
    OrderedMap<std::string, std::int64_t> StringInt64Map;
    OrderedMap<std::string, double> StringDoubleMap;
    OrderedMap<std::string, bool> StringBoolMap;
    OrderedMap<std::string, CodegenEchoSubMessage> StringMessageMap;
    OrderedMap<std::string, EnumValue> StringEnumMap;
    std::vector<int> Int32ListEmpty;
    std::vector<int> Int32ListSingleItem;
    std::vector<int> Int32ListMultiItem;
    std::vector<std::int64_t> Int64ListEmpty;
    std::vector<std::int64_t> Int64ListSingleItem;
    std::vector<std::int64_t> Int64ListMultiItem;
    // A vector of bool packs its elements, so they can't be bound to a bool& as those of the other
    // lists can to their type; generic code for lists has to allow for that.
    std::vector<bool> BoolListEmpty;
    std::vector<bool> BoolListSingleItem;
    std::vector<bool> BoolListMultiItem;
    std::vector<double> DoubleListEmpty;
    std::vector<double> DoubleListSingleItem;
    std::vector<double> DoubleListMultiItem;
    std::vector<CodegenEchoSubMessage> MessageListEmpty;
    std::vector<CodegenEchoSubMessage> MessageListSingleItem;
    std::vector<CodegenEchoSubMessage> MessageListMultiItem;
    std::vector<std::string> StringListEmpty;
    std::vector<std::string> StringListSingleItem;
    std::vector<std::string> StringListMultiItem;
    std::vector<EnumValue> EnumListEmpty;
    std::vector<EnumValue> EnumListSingleItem;
    std::vector<EnumValue> EnumListMultiItem;
    std::optional<std::string> NullString;
    // Unlike NullString, this and the next three members are plain values and can't be none; they
    // show their null as 0 or false.
    int NullInt32 = 0;
    std::int64_t NullInt64 = 0;
    bool NullBool = false;
    double NullDouble = 0;
    // Kept apart from NullString because a none is left out of a message while an empty text is
    // sent.
    std::optional<std::string> EmptyString;
    std::optional<std::string> FilledString;
    int FilledInt32 = 0;
    std::int64_t FilledInt64 = 0;
    bool FilledBool = false;
    double FilledDouble = 0;
    // An enumeration has no none here either, so ENUM_VAL_1 can also mean that nothing was
    // assigned.
    EnumValue FilledEnum = EnumValue::ENUM_VAL_1;
};

struct OneSignalSendStringNotificationDebugRequest {
    DESCRIBED_RECORD(OneSignalSendStringNotificationDebugRequest)
    OrderedMap<std::string, std::string> Content;
};

struct OneSignalSendTemplateNotificationDebugRequest {
    DESCRIBED_RECORD(OneSignalSendTemplateNotificationDebugRequest)
    OrderedMap<std::string, std::string> Tags;
    std::optional<std::string> TemplateId;
};

struct OneSignalSendStringNotificationDebugResponse {
    DESCRIBED_RECORD(OneSignalSendStringNotificationDebugResponse)
};

struct OneSignalSendTemplateNotificationDebugResponse {
    DESCRIBED_RECORD(OneSignalSendTemplateNotificationDebugResponse)
};

namespace Diagnostics {
// The inner namespace leaves the name RewardItem free in ombrik, so users outside it have to write
// Diagnostics::RewardItem.
struct RewardItem {
    DESCRIBED_RECORD(RewardItem)
    std::optional<std::string> Identifier;
    std::optional<std::string> Description;
    std::optional<std::string> Version;
};
}  // namespace Diagnostics

struct AddRewardItemsDebugReq {
    DESCRIBED_RECORD(AddRewardItemsDebugReq)
    std::vector<Diagnostics::RewardItem> RewardItems;
};

struct AddRewardItemsDebugResp {
    DESCRIBED_RECORD(AddRewardItemsDebugResp)
    std::vector<Diagnostics::RewardItem> RewardItems;
};

// Deleting needs only the identifiers, while the answer carries whole items.
struct DeleteRewardItemsDebugReq {
    DESCRIBED_RECORD(DeleteRewardItemsDebugReq)
    std::vector<std::string> Identifiers;
};

struct DeleteRewardItemsDebugResp {
    DESCRIBED_RECORD(DeleteRewardItemsDebugResp)
    std::vector<Diagnostics::RewardItem> RewardItems;
};

struct SubscriptionsSetLastRewardGivenUnixDebugReq {
    DESCRIBED_RECORD(SubscriptionsSetLastRewardGivenUnixDebugReq)
    std::int64_t LastGivenUnix = 0;
};

}  // namespace ombrik
