/*
 * Fills the texts of quests that name a banner, and in one of the two providers also a rarity.
 * Check tests a quest's goal and throws a FormatError if it doesn't fit; GetDescription looks the
 * names up without testing for null. The provider for rarities extends the other one and reuses
 * its banner lookup and its check.
 */
#include <algorithm>
#include <array>

#include "collection/summon/BannerSO.h"
#include "collection/summon/SummonManager.h"
#include "common/localization/Localization.h"
#include "items/ItemService.h"
#include "platform/content/Assets.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/Suggestion.h"
#include "progression/quests/QuestParts.h"
#include "progression/quests/QuestSO.h"

namespace ombrik {

// For quests about one banner. {1} is its name.
class PortalQuestDescriptionProvider : public QuestDescriptionProvider {
    DESCRIBED_CLASS(PortalQuestDescriptionProvider, QuestDescriptionProvider)

public:
    std::string GetDescription(const QuestSO& quest) const override {
        return Format(Localization::GetTranslation(quest.Description), quest.GoalAmount, BannerOf(quest));
    }
    void Check(const QuestSO& quest) const override {
        // All ids are collected before the search, since the error also uses them to suggest a
        // similar one.
        std::vector<std::string> ids;
        for (const auto& banner : Assets::LoadAll<BannerSO>("summon")) ids.push_back(banner->ID);
        if (std::ranges::find(ids, quest.GoalID) == ids.end())
            throw FormatError(
                Format("goalID: there is no banner \"{0}\"{1}", quest.GoalID, DidYouMean(quest.GoalID, ids)));
    }

protected:
    // GetBannerByID gives null for an unknown id, so the goal must name one of the manager's
    // banners.
    static std::string BannerOf(const QuestSO& quest) {
        return SummonManager::Instance()->GetBannerByID(quest.GoalID)->GetRawLocalizedName();
    }
};
DESCRIBE(PortalQuestDescriptionProvider)

// For quests about gears of one rarity from one banner. {1} is the rarity, {2} the banner.
class PortalRarityCardQuestDescriptionProvider : public PortalQuestDescriptionProvider {
    DESCRIBED_CLASS(PortalRarityCardQuestDescriptionProvider, PortalQuestDescriptionProvider)

public:
    std::string GetDescription(const QuestSO& quest) const override {
        return Format(Localization::GetTranslation(quest.Description), quest.GoalAmount,
                      GetItemService()->GetRarity(RarityOrderOf(quest))->RawLocalizedName(), BannerOf(quest));
    }
    void Check(const QuestSO& quest) const override {
        PortalQuestDescriptionProvider::Check(quest);
        // Called only for its exception; the order itself isn't needed here.
        RarityOrderOf(quest);
    }

private:
    static int RarityOrderOf(const QuestSO& quest) {
        // The position of a goal is the order passed to GetRarity, so the sequence matters:
        // "RareGearSummoned" gives 2.
        constexpr std::array<std::string_view, 5> goals{"CommonGearSummoned", "UncommonGearSummoned",
                                                        "RareGearSummoned", "EpicGearSummoned",
                                                        "LegendaryGearSummoned"};
        const auto goal = std::ranges::find(goals, quest.GoalType);
        if (goal == goals.end()) throw FormatError("descriptionProvider: the goal has no rarity");
        return static_cast<int>(goal - goals.begin());
    }
};
DESCRIBE(PortalRarityCardQuestDescriptionProvider)

}  // namespace ombrik
