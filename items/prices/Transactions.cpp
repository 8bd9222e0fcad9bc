/*
 * Implements prices paid with a video, with nothing, or once per cooldown, and the checkers that
 * tell whether they can be paid. A cooldown price joins the inner price's checker and its own
 * cooldown in a CompositeChecker, which recomputes its state whenever a child reports a change. A
 * paid use starts a tagged timer that blocks the cooldown checker until it completes, and a
 * checker created later picks up the same timer by its tag.
 */
#include "items/prices/Transactions.h"

#include <algorithm>

#include "common/localization/Localization.h"
#include "persistence/timers/Timer.h"
#include "platform/data/Describe.h"
#include "sdk_bridge/Grindle.h"
#include "sdk_bridge/GrindleHelper.h"

namespace ombrik {

DESCRIBE(AdTransaction, _placement)
DESCRIBE(FreeTransactionChecker)
DESCRIBE(FreeTransaction)
DESCRIBE(ConditionalTransactionChecker)
DESCRIBE(ConditionalTransaction)
DESCRIBE(CompositeChecker)
DESCRIBE(AnchoredCooldownChecker)
DESCRIBE(TransactionDecorator, _inner)
DESCRIBE(AnchoredCooldownTransactionDecorator, _intervalHours, _uniqueId)

std::string AdTransaction::GetPriceText(Color, Color) const {
    return Localization::GetTranslation("l_watch_ad");
}

void AdTransaction::ExecuteTransaction(OnComplete onComplete, TransactionLocation) {
    GrindleHelper::WatchVideo(_placement, [onComplete](bool isWatched) {
        if (onComplete) onComplete(isWatched);
    });
}

void AdTransaction::TransactionShown(TransactionLocation) { Grindle::OnRewardedVideoButtonShown(_placement); }

std::string FreeTransaction::GetPriceText(Color, Color) const {
    return Localization::GetTranslation("l_free");
}

CompositeChecker::CompositeChecker(const std::vector<Child>& children) {
    for (const Child& child : children) Add(child);
    Recompute();
}

void CompositeChecker::Add(const Child& child) {
    if (!child ||
        std::ranges::find(_children, child, &std::pair<Child, ScopedConnection>::first) != _children.end())
        return;
    // The child is listed before its listener is registered, so a Recompute from that listener
    // already counts it. Add doesn't recompute by itself: its callers do so when they have
    // finished their changes.
    _children.emplace_back(child, ScopedConnection());
    _children.back().second = child->Register([this](bool) { Recompute(); });
}

void CompositeChecker::Remove(const Child& child) {
    // The connection is stored beside the child and goes with it. The state stays as it was until
    // the next Recompute.
    std::erase_if(_children, [&](const auto& each) { return each.first == child; });
}

void CompositeChecker::Recompute() {
    SetPurchasable(
        std::ranges::all_of(_children, [](const auto& each) { return each.first->IsPurchasable(); }));
}

AnchoredCooldownChecker::AnchoredCooldownChecker(const std::string& id, int intervalHours)
    : _tag(id + ":anchored"), _intervalHours(intervalHours) {
    // An interval below 1 means no cooldown, so a timer still running under the tag is ignored.
    // Otherwise that timer keeps its own end, whatever interval is passed now.
    const auto running = _intervalHours < 1 ? nullptr : Timer::TryGet(_tag);
    if (running)
        Follow(running);
    else
        SetPurchasable(true);
}

void AnchoredCooldownChecker::Follow(std::shared_ptr<Timer> timer) {
    _timer = std::move(timer);
    // The timer is cleared before listeners hear of the change, so they already get no time left
    // from GetTimeLeft.
    _end = _timer->OnComplete.Add([this](Timer&) {
        _timer = nullptr;
        SetPurchasable(true);
    });
    SetPurchasable(false);
}

void AnchoredCooldownChecker::Consume() {
    if (_intervalHours < 1)
        SetPurchasable(true);
    else
        Follow(Timer::New(TimeSpan::FromHours(_intervalHours), _tag));
}

std::optional<TimeSpan> AnchoredCooldownChecker::GetTimeLeft() const {
    return _timer ? std::optional(_timer->TimeLeft()) : std::nullopt;
}

AnchoredCooldownTransactionDecorator::AnchoredCooldownTransactionDecorator(
    std::shared_ptr<ITransaction> inner, std::string uniqueId, int intervalHours)
    : _intervalHours(intervalHours), _uniqueId(std::move(uniqueId)) {
    _inner = std::move(inner);
}

std::shared_ptr<PurchasableChecker> AnchoredCooldownTransactionDecorator::MakeChecker() {
    _cooldown = std::make_shared<AnchoredCooldownChecker>(_uniqueId, _intervalHours);
    const auto composite = std::make_shared<CompositeChecker>(
        std::vector<CompositeChecker::Child>{_inner->PurchasableChecker(), _cooldown});
    // Held weakly: the composite lives only as long as somebody uses it, and ModifyCooldown has to
    // handle its absence.
    _composite = composite;
    return composite;
}

void AnchoredCooldownTransactionDecorator::ExecuteTransaction(OnComplete onComplete,
                                                              TransactionLocation location) {
    // Held until the answer, since a video takes some time: others who show this price meanwhile have to be
    // told of the use.
    const auto checker = PurchasableChecker();
    if (!checker->IsPurchasable()) {
        if (onComplete) onComplete(false);
        return;
    }
    // The cooldown starts before the caller is told, so with an interval of 1 or more the price is
    // already blocked when onComplete runs. An unpaid attempt, such as an unfinished video, costs
    // no cooldown.
    _inner->ExecuteTransaction(
        [onComplete, checker, cooldown = _cooldown](bool paid) {
            if (paid) cooldown->Consume();
            if (onComplete) onComplete(paid);
        },
        location);
}

std::optional<TimeSpan> AnchoredCooldownTransactionDecorator::GetTimeLeft() const {
    return _cooldown ? _cooldown->GetTimeLeft() : std::nullopt;
}

void AnchoredCooldownTransactionDecorator::ModifyCooldown(int intervalHours) {
    _intervalHours = intervalHours;
    const auto composite = _composite.lock();
    if (!composite) {
        PurchasableChecker();
        return;
    }
    // The cooldown is swapped inside the living composite, so those who listen to it stay
    // registered. Remove needs the old pointer and therefore comes before the assignment. A
    // running timer is found again by its tag: going from 12 to 6 hours with 10 left still means
    // waiting 10, while an interval below 1 frees the price at once.
    composite->Remove(_cooldown);
    _cooldown = std::make_shared<AnchoredCooldownChecker>(_uniqueId, _intervalHours);
    composite->Add(_cooldown);
    composite->Recompute();
}

}  // namespace ombrik
