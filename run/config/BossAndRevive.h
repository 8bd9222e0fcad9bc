#pragma once

#include <optional>
#include <string>
#include <vector>

#include "common/IRemoteConfig.h"
#include "common/names/ItemId.h"
#include "items/currencies/ITicketShopConfig.h"
#include "platform/data/Enumeration.h"

namespace ombrik {

// Boss tickets, and revives of a run that is about to be lost.

class BossLevelConfigurationData : public IRemoteConfig {
    DESCRIBED_CLASS(BossLevelConfigurationData, IRemoteConfig)

public:
    std::string BossesJson;
    int MaxTicketCapping = 35;
    int FreeTicketIntervalHours = 0, FreeTicketIntervalMinutes = 15, FreeTicketIntervalSeconds = 0;
    int InitialAmountOfTickets = 35;
    int MaxHardModeLevel = 4;
};

class BossTicketShopConfig : public IRemoteConfig, public ITicketShopConfig {
    DESCRIBED_CLASS(BossTicketShopConfig, IRemoteConfig)

public:
    BossTicketShopConfig() : ITicketShopConfig{{50, 100, 150}, {10, 30, 60}, 150} {}
};

// Switches parts of the boss mode back to their older form.
class ABTesting_BossModeImprovement : public IRemoteConfig {
    DESCRIBED_CLASS(ABTesting_BossModeImprovement, IRemoteConfig)

public:
    bool NewBossBehaviours = true;
    bool NewBossTicketSystem = true;
    bool NewBossReviveSystem = true;
    bool NewBossUI = true;
};

DESCRIBED_ENUM(ReviveOption, NO_REVIVE, REVIVE_RV, REVIVE_GEMS)

// Revives in boss runs.
class BossModeReviveConfig : public IRemoteConfig {
    DESCRIBED_CLASS(BossModeReviveConfig, IRemoteConfig)

public:
    // The price after that many deaths; empty when there is none.
    std::optional<int> TryGetRevivePrice(int deathCount) const;
    std::optional<ItemNames> TryGetExtraItemName() const;

    ombrik::ReviveOption ReviveOption = ombrik::ReviveOption::NO_REVIVE;
    bool HasLimitedRevive = false;  // allows only as many revives as there are prices
    bool FirstReviveIsRVThenGems = false;
    std::vector<int> ReviveGemsCosts = {25, 50, 75};
    bool IsRevivingGiveGearsOrGold = false;
    int ExtraGold = 50;
    std::string ExtraProductionGearName = "GearMultiplierFour";
};

class ReviveImprovementsConfig : public IRemoteConfig {
    DESCRIBED_CLASS(ReviveImprovementsConfig, IRemoteConfig)

public:
    bool AlwaysShowRevive = false;
    bool IgnoreChapterLevelGate = false;
    bool IgnoreIAPShopDisplayGate = false;
    bool ShowShopWhenNotEnoughGems = false;
    int SmallPackMinGems = 100;
    int LargePackMinGems = 1000;
};

}  // namespace ombrik
