// Fuzz test: feeds damaged texts to the parsers of live offers, their shop and receipts. Pass folders with valid ones.

#include <cstdint>

#include "liveops/offers/FeaturesConfig.h"
#include "liveops/offers/IFeature.h"
#include "liveops/offers/OfferJson.h"
#include "liveops/payments/Transaction.h"
#include "liveops/shop/GameShop.h"
#include "platform/core/Log.h"

namespace ombrik::Tesker {
namespace {

// A record that can be read must stay the same when it is written and read again.
template <class Record>
std::optional<Record> Read(std::string_view text) {
    try {
        auto record = ReadOfferJson<Record>(text);
        const std::string written = WriteOfferJson(record);
        if (WriteOfferJson(ReadOfferJson<Record>(written)) != written) __builtin_trap();
        return record;
    } catch (const Error&) {
        return std::nullopt;
    }
}

void ReadAll(std::string_view text) {
    LogCapture log;  // keeps the console free
    Read<Shop::GameShop>(text);
    Read<TransactionReceipt>(text);
    const auto config = Read<FeaturesConfig>(text);
    if (!config) return;
    for (const auto& offer : config->Offers) {
        if (offer) Guarded("an offer", [&] { offer->ToValidFormat(); });
    }
    for (const auto& campaign : config->Campaigns) Guarded("a campaign", [&] { campaign.ToValidFormat(); });
}

}  // namespace
}  // namespace ombrik::Tesker

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    ombrik::Tesker::ReadAll({reinterpret_cast<const char*>(data), size});
    return 0;
}
