/*
 * Decides once, at initialization, whether the player is a minor in Brazil, and answers item
 * checks from that. The country is asked for first, and the age only if it is Brazil.
 */
#include "sdk_bridge/age/MinorRestrictionService.h"

#include <algorithm>

#include "common/names/ItemNamesHelper.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "sdk_bridge/age/AgeRangeRequester.h"

namespace ombrik {

DESCRIBE(MinorRestrictionService)

namespace {

constexpr double LongestWait = 5;  // seconds

Task<bool> IsBrazilianMinor() {
    try {
        AgeRangeRequester requester;
        if (!co_await requester.IsCountryBrazil("default")) co_return false;
        const AgeRangeResult result = co_await requester.RequestAgeRange18();
        // An upper bound of 17 means a minor; an unknown one is taken as 18 and doesn't.
        co_return result.IsSuccess&& result.AgeRange.UpperBound.value_or(18) < 18;
    } catch (const std::exception& error) {
        Log::Error(std::string("The player's age can't be asked for: ") + error.what());
        co_return false;
    }
}

Task<> Note(Task<bool> answer, std::shared_ptr<std::optional<bool>> result) { *result = co_await answer; }

}  // namespace

Task<> MinorRestrictionService::InitializeAsync() {
    // Shared with Note, which may still write its answer after the wait has ended. Such a late
    // answer changes nothing, as _isMinor is set just once below.
    const auto answer = std::make_shared<std::optional<bool>>();
    co_await tasks::WhenAny({Note(IsBrazilianMinor(), answer), tasks::DelayRealtime(LongestWait)});
    _isMinor = answer->value_or(false);
    _isInitialized = true;
}

bool MinorRestrictionService::IsItemRestricted(ItemNames id) const {
    const auto& tokens = ItemNamesHelper::SummonTokenList;
    return _isMinor && (id == ItemNames::BossGem || std::ranges::find(tokens, id) != tokens.end());
}

}  // namespace ombrik
