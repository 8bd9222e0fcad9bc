#pragma once

#include <optional>
#include <string>

namespace ombrik {

struct ZubContextSignalsConfiguration;

// Tells the ad network about the game, the player's ads and his purchases: at the start, and whenever an ad
// is requested or loaded. Without the player's consent nothing is collected, and the network only gets a
// version. The events come from AnalyticsManager, on the main thread.
class ZubPublisherSignals {
public:
    // Only the first call counts. A later change of the consent takes effect at the next start.
    static void Initialize(bool consent, const ZubContextSignalsConfiguration& contextSignalsConfiguration);
    static void SendSignals();
    static std::optional<std::string> GetLastCollectedSignals();  // empty before the start
};

}  // namespace ombrik
