#pragma once

#include <functional>
#include <memory>
#include <vector>

namespace ombrik {

class Gear;

// The gears that were drawn for the shop. The index is that of the slot.
class ShopCandidatePool {
public:
    using Pointer = std::shared_ptr<Gear>;

    // Both ignore null.
    void Fill(const std::vector<Pointer>& gears);  // in random order
    void FillOrdered(const std::vector<Pointer>& gears);

    int Count() const { return static_cast<int>(_gears.size()); }
    Pointer& operator[](int index) { return _gears.at(static_cast<std::size_t>(index)); }
    const Pointer& operator[](int index) const { return _gears.at(static_cast<std::size_t>(index)); }
    Pointer GetOrNull(int index) const;
    int CountAffordable(float coins) const;
    int GetCheapestCost() const;                                        // 0 when it is empty
    int FindIndex(const std::function<bool(const Gear&)>& test) const;  // or -1

private:
    std::vector<Pointer> _gears;
};

}  // namespace ombrik
