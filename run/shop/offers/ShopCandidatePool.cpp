/*
 * Keeps the drawn gears in slot order and answers questions about them. Both ways to fill it
 * replace the former content and drop null entries, because the cost queries and FindIndex
 * dereference each gear without a test. Code that writes through operator[] has to keep null out
 * as well.
 */
#include "run/shop/offers/ShopCandidatePool.h"

#include <algorithm>

#include "common/utility/MiscUtility.h"
#include "items/gears/Gear.h"

namespace ombrik {

void ShopCandidatePool::Fill(const std::vector<Pointer>& gears) {
    FillOrdered(gears);
    MiscUtility::Shuffle(_gears);
}

void ShopCandidatePool::FillOrdered(const std::vector<Pointer>& gears) {
    _gears.clear();
    // Dropped entries leave no gap: A, null, B puts B at index 1.
    std::ranges::copy_if(gears, std::back_inserter(_gears),
                         [](const Pointer& gear) { return gear != nullptr; });
}

ShopCandidatePool::Pointer ShopCandidatePool::GetOrNull(int index) const {
    // Tests the range first, since operator[] throws for an index outside it.
    return index >= 0 && index < Count() ? (*this)[index] : nullptr;
}

int ShopCandidatePool::CountAffordable(float coins) const {
    return static_cast<int>(std::ranges::count_if(
        _gears, [&](const Pointer& gear) { return static_cast<float>(gear->Cost()) <= coins; }));
}

int ShopCandidatePool::GetCheapestCost() const {
    const auto cheapest =
        std::ranges::min_element(_gears, {}, [](const Pointer& gear) { return gear->Cost(); });
    return cheapest == _gears.end() ? 0 : (*cheapest)->Cost();
}

int ShopCandidatePool::FindIndex(const std::function<bool(const Gear&)>& test) const {
    const auto found = std::ranges::find_if(_gears, [&](const Pointer& gear) { return test(*gear); });
    return found == _gears.end() ? -1 : static_cast<int>(found - _gears.begin());
}

}  // namespace ombrik
