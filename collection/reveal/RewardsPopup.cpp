/*
 * Turns several kinds of reward lists into the same rows of icon and amount, which are added to a
 * grid.
 */
#include "collection/reveal/RewardsPopup.h"

#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"

namespace ombrik {

DESCRIBE(RewardsPopup, _gridRoot, _itemViewPrefab)

void RewardsPopup::Initialize(const std::vector<RewardData>& rewards) {
    for (const RewardData& reward : rewards) Initialize(reward);
}
void RewardsPopup::Initialize(const std::vector<RewardAmountPair>& rewards) {
    for (const RewardAmountPair& reward : rewards) Add(reward.Reward->Icon, reward.Amount);
}
void RewardsPopup::Initialize(const std::vector<PendingReward>& rewards) {
    // Copies the list as IReward, which picks the overload below.
    Initialize(std::vector<IReward>(rewards.begin(), rewards.end()));
}
void RewardsPopup::Initialize(const std::vector<IReward>& rewards) {
    for (const IReward& reward : rewards) Add(GetItemSo(reward)->Icon, reward.Amount);
}

// The prefab needs an object named Icon with an Image, and a Text at or below its root, as neither
// result is checked. Rows are only added, so a second Initialize extends the list.
void RewardsPopup::Add(const Ref<Sprite>& icon, double amount) {
    const auto view = Instantiate(_itemViewPrefab, _gridRoot);
    view->FindBelow("Icon")->GetComponent<Image>()->SetSprite(icon);
    view->GetComponentInChildren<Text>()->SetText(NumberToText(amount));
}

}  // namespace ombrik
