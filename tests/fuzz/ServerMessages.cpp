// Fuzz test: feeds damaged messages to the client's parser. Built with OMBRIK_FUZZ.

#include <cstdint>
#include <cstring>

#include "platform/data/JsonReader.h"
#include "platform/data/JsonWriter.h"
#include "server_client/messages/Accounts.h"
#include "server_client/messages/Configuration.h"
#include "server_client/messages/Diagnostics.h"
#include "server_client/messages/Events.h"
#include "server_client/messages/Gifts.h"
#include "server_client/messages/Leaderboards.h"
#include "server_client/messages/LiveFeatures.h"
#include "server_client/messages/Storage.h"
#include "tests/server_client/SampleMessages.h"

namespace ombrik {
namespace {

// A message that can be read must stay the same when it is written and read again.
template <class Message>
void Read(const Json& json) {
    Message message;
    try {
        JsonReader({.Lenient = true}).Read(message, json);
    } catch (const JsonError&) {
        return;
    }
    const std::string text = JsonWriter().Write(message).ToText();
    if (JsonWriter().Write(ReadJson<Message>(text)).ToText() != text) __builtin_trap();
}

void ReadAsEveryMessage(const Json& json) {
#define OPERATION_WITHOUT_REQUEST(Name, Answer, ...) Read<struct Answer>(json);
#define OPERATION(Name, Request, Answer, ...) \
    Read<struct Request>(json);               \
    Read<struct Answer>(json);
#define AWAITABLE_OPERATION OPERATION
#include "server_client/Operations.inc"
}

}  // namespace
}  // namespace ombrik

extern "C" std::size_t LLVMFuzzerMutate(std::uint8_t* data, std::size_t size, std::size_t maximum);

// Sometimes starts again from a real message.
extern "C" std::size_t LLVMFuzzerCustomMutator(std::uint8_t* data, std::size_t size, std::size_t maximum,
                                               unsigned seed) {
    if (seed % 16 == 0) {
        const std::string_view sample =
            ombrik::SampleMessages[seed / 16 % std::size(ombrik::SampleMessages)].second;
        size = std::min(sample.size(), maximum);
        std::memcpy(data, sample.data(), size);
    }
    return LLVMFuzzerMutate(data, size, maximum);
}

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    try {
        ombrik::ReadAsEveryMessage(ombrik::Json::Parse({reinterpret_cast<const char*>(data), size}));
    } catch (const ombrik::JsonError&) {
        // it isn't even JSON
    }
    return 0;
}
