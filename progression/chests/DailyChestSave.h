#pragma once

#include <cstdint>
#include <vector>

#include "common/names/ItemId.h"
#include "persistence/ServerBaseData.h"

namespace ombrik {

DESCRIBED_ENUM(SlotStatus, Locked, Unlocked, Consumed)
DESCRIBED_ENUM(ChestUpgradeStatus, None, Fail, Succeed)

struct SlotSave {
    DESCRIBED_RECORD(SlotSave)
    SlotStatus Status{};
    ItemNames ChestItemId{};  // 0: no chest. The id stays when the chest has been opened
    int ChestLevel = 0;       // the player's level when the chest was won; -1 in an empty slot
    std::vector<ChestUpgradeStatus> UpgradeStatuses;
};

class DailyChestSave : public ServerBaseData {
    DESCRIBED_CLASS(DailyChestSave, ServerBaseData)

public:
    std::int64_t NextReset = 0;  // UTC, in the binary form of dates
    std::vector<SlotSave> Slots;
    float ChestProgressPercent = 0;
};

}  // namespace ombrik
