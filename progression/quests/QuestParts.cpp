/*
 * Implements the exchangeable parts of a quest: conditions that ask a service or the remote
 * configuration, handlers that reset the quest after a failed validation, and providers that build
 * its text. They receive the quest as an argument and store nothing about it. A provider
 * translates the description first and then fills in its placeholders, so the provider and the
 * text have to agree on what these mean.
 */
#include "progression/quests/QuestParts.h"

#include <map>

#include "common/localization/Localization.h"
#include "framework/RemoteConfigService.h"
#include "items/config/Economy.h"
#include "items/currencies/CurrencyService.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "progression/locks/FeatureUnlockerService.h"
#include "progression/quests/QuestSO.h"

namespace ombrik {

DESCRIBE(IQuestCondition)
DESCRIBE(CheckForFeatureUnlock, _featureId)
DESCRIBE(CheckForUse, _item)
DESCRIBE(CheckIfNewUpgradeSystem)
DESCRIBE(IQuestNotificationValidator)
DESCRIBE(EqualNumberValidator, Number)
DESCRIBE(MinimumValidator, Minimum)
DESCRIBE(IFailedToValidateHandler)
DESCRIBE(ResetProgression)
DESCRIBE(ResetProgressionOnly)
DESCRIBE(QuestDescriptionProvider)
DESCRIBE(MinimumValidatorToDescriptionProvider)
DESCRIBE(ChestQuestDescriptionProvider)

bool CheckForFeatureUnlock::CheckCondition(const QuestSO&) const {
    // The answer depends on the feature alone, not on the quest, and is asked for again on each
    // call.
    return GetFeatureUnlockerService()->IsUnlocked(_featureId);
}

bool CheckForUse::CheckCondition(const QuestSO&) const { return GetWallet()->HasUse(_item); }

bool CheckIfNewUpgradeSystem::CheckCondition(const QuestSO&) const {
    // Holds while Activate is off, and fails once it is switched on.
    return !GetRemoteConfiguration<GearGxpUpgradeSystem>()->Activate;
}

void ResetProgression::OnFailedToValidate(QuestSO& quest) const { quest.ResetProgression(); }
void ResetProgressionOnly::OnFailedToValidate(QuestSO& quest) const { quest.ResetProgressionOnly(); }

std::string QuestDescriptionProvider::GetDescription(const QuestSO& quest) const {
    // With a goal amount of 3, "Win {0} levels" becomes "Win 3 levels".
    return Format(Localization::GetTranslation(quest.Description), quest.GoalAmount);
}

// The cast gives null for validators of other kinds. If there are several minimums, the first in
// the list is used.
int MinimumValidatorToDescriptionProvider::MinimumOf(const QuestSO& quest) {
    for (const auto& validator : quest.Validators) {
        if (const auto minimum = std::dynamic_pointer_cast<MinimumValidator>(validator))
            return minimum->Minimum;
    }
    throw InvalidOperationError("its text needs a MinimumValidator");
}

// Here {0} is the minimum and not the goal amount: a quest to reach at least 10 three times shows
// 10.
std::string MinimumValidatorToDescriptionProvider::GetDescription(const QuestSO& quest) const {
    return Format(Localization::GetTranslation(quest.Description), MinimumOf(quest));
}

// {0} is the goal amount and {1} the name of the chest.
std::string ChestQuestDescriptionProvider::GetDescription(const QuestSO& quest) const {
    return Format(Localization::GetTranslation(quest.Description), quest.GoalAmount,
                  GetChestLocalizedName(quest.GoalTarget));
}

// A target that isn't in ItemNames is returned as it is, untranslated. The five chests below use
// their own keys, so ChestGold is looked up as l_gold_chest; for other items the target itself is
// the key.
std::string ChestQuestDescriptionProvider::GetChestLocalizedName(const std::string& goalTarget) {
    const auto chest = EnumFromName<ItemNames>(goalTarget);
    if (!chest) return goalTarget;
    static const std::map<ItemNames, std::string> keys{{ItemNames::ChestWood, "l_wood_chest"},
                                                       {ItemNames::ChestSteel, "l_steel_chest"},
                                                       {ItemNames::ChestBronze, "l_bronze_chest"},
                                                       {ItemNames::ChestSilver, "l_silver_chest"},
                                                       {ItemNames::ChestGold, "l_gold_chest"}};
    const auto key = keys.find(*chest);
    return Localization::GetRawTranslation(key == keys.end() ? goalTarget : key->second);
}

}  // namespace ombrik
