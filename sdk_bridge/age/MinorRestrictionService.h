#pragma once

#include "common/names/ItemNames.h"
#include "framework/IService.h"

namespace ombrik {

// Some items and offers are not for minors in Brazil. Whether the player is one is decided once, at the start, within
// 5 seconds; without an answer they count as grown up.
class MinorRestrictionService : public Service {
    DESCRIBED_CLASS(MinorRestrictionService, Service)

public:
    Task<> InitializeAsync() override;

    bool IsMinor() const { return _isMinor; }
    bool IsItemRestricted(ItemNames id) const;

private:
    bool _isMinor = false;
};

}  // namespace ombrik
