/*
 * Supplies the base view with the possible drops of the current level and the features that the
 * following level unlocks, then adjusts the finished views: some amounts become a question mark,
 * and a long row is shrunk to fit. On the last level of a chapter the final chest is shown in
 * place of the unlocked features.
 */
#include "lobby/rewards/MenuRewardView.h"

#include <algorithm>

#include "common/names/ItemNamesHelper.h"
#include "framework/BaseGameContext.h"
#include "items/ItemService.h"
#include "items/balancing/DataProvider.h"
#include "items/rewards/RewardProvider.h"
#include "items/views/RewardView.h"
#include "platform/data/Describe.h"
#include "progression/chests/DailyChestService.h"
#include "progression/locks/FeatureUnlockerService.h"
#include "run/rules/GameplayService.h"

namespace ombrik {

DESCRIBE(MenuRewardView, _finalChestContainer)

void MenuRewardView::Initialize() {
    // Has to be set before the base is initialized, because both overrides that supply the views
    // read it.
    _defaultMode = BaseGameContext::Get<GameplayService>()->GetMode(GameplayMode::Default);
    ARewardView::Initialize();
    EnableFinalChest();
    // Shown without an amount, since that depends on the run.
    const auto gem = GetDailyChestService()->Settings().UpgradeCurrency->Id;
    for (const auto& view : RewardViews()) {
        const ItemNames id = view->ItemView()->ItemSO()->Id;
        if (ItemNamesHelper::IsDailyChest(id) || id == gem) view->SetAmount("?");
    }
    // More than four are smaller, so that they don't hang out of the panel.
    constexpr float room = 656, spacing = 14;
    const auto count = static_cast<float>(RewardViews().size());
    // Each view takes its size plus one gap, except that the last needs no gap, hence the added
    // spacing. Five views get (656 + 14) / 5 - 14 = 120, and 5 * 120 + 4 * 14 fills the 656 again.
    const float size = (room + spacing) / std::max(count, 1.0f) - spacing;
    if (count > 4)
        for (const auto& view : RewardViews()) view->SetSize(size, size);
}

void MenuRewardView::EnableFinalChest() {
    // Chapter levels count from zero: in a chapter of 10, the last one is 9.
    _finalChestContainer->SetActive(_defaultMode->GetChapterLevel() + 1 == _defaultMode->GetTotalLevels());
}

std::vector<std::shared_ptr<ItemDrop>> MenuRewardView::GetRewardViews() {
    return GetDataProvider()->Rewards().GetLevelPossibleDrops(_defaultMode->GetProgressionLevel());
}

std::vector<Ref<RewardView>> MenuRewardView::GetAdditionalRewardViews() {
    if (_defaultMode->GetChapterLevel() + 1 >= _defaultMode->GetTotalLevels()) return {};
    return GetFeatureUnlockerService()->GetUnlockedFeatureViewTemplatesAtLevel(
        _defaultMode->GetProgressionLevel() + 1);
}

}  // namespace ombrik
