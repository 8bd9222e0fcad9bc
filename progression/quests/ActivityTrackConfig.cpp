/*
 * Describes the fields of rewards, milestones, tracks and settings, and checks their values. A
 * reward is checked by itself; quests and pools are checked once the settings are loaded, across
 * both lists of tracks. A failed check throws a FormatError, and those about quests and pools name
 * the assets concerned.
 */
#include "progression/quests/ActivityTrackConfig.h"

#include <map>
#include <set>

#include "items/currencies/CurrencySO.h"
#include "items/rewards/Chest.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "progression/quests/QuestGroupSO.h"
#include "progression/quests/QuestSO.h"

namespace ombrik {

DESCRIBE(MilestoneReward, Type, (Currency, Optional), Amount, (Chest, Optional))
DESCRIBE(ActivityMilestone, XPThreshold, Rewards)
DESCRIBE(ActivityTrackConfig, TrackId, DisplayName, LegacyGroupType, TimerDurationHours, QuestPools,
         QuestAmountToShow, LoopBackIndex, Milestones)
DESCRIBE(ActivitySettings, ActivityTrackConfigs, ActivityTrackConfigsAbStaticQuests)

void MilestoneReward::OnRead() const {
    // A chest reward passes with the default amount of 0.
    if (IsCurrencyReward() && Amount < 1) throw FormatError("amount has to be above 0");
}

namespace {

// No two quests have the same id, and no pool has a quest twice.
void CheckQuests(const QuestGroupSO& pool, std::map<std::string, Ref<QuestSO>>& known) {
    std::set<std::string> ofThePool;
    for (const auto& quest : pool.Quests) {
        // try_emplace keeps the first quest with an id. Pools may therefore share one quest, but a
        // different quest with its id is refused.
        const auto& first = known.try_emplace(quest->ID, quest).first->second;
        if (first != quest)
            throw FormatError(
                Format("{0} and {1} have the same id, {2}", first->Path(), quest->Path(), quest->ID));
        // The check above lets the same quest through, so repeats need a set for each pool.
        if (!ofThePool.insert(quest->ID).second)
            throw FormatError(Format("{0} has {1} twice", pool.Path(), quest->Path()));
    }
}

}  // namespace

void ActivitySettings::OnLoaded() {
    std::map<std::string, Ref<QuestSO>> known;
    for (const auto* tracks : {&ActivityTrackConfigs, &ActivityTrackConfigsAbStaticQuests}) {
        for (const auto& track : *tracks) {
            for (const auto& pool : track->QuestPools) {
                CheckQuests(*pool, known);
                // The signed size keeps a negative QuestAmountToShow from being compared as a huge
                // unsigned number.
                if (std::ssize(pool->Quests) < track->QuestAmountToShow)
                    throw FormatError(Format("{0} has {1} quests, and {2} shows {3}", pool->Path(),
                                             pool->Quests.size(), track->Path(), track->QuestAmountToShow));
            }
        }
    }
}

}  // namespace ombrik
