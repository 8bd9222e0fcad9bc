#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "platform/data/Enumeration.h"
#include "run/shop/PaymentMode.h"

namespace ombrik {

class Gear;

DESCRIBED_ENUM(SlotKind, Standard, BestGearRv)

// The offer of one slot. It is plain data; a ShopSlotPresenter creates the gear.
struct ShopSlotOffer {
    static constexpr int NO_PRE_MERGE = 1;

    bool HasPreMerge() const { return PreMergeTier > NO_PRE_MERGE; }

    std::shared_ptr<ombrik::Gear> Gear;  // null for an empty slot
    SlotKind Kind = SlotKind::Standard;
    PaymentMode Payment = PaymentMode::Coins;
    int BasePrice = 0;  // in diamonds
    int PreMergeTier = NO_PRE_MERGE;
    std::optional<bool> IsLucky;  // empty: chance decides
};

// The offer of all gears at once.
struct ClaimAllOffer {
    bool UseDiamonds = false;  // false: costs a video
    int DiamondPrice = 0;
    bool GrayOutInsteadOfHide = false;  // after it was used
};

struct ShopOfferPlan {
    bool HasRewardedVideoClaimAll() const { return ClaimAll && !ClaimAll->UseDiamonds; }

    std::vector<ShopSlotOffer> Slots;
    std::optional<ClaimAllOffer> ClaimAll;
    bool ManagesClaimAllButtons = false;
    bool RaisesGearsGeneratedEvent = false;
    bool RewardedVideoDisabled = false;
};

}  // namespace ombrik
