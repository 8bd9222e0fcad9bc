#pragma once

#include <optional>
#include <string>

namespace ombrik {

struct ZubContextSignalsConfiguration;

// Tells the ad network about the game, the player's ads and his purchases: at the start, and at each ad that is asked for or
// loaded. Without the player's consent nothing is collected, and the network learns a version alone. The happenings come from
// AnalyticsManager, on the main thread.
class ZubPublisherSignals {
public:
    // Once; a later change of the consent counts from the next start on.
    static void Initialize(bool consent, const ZubContextSignalsConfiguration& contextSignalsConfiguration);
    static void SendSignals();
    static std::optional<std::string> GetLastCollectedSignals();  // none before the start
};

}  // namespace ombrik
