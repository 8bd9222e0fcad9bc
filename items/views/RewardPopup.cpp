/*
 * Reveals rewards one by one, then sends them flying to their counters. Present adds up equal
 * items, makes their counters wait and passes the list to Initialize, which drops empty rewards,
 * sorts by rarity and starts Show. Show creates all views hidden and pops them in, while
 * OfferClose holds back the close button. OnClose launches the icons and gives the views back. The
 * sorted list ties this together: its last entry gets the large place, the rays and the special
 * sound.
 */
#include "items/views/RewardPopup.h"

#include <algorithm>

#include "common/GameState.h"
#include "common/haptics/HapticService.h"
#include "common/names/ItemNames.h"
#include "framework/screens/UIManager.h"
#include "items/ItemService.h"
#include "items/currencies/CurrencyService.h"
#include "items/flight/FlyingCurrencyService.h"
#include "items/rewards/RewardLook.h"
#include "items/views/RewardView.h"
#include "items/views/RewardViewProvider.h"
#include "platform/core/Task.h"
#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"
#include "platform/motion/Tween.h"
#include "platform/sound/AudioSource.h"
#include "platform/ui/controls/Button.h"
#include "platform/ui/controls/ScrollRect.h"

namespace ombrik {

DESCRIBE(RewardPopup, _closeBtnActivateDelay, _closeBtn, _rewardContainer, _bestContainer, _rays,
         _rewardApparitionDelay, _rewardAnimDuration, _rewardAnimScaleFrom, _rewardAnimScaleEase, _pops,
         _best)
DESCRIBE(CustomizableOfferRewardPopup)

namespace {

constexpr float BestSize = 290;
constexpr float LongestShow = 3;  // seconds, however many rewards there are

// The reward's options have a say in the rarity, not just the item. An item without a rarity ranks
// as 0.
int RarityOf(const IReward& reward) {
    const Ref<ItemSO> item = reward.Reward ? reward.Reward : GetItemSo(reward);
    const auto rarity = RarityWith(reward.Options, item->Rarity);
    return rarity ? rarity->Order : 0;
}

// The list is taken by value because the coroutine outlives its caller while it waits for the
// lobby.
Task<> PresentOnceInLobby(std::vector<RewardData> rewards) {
    co_await tasks::Until(&RewardPopup::IsInLobby);
    RewardPopup::Present(rewards).SetPriority(2).SetBackdrop(BackdropUsage::TriggerEvent);
}

}  // namespace

PopupBuilder<RewardPopup> RewardPopup::Present(const std::vector<RewardData>& rewards) {
    const auto all = FlyingCurrencyService::AggregateRewards(rewards);
    // The player owns the rewards already, but their counters wait for the icons: otherwise they would jump, and run back.
    for (const RewardData& reward : all)
        if (reward.Amount >= 1) FlyingCurrencyService::Instance()->PrepareBurst(reward.Item->Id());
    // The callback keeps its own copy of the list, since the popup opens after this function has
    // returned.
    return Popup::New<RewardPopup>().OnOpen([all](RewardPopup& popup) { popup.Initialize(all, true); });
}

bool RewardPopup::IsInLobby() {
    const GameState phase = GamePhase::Current();
    return PopupSystem::Current() && (phase == GameState::Pregame || phase == GameState::PregameLoading);
}

void RewardPopup::PresentInLobby(std::vector<RewardData> rewards) {
    PresentOnceInLobby(std::move(rewards)).Forget();
}

void RewardPopup::Initialize(const std::vector<RewardData>& rewards, bool flyingWithAttractor) {
    Initialize(std::vector<IReward>(rewards.begin(), rewards.end()), flyingWithAttractor);
}

void RewardPopup::Initialize(std::vector<IReward> rewards, bool flyingWithAttractor) {
    _flyingWithAttractor = flyingWithAttractor;
    _iRewards = std::move(rewards);
    std::erase_if(_iRewards, [](const IReward& reward) { return !(reward.Amount > 0); });
    // Ascending order puts the rarest last, where Show expects the best. Being stable, the sort
    // keeps equal rarities as they came: orders 2, 0, 2 become 0, 2, 2, and the later of the two
    // 2s is the best.
    std::ranges::stable_sort(_iRewards, {}, RarityOf);
    _rewardViews.clear();
    _show = StartRoutine(Show());
}

// All rewards have their places from the start, so that none moves when the next one appears.
Routine RewardPopup::Show() {
    for (const IReward& reward : _iRewards) {
        // This compares addresses, not values, so the loop variable must stay a reference. With a
        // copy no reward would be the best.
        const bool isBest = &reward == &_iRewards.back();
        const auto view = GetItemService()->RewardViewProvider().GetView(
            reward, isBest ? _bestContainer : _rewardContainer);
        if (isBest) view->SetSize(BestSize, BestSize);
        view->Root()->SetActive(false);
        _rewardViews.push_back(view);
    }
    // A lone reward goes to the best container, so the other one would be empty.
    _rewardContainer->SetActive(_rewardViews.size() > 1);
    // With the default 0.2 seconds, 10 rewards keep that pace and take 2 seconds, while 30 get 3 /
    // 30 = 0.1 each and take 3. With no rewards the floating-point division gives infinity, and
    // the minimum is still 0.2.
    const auto delay =
        std::min(_rewardApparitionDelay, LongestShow / static_cast<float>(_rewardViews.size()));
    // On a low screen the last ones, and so the best, have their places below the window.
    const auto window = _bestContainer->GetComponentInParent<ScrollRect>();
    // The window scrolls from top (1) to bottom (0) over the same time as the whole show, so it
    // arrives along with the best.
    Tween::Value(1, 0, delay * static_cast<float>(_rewardViews.size()),
                 [window](float position) { window->SetVerticalNormalizedPosition(position); })
        .SetEase(Ease::Linear)
        .SetRealTime()
        .BindTo(window);
    for (const auto& view : _rewardViews) {
        PopIn(*view, view == _rewardViews.back());
        co_await wait::RealSeconds(delay);
    }
}

// The later of the two waits decides: with default values, 2 rewards are shown in 0.4 seconds but
// the button comes after 1, while for 10 rewards it comes after about 2.
Routine RewardPopup::OfferClose() {
    co_await wait::RealSeconds(_closeBtnActivateDelay);
    co_await wait::Until([this] { return !_show.IsRunning(); });  // the best one comes last
    _closeBtn->Owner()->SetActive(true);
}

void RewardPopup::PopIn(RewardView& view, bool isBest) const {
    view.Root()->SetActive(true);
    // The authored scale has to be read before it is overwritten, because it is where the
    // animation ends.
    const Vec3 size = view.Root()->LocalScale();
    view.Root()->SetLocalScale(size * _rewardAnimScaleFrom);
    Tween::Scale(view.Root(), size, _rewardAnimDuration).SetEase(_rewardAnimScaleEase).SetRealTime();
    if (isBest) _rays->SetActive(true);
    (isBest ? _best : _pops)->Play();
    HapticService::Play(isBest ? HapticIntensity::Success : HapticIntensity::Soft);
}

void RewardPopup::OnCreated() {
    Popup::OnCreated();
    _closeBtn->Clicked.Add(this, &Popup::Close);
}

void RewardPopup::OnOpen() {
    Popup::OnOpen();
    FlyingCurrencyService::Instance()->ForceSideInventory = false;
    StartRoutine(OfferClose());
}

void RewardPopup::LetFly(const std::vector<IReward>& rewards, bool flyingWithAttractor) {
    const auto flight = FlyingCurrencyService::Instance();
    const Vec2 origin = Vec2::Of(UIManager::ScreenCenter);
    for (const IReward& reward : rewards) {
        if (reward.Item == ItemNames::UNDEFINED) continue;  // a table of rewards without an id
        const auto item = GetItemService()->TryGet(reward.Item);
        // Only currencies have a waiting counter to release; other items just fly.
        const bool isCurrency = item && item->Type() == Types::CURRENCY;
        if (isCurrency) GetWallet()->Animate(reward.Item, 0, origin);  // its counter needn't wait any more
        flight->BurstCurrency(ToInt(reward.Amount), origin, reward.Item, {}, nullptr, flyingWithAttractor);
    }
}

void RewardPopup::OnClose() {
    LetFly(_iRewards, _flyingWithAttractor);
    FlyingCurrencyService::Instance()->ForceSideInventory = false;
    Popup::OnClose();
    for (const auto& view : _rewardViews) {
        if (view) view->Despawn();
    }
    // The popup can close in the middle of the show. Left running, the routine would go on popping
    // in views that have already been given back.
    _show.Stop();
}

}  // namespace ombrik
