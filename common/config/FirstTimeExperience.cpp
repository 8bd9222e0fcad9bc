/*
 * Describes the records for new players and translates the free blessings into the ids of their
 * tutorial targets.
 */
#include "common/config/FirstTimeExperience.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(ABFirstTimeUserExperience, IsEnabled)
DESCRIBE(ABTestingFTUE, Activate, BlessingsActive, FreeBlessings)
DESCRIBE(ABTestingFTUELevel1Redesign, Enable, Variant)

const std::map<BlessingType, std::string> ABTestingFTUE::BlessingsTargetId = {
    {BlessingType::Speed, SPEED_TARGET_ID},
    {BlessingType::Currency, CURRENCY_TARGET_ID},
    {BlessingType::Health, HEALTH_TARGET_ID},
};

// Duplicates in FreeBlessings give one id, and a blessing without an entry in the map is left out.
// An empty list gives an empty set.
std::set<std::string> ABTestingFTUE::ComputeFreeBlessingsId() const {
    std::set<std::string> ids;
    for (const BlessingType blessing : FreeBlessings) {
        const auto found = BlessingsTargetId.find(blessing);
        if (found != BlessingsTargetId.end()) ids.insert(found->second);
    }
    return ids;
}

}  // namespace ombrik
