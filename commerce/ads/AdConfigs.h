#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "common/IRemoteConfig.h"
#include "platform/data/Json.h"
#include "platform/data/OrderedMap.h"

namespace ombrik {

// Where the player is when an interstitial could be shown. All numbers begin with 1.
struct FullScreenInterstitialContext {
    int InstallAgeHours = 0;
    int Chapter = 0;
    int Mission = 0;
    int Wave = 0;
};

// When interstitials are shown.
class FullScreenInterstitialRemoteConfig : public IRemoteConfig {
    DESCRIBED_CLASS(FullScreenInterstitialRemoteConfig, IRemoteConfig)

public:
    // False for an unknown trigger.
    bool IsTriggerEnabled(std::string_view placement) const;
    // Whether the player has played long enough to see ads. False without any conditions.
    bool AreConditionsMet(const FullScreenInterstitialContext& context, bool evaluateExcludedWaves) const;
    void OnRead();

    bool Enabled = false;
    float MinimumPurchaseUsd = 4.99f;  // whoever has spent this much on one product sees no more ads
    float DelayBeforeAdBreakPopUpIsShown = 0, DelayBeforeInterstitialIsShown = 0;  // milliseconds
    bool TriggerPostStore = false, TriggerPreStore = false, TriggerEndMatch = false, TriggerExitGame = false,
         TriggerQuestClaim = false;
    int PreFsPopUpCooldown = 0;  // milliseconds; -1: that popup comes only once
    bool ShowAdBreakPopUp = false;
    std::vector<int> ExcludeWaves;
    std::string JsonConfig;
    OrderedMap<std::string, int> Conditions;  // read from JsonConfig
};

// A place that offers something for a video.
struct RvPlacement {
    DESCRIBED_RECORD(RvPlacement)
    std::string Id;
    Json Limits;  // objects, see DictionaryObjectExtensions
    Json Rewards;
};

class RvPlacementRemoteConfig : public IRemoteConfig {
    DESCRIBED_CLASS(RvPlacementRemoteConfig, IRemoteConfig)

public:
    const RvPlacement* GetPlacement(std::string_view key) const;  // null when there is none
    void OnRead();

    std::string Version;
    bool Enabled = false;
    std::string JsonConfig;
    std::vector<RvPlacement> Placements;  // read from JsonConfig
};

}  // namespace ombrik
