/*
 * Draws a pass as columns of rewards beside a column of tier numbers, with a countdown, a buy
 * button and a bar. Initialize builds the views from the configuration, Refresh redraws them after
 * a claim or a phase change, and the updates of each frame keep the countdown and the bar current.
 * The bar and the scrolling measure the tier views, so these must exist and be laid out first.
 * When the pass becomes inactive, the popup claims what is left and closes itself. The season's
 * hub adds a progress indicator, an info button and an event for its opening.
 */
#include "progression/battlepass/views/BattlePassPopup.h"

#include <algorithm>

#include "commerce/prices/PurchaseButton.h"
#include "common/localization/Localization.h"
#include "framework/Realtime.h"
#include "persistence/timers/TimerExtension.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/scene/Engine.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "platform/ui/controls/ScrollRect.h"
#include "progression/battlepass/BattlePassService.h"
#include "progression/battlepass/views/BattlePassRewardPopup.h"
#include "progression/battlepass/views/BattlePassTrackView.h"
#include "progression/battlepass/views/MainBattlePassProgressIndicator.h"

namespace ombrik {

DESCRIBE(TrackViewDefinition, Type, Prefab)
DESCRIBE(BattlePassPopup, _tracksContainer, _conditionTrackContainer, _timer, _scrollRect, _scrollOffset,
         _conditionTrackTierViewPrefab, _siblingIndex, _premiumPurchaseButton, _trackViews, _fill,
         _animationEase)
DESCRIBE(MainBattlePassHubPopup, _progressIndicator, _infoButton)
DESCRIBE(TowerBattlePassHubPopup)
DESCRIBE(MainBattlePassInfoPopup)

namespace {

Event<> hubOpened;
const ResetHook reset([] { hubOpened = {}; });

}  // namespace

// The tracks

void BattlePassPopup::Initialize(const Ref<ABattlePass>& pass) {
    _battlePass = pass;
    // OnClose removes this subscription and the next, so both must stay paired with it.
    pass->OnRewardsClaimed.Add(this, &BattlePassPopup::Refresh);
    GetBattlePassService()->OnPhaseChanged.Add(this, &BattlePassPopup::OnPhaseChanged);
    const auto& tracks = pass->Config().Tracks;
    for (int track = 0; track < std::ssize(tracks); ++track) {
        const auto look = std::ranges::find(_trackViews, tracks[track].Type, &TrackViewDefinition::Type);
        if (look == _trackViews.end()) continue;  // this build doesn't know this kind of track
        // A skipped track leaves no gap, so a position in this list need not be the index of the
        // track. That is why each view is told its own.
        _trackViewsInstances.push_back(Instantiate(look->Prefab, _tracksContainer));
        _trackViewsInstances.back()->Initialize(pass, track, [this] { ClaimAllAvailableRewards(); });
    }
    // The first track decides how many tiers are numbered, so the configuration must have at least
    // one track.
    for (std::size_t tier = 0; tier < tracks[0].TrackRewards.size(); ++tier)
        _conditionTrackTierViews.push_back(
            Instantiate(_conditionTrackTierViewPrefab, _conditionTrackContainer));
    // Done once the track columns exist, so that the place is counted among them.
    _conditionTrackContainer->SetSiblingIndex(_siblingIndex);
    Refresh();
    // Starts a little above the next locked tier and moves towards it: for tier 7 from 3 to 5, for
    // tier 1 from 0 to 0. At least one track view must have been created.
    const int next = _trackViewsInstances[0]->GetNextLockedElementIndex();
    JumpToIndex(std::max(next - 4, 0), std::max(next - 2, 0));
}

void BattlePassPopup::Refresh() {
    if (!_battlePass) return;
    for (const auto& track : _trackViewsInstances) track->Refresh();
    for (int tier = 0; tier < std::ssize(_conditionTrackTierViews); ++tier)
        _conditionTrackTierViews[tier]->Initialize(*_battlePass, tier);
    ShowPurchaseButton();
}

void BattlePassPopup::OnClose() {
    if (_battlePass) _battlePass->OnRewardsClaimed.Remove(this, &BattlePassPopup::Refresh);
    GetBattlePassService()->OnPhaseChanged.Remove(this, &BattlePassPopup::OnPhaseChanged);
    Popup::OnClose();
}

// Claiming

void BattlePassPopup::ClaimAllAvailableRewards() { BattlePassRewardPopup::ClaimAndShow(_battlePass); }

// Claims the open rewards when the season ends, since nobody else would grant them.
void BattlePassPopup::OnPhaseChanged() {
    // A change to another phase, such as grace, needs no more than a redraw.
    if (GetBattlePassService()->GetPhase(_battlePass) != BattlePassPhase::Inactive) return Refresh();
    // Claims directly instead of through ClaimAndShow, which could offer the premium track of a
    // season that is over.
    if (_battlePass && _battlePass->HasUnclaimedRewards())
        BattlePassRewardPopup::Present(BattlePassRewardPopup::Claim(*_battlePass));
    Close();
}

// Without a transaction there is nothing to buy, and the button is hidden.
void BattlePassPopup::ShowPurchaseButton() {
    const auto price = _battlePass->GetIAPTransaction();
    _premiumPurchaseButton->Owner()->SetActive(price != nullptr);
    if (price) {
        // The answer may come after the popup is gone, so the callback checks its reference first.
        _premiumPurchaseButton->Initialize(price, [self = Ref(this)](bool paid) {
            if (self) self->OnPurchasePremiumPass(paid);
        });
    }
}

// The purchase was noted by BattlePassService.
void BattlePassPopup::OnPurchasePremiumPass(bool success) {
    if (success) Refresh();
}

// The time that is left

void BattlePassPopup::Update() {
    ShowTimer();
    // The store may answer to a press in an earlier window. Nobody shall pay twice then.
    if (_premiumPurchaseButton->Owner()->IsActive() && _battlePass && _battlePass->IsPremiumBought())
        Refresh();
}

void BattlePassPopup::ShowTimer() const {
    const auto service = GetBattlePassService();
    // A phase without a known end counts as no time left, which hides the timer.
    const auto end = service->TryGetPhaseEndUtc(_battlePass);
    const TimeSpan left = end ? *end - Realtime::UtcNow() : TimeSpan();
    _timer->Owner()->SetActive(left > TimeSpan());
    if (left <= TimeSpan()) return;
    const std::string time = TimerExtension::GetConciseDisplayString(left, Timer::Display::Short, 2);
    const bool isGrace = service->GetPhase(_battlePass) == BattlePassPhase::Grace;
    // During grace the time is set into a translated sentence, otherwise it stands alone.
    _timer->SetText(isGrace ? Format(Localization::GetTranslation("l_battle_pass_grace"), time) : time);
}

// The bar

void BattlePassPopup::LateUpdate() { RefreshFill(); }

// The bar reaches up to the number of the last reached tier, and a part of the way to the next. The last number has none, so it
// reaches into that.
void BattlePassPopup::RefreshFill() const {
    if (!_battlePass || _conditionTrackTierViews.empty()) return;
    const Rect bar = RectTransform::Of(*_fill->Owner())->WorldRect();
    // Before the layout the bar may have no height, and startOf divides by it.
    if (bar.Height <= 0) return _fill->SetFillAmount(0);
    // The lower edge of a tier's number as a share of the bar: with the bar from 100 to 500, a
    // number at 200 gives 0.25.
    const auto startOf = [&](int tier) {
        const auto number = RectTransform::Of(*_conditionTrackTierViews[tier]->Owner());
        return (number->WorldRect().Y - bar.Y) / bar.Height;
    };
    const auto& tiers = _battlePass->Config().Tiers;
    const int reached = _battlePass->GetTierProgress();
    const int last = static_cast<int>(_conditionTrackTierViews.size()) - 1;
    // Below 0 while no tier is reached; the bar then starts from 0, both in height and in
    // progress.
    const int tier = std::min(reached, last);
    float amount = tier < 0 ? 0 : startOf(tier);
    if (reached < last) {
        // Say tier 0 needs 100 and tier 1 needs 250, and their numbers start at 0.25 and 0.5. A
        // progress of 160 is 60 / 150 = 0.4 of the way, so the bar fills to 0.25 + 0.25 * 0.4 =
        // 0.35. A gap below 1 counts as no part, which avoids dividing by zero. Tiers needs an
        // entry for each number shown.
        const int from = tier < 0 ? 0 : tiers[tier], gap = tiers[tier + 1] - from;
        const float part =
            gap < 1
                ? 0
                : std::clamp(float(_battlePass->GetProgress() - from) / static_cast<float>(gap), 0.0f, 1.0f);
        amount += (startOf(tier + 1) - amount) * part;
    } else {
        // Fills half of what remains above the start of the last number: from 0.9 to 0.95.
        amount += (1 - amount) / 2;
    }
    _fill->SetFillAmount(std::clamp(amount, 0.0f, 1.0f));
}

// Scrolling

void BattlePassPopup::JumpToIndex(int fromLevel, int toLevel) { StartRoutine(Jump(fromLevel, toLevel)); }

Routine BattlePassPopup::Jump(int fromLevel, int toLevel) {
    // The positions come from the views' rectangles, which the layout of this frame may still
    // move.
    co_await wait::EndOfFrame();
    if (_conditionTrackTierViews.empty()) co_return;
    // An earlier movement would go on setting the scroll position against the new one.
    _scrollRectTween.Kill();
    _scrollRect->SetVerticalNormalizedPosition(NormalizedPositionOf(fromLevel));
    _scrollRectTween =
        Tween::To(_scrollRect, &ScrollRect::VerticalNormalizedPosition,
                  &ScrollRect::SetVerticalNormalizedPosition, NormalizedPositionOf(toLevel), 0);
    _scrollRectTween.SetEase(_animationEase);
}

// Gives the scroll position, 1 at the top and 0 at the bottom, that centres a tier in the window.
// There must be at least one tier view, which Jump checks.
float BattlePassPopup::NormalizedPositionOf(int tier) const {
    const int last = static_cast<int>(_conditionTrackTierViews.size()) - 1;
    const auto view = RectTransform::Of(*_conditionTrackTierViews[std::clamp(tier, 0, last)]->Owner());
    const auto numbers = RectTransform::Of(*_conditionTrackContainer);
    const float column = numbers->Height();
    const float window = _scrollRect->Viewport()->Height();
    // A column that fits needs no scrolling, and the division below needs a positive difference.
    if (column <= window) return 1;
    const Rect all = numbers->WorldRect();
    // World distances are scaled to the column's own units. With a column of 1000, a window of 400
    // and no offset, a tier halfway down lies 500 from the top. That is 300 below the middle of
    // the topmost window, so the result is 1 - 300 / 600 = 0.5.
    const float fromTop = column * (all.Max().Y - view->WorldRect().Center().Y) / all.Height;
    const float below = fromTop - (window / 2 + _scrollOffset);
    return std::clamp(1 - below / (column - window), 0.0f, 1.0f);
}

// The season's

Event<>& MainBattlePassHubPopup::Opened() { return hubOpened; }

void MainBattlePassHubPopup::Initialize(const Ref<ABattlePass>& pass) {
    BattlePassPopup::Initialize(pass);
    // Comes after the base has created its views, so that none of them ends up behind it among its
    // siblings.
    _progressIndicator->Owner()->SetAsLastSibling();
    _progressIndicator->Initialize(pass);
}

void MainBattlePassHubPopup::OnCreated() {
    BattlePassPopup::OnCreated();
    _infoButton->Clicked.Add(this, [] { MainBattlePassInfoPopup::Open(true); });
}

void MainBattlePassHubPopup::OnOpen() {
    BattlePassPopup::OnOpen();
    // Raised after the base has handled the opening.
    hubOpened.Raise();
}

// Returns the builder, so a caller can still add to the popup. The hub's button passes true.
PopupBuilder<MainBattlePassInfoPopup> MainBattlePassInfoPopup::Open(bool allowBackgroundClosing) {
    return Popup::New<MainBattlePassInfoPopup>().SetBackdrop(
        allowBackgroundClosing ? BackdropUsage::TriggerEvent : BackdropUsage::BlockRaycast);
}

}  // namespace ombrik
