/*
 * Puts reward views on the page and lets its buttons run the ways in which rewards reach the
 * player. OnEnabled fills _views with pooled views from the provider and with plain copies of
 * _plainView, and OnDisabled gives both back, each in its own way. The buttons share the list in
 * Samples: Receive claims it for real, while ReceiveOffer only shows it. The two bursts differ in
 * that Burst goes through the wallet and BurstToBag calls the flight service directly.
 */
#include <vector>

#include "common/names/ItemNames.h"
#include "framework/BaseGameContext.h"
#include "framework/screens/Screen.h"
#include "framework/screens/UIManager.h"
#include "items/ItemService.h"
#include "items/currencies/CurrencyService.h"
#include "items/flight/FlyingCurrencyService.h"
#include "items/rewards/RewardSystem.h"
#include "items/views/RewardPopup.h"
#include "items/views/RewardView.h"
#include "items/views/RewardViewProvider.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

namespace {

// Built on the first call and shared from then on, so callers get a reference that stays valid.
const std::vector<IReward>& Samples() {
    static const std::vector<IReward> samples{
        {ItemNames::GearThorHammer, 1, {}, {}}, {ItemNames::BlueCoins, 1250, {}, {}},
        {ItemNames::Diamonds, 40, {}, {}},      {ItemNames::GearSamurai, 1, {}, {}},
        {ItemNames::RankToken, 12, {}, {}},     {ItemNames::GearViking, 2, {}, {}},
    };
    return samples;
}

}  // namespace

// The gallery's page of rewards: a view for each rarity and kind, the popup, and the flight to the counters.
class RewardPage : public Screen {
    DESCRIBED_CLASS(RewardPage, Screen)

public:
    void Receive() {
        // These are the items of Samples that aren't gears; a new one of that kind has to be added
        // here too. The wallet is prepared before the claim, in the same order as in
        // ChestReveal::Open.
        for (const auto item : {ItemNames::BlueCoins, ItemNames::Diamonds, ItemNames::RankToken})
            GetWallet()->PrepareAnimate(item);
        RewardPopup::Present(GetItemService()->Reward().Claim(Samples(), TransactionLocation::None));
    }

    void Burst() {
        // The amounts are added to the wallet, so each press leaves the player with 20 more
        // diamonds and 700 more coins.
        GetWallet()->Add(ItemNames::Diamonds, 20, Vec2::Of(UIManager::ScreenCenter));
        GetWallet()->Add(ItemNames::BlueCoins, 700, Vec2::Of(UIManager::ScreenCenter));
    }

    void BurstToBag() {
        // No wallet or claim is involved here: the items fly, but this method adds nothing to what
        // the player owns.
        const auto flight = FlyingCurrencyService::Instance();
        flight->BurstCurrencyWithoutAttractors(12, Vec2::Of(UIManager::ScreenCenter), ItemNames::RankToken);
        flight->BurstCurrencyWithoutAttractors(1, Vec2::Of(UIManager::ScreenCenter), ItemNames::GearSamurai);
    }

    void ReceiveOffer() {
        // The popup is filled when it opens. Samples go straight into it without a claim, unlike
        // in Receive.
        Popup::New<CustomizableOfferRewardPopup>().OnOpen(
            [](CustomizableOfferRewardPopup& popup) { popup.Initialize(Samples(), false); });
    }

    void OnEnabled() override {
        Screen::OnEnabled();
        const auto items = BaseGameContext::TryGet<ItemService>();
        // Both lists stay empty then, so OnDisabled has nothing to give back.
        if (!items) return;  // the gallery was started without the game's services
        auto& views = items->RewardViewProvider();
        // The index in the settings serves as the rarity, so a rarity that is added there appears
        // here by itself.
        for (int order = 0; order < static_cast<int>(items->Settings()->Rarities.size()); ++order)
            _shown.push_back(
                views.GetView({ItemNames::Diamonds, 10, RewardOptions::Rarity(order), {}}, _views));
        for (const IReward& reward : Samples()) _shown.push_back(views.GetView(reward, _views));
        for (const auto chest :
             {ItemNames::ChestWood, ItemNames::ChestGold, ItemNames::GearDummy, ItemNames::GxpCardEpic})
            _shown.push_back(views.GetView({chest, 3, {}, {}}, _views));
        // Views 0 to 3 show one mark each, and view 4 shows none for comparison. All four setters
        // are called on each view, so a view that comes back from the provider keeps no mark of
        // its earlier use.
        for (int mark = 0; mark < 5; ++mark) {
            const auto view = views.GetView({ItemNames::BlueCoins, 500, {}, {}}, _views);
            view->SetMultiplayableActive(mark == 0);
            view->SetClaimable(mark == 1);
            view->SetClaimed(mark == 2);
            view->SetLocked(mark == 3);
            _shown.push_back(view);
        }
        for (const ItemNames plain : {ItemNames::GearSamurai, ItemNames::BlueCoins, ItemNames::Diamonds,
                                      ItemNames::ChestGold, ItemNames::RankToken}) {
            _plainOnes.push_back(Instantiate(_plainView, _views));
            _plainOnes.back()->Initialize(PendingReward{.Id = plain, .Amount = 1250});
        }
    }

    void OnDisabled() override {
        // Views of the provider are despawned, whereas the plain ones were instantiated here and
        // are destroyed. Clearing the lists keeps the next OnEnabled from adding to dead
        // references.
        for (const auto& view : _shown) view->Despawn();
        for (const auto& view : _plainOnes) Destroy(view->Owner());
        _shown.clear();
        _plainOnes.clear();
        Screen::OnDisabled();
    }

private:
    Ref<SceneObject> _views;
    Ref<LegacyRewardView> _plainView;
    std::vector<Ref<RewardView>> _shown;
    std::vector<Ref<LegacyRewardView>> _plainOnes;
};
DESCRIBE(RewardPage, _views, _plainView, Receive, Burst, BurstToBag, ReceiveOffer)

}  // namespace ombrik
