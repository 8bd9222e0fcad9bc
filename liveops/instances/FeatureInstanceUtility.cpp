/*
 * Builds the countdown text of a live feature from the status of its handle and the dates in its
 * definition.
 */
#include "liveops/instances/FeatureInstanceUtility.h"

#include "common/localization/Localization.h"
#include "common/utility/UsefulExtensions.h"
#include "framework/Realtime.h"
#include "platform/data/Format.h"

namespace ombrik {

std::optional<std::string> FeatureInstanceUtility::TryGetTimerString(const IFeatureHandle& handle) {
    if (!handle.IsCurrent()) return std::nullopt;
    const LiveFeatureDefinition definition = handle.InstanceUntyped()->FeatureDefinition();
    const DateTime now = Realtime::UtcNow();
    const bool runs = handle.Status() == FeatureStatus::Active;
    const DateTime moment = runs ? definition.EndDate : definition.StartDate.value_or(DateTime());
    // An active feature counts to its end, an announced one to its start. Only a moment strictly
    // in the past skips the countdown, so the subtraction below never gives a negative time.
    if (now > moment) return runs ? Localization::GetTranslation("l_finishing") : "";
    return Format(Localization::GetTranslation(runs ? "l_endsInVar" : "l_startsIn"),
                  UsefulExtensions::ToTimerString(moment - now));
}

}  // namespace ombrik
