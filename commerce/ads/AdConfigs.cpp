/*
 * Holds the remote settings for interstitials and for placements with rewards, and answers queries
 * about them. Both configurations carry a JSON text inside a string field, which OnRead expands
 * into Conditions or Placements; the queries that use these members depend on that step. Bad
 * placement data is logged while reading but stays in the list.
 */
#include "commerce/ads/AdConfigs.h"

#include <algorithm>
#include <tuple>

#include "common/config/JsonText.h"
#include "common/config/Nonsense.h"
#include "common/names/ItemNames.h"
#include "common/utility/DictionaryObjectExtensions.h"
#include "platform/core/Log.h"

namespace ombrik {

DESCRIBE(FullScreenInterstitialRemoteConfig, (Enabled, "enabled"), (MinimumPurchaseUsd, "minimumPurchaseUsd"),
         (DelayBeforeAdBreakPopUpIsShown, "adBreakPopupDelayMs"),
         (DelayBeforeInterstitialIsShown, "interstitialDelayMs"), (TriggerPostStore, "triggerPostStore"),
         (TriggerPreStore, "triggerPreStore"), (TriggerEndMatch, "triggerEndMatch"),
         (TriggerExitGame, "triggerExitGame"), (TriggerQuestClaim, "triggerQuestClaim"),
         (PreFsPopUpCooldown, "preFsPopUpCooldownMs"), (ShowAdBreakPopUp, "showAdBreakPopUp"),
         (ExcludeWaves, "excludedWaves"), (JsonConfig, "conditions"))
DESCRIBE(RvPlacement, (Id, "id"), (Limits, "limits"), (Rewards, "rewards"))
DESCRIBE(RvPlacementRemoteConfig, (Version, "version"), (Enabled, "enabled"), (JsonConfig, "jsonConfig"))

void FullScreenInterstitialRemoteConfig::OnRead() { ReadJsonText(*this, JsonConfig, Conditions); }

// Looks at the flag of the one trigger and not at Enabled, which callers have to check separately.
bool FullScreenInterstitialRemoteConfig::IsTriggerEnabled(std::string_view placement) const {
    const std::pair<std::string_view, bool> triggers[] = {{"triggerPostStore", TriggerPostStore},
                                                          {"triggerPreStore", TriggerPreStore},
                                                          {"triggerEndMatch", TriggerEndMatch},
                                                          {"triggerExitGame", TriggerExitGame},
                                                          {"triggerQuestClaim", TriggerQuestClaim}};
    return std::ranges::any_of(
        triggers, [&](const auto& trigger) { return trigger.first == placement && trigger.second; });
}

bool FullScreenInterstitialRemoteConfig::AreConditionsMet(const FullScreenInterstitialContext& context,
                                                          bool evaluateExcludedWaves) const {
    if (!Enabled) return false;
    // An empty list means that nobody qualifies, not that everybody does.
    if (Conditions.empty()) {
        Log::Warning("No conditions defined for interstitial, returning false");
        return false;
    }
    if (evaluateExcludedWaves && std::ranges::find(ExcludeWaves, context.Wave) != ExcludeWaves.end()) {
        Log::Information("Wave " + std::to_string(context.Wave) +
                         " is excluded from the interstitial, returning false");
        return false;
    }
    // Positions count from 1, so a condition that is left out keeps the lowest value and restricts
    // nothing.
    int chapter = 1, mission = 1, wave = 1;
    // The install age can reject at once, but chapter, mission and wave are collected first
    // because they form one position and must be compared together.
    for (const auto& [name, value] : Conditions) {
        if (name == "chapter")
            chapter = value;
        else if (name == "mission")
            mission = value;
        else if (name == "wave")
            wave = value;
        else if (name != "install_age_hours")
            Log::Warning("Unknown interstitial condition: " + name);
        else if (context.InstallAgeHours < value)
            return false;
    }
    // Compares in order, with later parts deciding only on a tie. For chapter 2 and mission 3 the
    // threshold is (2, 3, 1): a player at (3, 1, 1) passes, one at (2, 2, 9) does not.
    return std::tie(context.Chapter, context.Mission, context.Wave) >= std::tie(chapter, mission, wave);
}

void RvPlacementRemoteConfig::OnRead() {
    ReadJsonText(*this, JsonConfig, Placements, "placements");
    for (const RvPlacement& placement : Placements) {
        if (placement.Id.empty()) LogNonsense(*this, "placements", "one has no id");
        // Placements whose rewards are not a JSON object are skipped without a message.
        if (!placement.Rewards.IsObject()) continue;
        for (const auto& [name, amount] : placement.Rewards.AsObject()) {
            // Names must match an ItemNames entry exactly as EnumFromName reads them, and amounts
            // below 1 are reported.
            if (!EnumFromName<ItemNames>(name))
                LogNonsense(*this, placement.Id, "there is no item " + name);
            else if (DictionaryObjectExtensions::GetInt(placement.Rewards, name, 0) < 1)
                LogNonsense(*this, placement.Id, "no amount of " + name);
        }
    }
}

// The first of several equal ids wins. The pointer leads into Placements, so it must not be kept
// across a new read of that list.
const RvPlacement* RvPlacementRemoteConfig::GetPlacement(std::string_view key) const {
    const auto found = std::ranges::find(Placements, key, &RvPlacement::Id);
    return found == Placements.end() ? nullptr : &*found;
}

}  // namespace ombrik
