#pragma once

#include "common/names/ItemId.h"
#include "framework/IService.h"

namespace ombrik {

// Some items and offers aren't allowed for minors in Brazil. Whether the player is a minor is decided once,
// at the start, within 5 seconds. Without an answer he counts as an adult.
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
