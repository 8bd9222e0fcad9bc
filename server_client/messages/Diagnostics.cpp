/*
 * Names the members of the diagnostic and debug messages for JSON. Most of it serves
 * CodegenEchoMessage, whose many kinds of fields exercise the reader and writer that these
 * descriptions feed. The small messages around it wrap a single value or list, so that even one
 * text travels as an object, such as {"value":"x"}.
 */
#include "server_client/messages/Diagnostics.h"

#include "platform/data/Describe.h"

namespace ombrik {

// The numbers within the names get no underscore of their own: Int32ListSingleItem is
// "int32_list_single_item". CodegenEchoSubMessage and CodegenEchoMessage both have a
// "string_int64_map", which doesn't clash because the first is nested in the second. RewardItem is
// described by its qualified name, since this list stands outside the namespace Diagnostics. A new
// field of CodegenEchoMessage needs its pair here as well as its member in the header; the quoted
// text has to be the one that the other side uses.
DESCRIBE(StringValue, (Value, "value"))
DESCRIBE(ServerTime, (EpochSeconds, "epoch_seconds"))
DESCRIBE(EchoResponse, (Ips, "ips"))
DESCRIBE(SleepReq, (Duration, "duration"))
DESCRIBE(Rpc, (Id, "id"), (Payload, "payload"), (HttpKey, "http_key"))
DESCRIBE(GenericRpcMessageContainer, (Rpc, "rpc"))
DESCRIBE(CodegenEchoSubMessage, (StringInt64Map, "string_int64_map"), (RepeatedString, "repeated_string"),
         (Int32Field, "int32_field"), (Int64Field, "int64_field"))
DESCRIBE(CodegenEchoMessage, (NullMessage, "null_message"), (FilledMessage, "filled_message"),
         (StringStringMap, "string_string_map"), (StringInt32Map, "string_int32_map"),
         (StringInt64Map, "string_int64_map"), (StringDoubleMap, "string_double_map"),
         (StringBoolMap, "string_bool_map"), (StringMessageMap, "string_message_map"),
         (StringEnumMap, "string_enum_map"), (Int32ListEmpty, "int32_list_empty"),
         (Int32ListSingleItem, "int32_list_single_item"), (Int32ListMultiItem, "int32_list_multi_item"),
         (Int64ListEmpty, "int64_list_empty"), (Int64ListSingleItem, "int64_list_single_item"),
         (Int64ListMultiItem, "int64_list_multi_item"), (BoolListEmpty, "bool_list_empty"),
         (BoolListSingleItem, "bool_list_single_item"), (BoolListMultiItem, "bool_list_multi_item"),
         (DoubleListEmpty, "double_list_empty"), (DoubleListSingleItem, "double_list_single_item"),
         (DoubleListMultiItem, "double_list_multi_item"), (MessageListEmpty, "message_list_empty"),
         (MessageListSingleItem, "message_list_single_item"),
         (MessageListMultiItem, "message_list_multi_item"), (StringListEmpty, "string_list_empty"),
         (StringListSingleItem, "string_list_single_item"), (StringListMultiItem, "string_list_multi_item"),
         (EnumListEmpty, "enum_list_empty"), (EnumListSingleItem, "enum_list_single_item"),
         (EnumListMultiItem, "enum_list_multi_item"), (NullString, "null_string"), (NullInt32, "null_int32"),
         (NullInt64, "null_int64"), (NullBool, "null_bool"), (NullDouble, "null_double"),
         (EmptyString, "empty_string"), (FilledString, "filled_string"), (FilledInt32, "filled_int32"),
         (FilledInt64, "filled_int64"), (FilledBool, "filled_bool"), (FilledDouble, "filled_double"),
         (FilledEnum, "filled_enum"))
DESCRIBE(OneSignalSendStringNotificationDebugRequest, (Content, "content"))
DESCRIBE(OneSignalSendTemplateNotificationDebugRequest, (Tags, "tags"), (TemplateId, "template_id"))
DESCRIBE(OneSignalSendStringNotificationDebugResponse)
DESCRIBE(OneSignalSendTemplateNotificationDebugResponse)
DESCRIBE(Diagnostics::RewardItem, (Identifier, "identifier"), (Description, "description"),
         (Version, "version"))
DESCRIBE(AddRewardItemsDebugReq, (RewardItems, "reward_items"))
DESCRIBE(AddRewardItemsDebugResp, (RewardItems, "reward_items"))
DESCRIBE(DeleteRewardItemsDebugReq, (Identifiers, "identifiers"))
DESCRIBE(DeleteRewardItemsDebugResp, (RewardItems, "reward_items"))
DESCRIBE(SubscriptionsSetLastRewardGivenUnixDebugReq, (LastGivenUnix, "last_given_unix"))

}  // namespace ombrik
