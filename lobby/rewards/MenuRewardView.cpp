#include "lobby/rewards/MenuRewardView.h"

#include "common/names/ItemNamesHelper.h"
#include "framework/BaseGameContext.h"
#include "items/ItemService.h"
#include "items/balancing/DataProvider.h"
#include "items/rewards/RewardProvider.h"
#include "items/views/RewardView.h"
#include "platform/data/Describe.h"
#include "platform/ui/RectTransform.h"
#include "progression/chests/DailyChestService.h"
#include "progression/locks/FeatureUnlockerService.h"
#include "run/rules/GameplayService.h"

namespace ombrik {

DESCRIBE(MenuRewardView, _finalChestContainer)

void MenuRewardView::Initialize() {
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
    constexpr std::size_t widest = 4;
    const std::size_t count = RewardViews().size();
    if (count <= widest) return;
    for (const auto& view : RewardViews()) {
        const Vec2 size = RectTransform::Of(*view->Owner())->Size();
        view->SetSize(size.X * widest / static_cast<float>(count),
                      size.Y * widest / static_cast<float>(count));
    }
}

void MenuRewardView::EnableFinalChest() {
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
