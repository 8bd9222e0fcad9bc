/*
 * Checks the extra rewards, gold and a gear, that a shop panel adds to a purchase button. Each
 * test sets a price and an offer, then looks at wallet, coins, free pegs and the panel's own
 * views.
 */
#include "run/hud/ExtraRewards.h"

#include "commerce/CurrencyTransactionButton.h"
#include "items/currencies/CurrencyService.h"
#include "platform/content/Assets.h"
#include "run/bookkeeping/GameWorldStatsManager.h"
#include "tests/Board.h"

namespace ombrik {
namespace {

class ExtraRewardsTest : public BoardTest {
protected:
    void Offer(int gold, std::optional<ItemNames> gear) {
        button->Initialize(10);
        panel->Initialize(gold, gear);
    }
    bool IsShown() const { return panel->Owner()->Find("Extras")->IsActive(); }

    // Must be declared before the button, which is looked up among the children of this panel.
    const Ref<TransactionButtonExtraRewardPanel> panel =
        Instantiate(Assets::Load<TransactionButtonExtraRewardPanel>("shop/ExtraReward"));
    const Ref<CurrencyTransactionButton> button =
        panel->Owner()->GetComponentInChildren<CurrencyTransactionButton>();
};

TEST_F(ExtraRewardsTest, AreGivenOnceWithWhatIsPaid) {
    Offer(40, ItemNames::GearCaveman);
    const int free = Board().GetFreeSpaceCount();
    const int coins = GameWorldStatsManager::Instance()->Coins();
    EXPECT_TRUE(IsShown());
    GetWallet()->Add(ItemNames::Diamonds, 25);
    button->OnClick();
    button->OnClick();
    // Both clicks were paid, 25 - 10 - 10 = 5, yet the coins rise by 40 once and one peg is taken.
    EXPECT_EQ(GetWallet()->GetAmount(ItemNames::Diamonds), 5);
    EXPECT_EQ(GameWorldStatsManager::Instance()->Coins(), coins + 40);
    EXPECT_EQ(Board().GetFreeSpaceCount(), free - 1);
    EXPECT_FALSE(IsShown());
}

TEST_F(ExtraRewardsTest, OfferNoGearWithoutAFreePeg) {
    // Locks every peg, so there is no place for a gear. The gold remains as the single view.
    for (const auto& peg : Board().GetAllPegs()) peg->AddPegLock(panel);
    Offer(40, ItemNames::GearCaveman);
    EXPECT_EQ(panel->Owner()->FindBelow("Views")->ChildCount(), 1);
    Offer(0, std::nullopt);
    EXPECT_FALSE(IsShown());
}

}  // namespace
}  // namespace ombrik
