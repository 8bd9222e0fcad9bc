/*
 * Offers coins, a gear or both on top of a purchase during a run and hands them over once it is
 * paid. The panel's Initialize builds a view for each extra and then listens to the transaction
 * button; on payment those same views collect what they showed. A gear needs a free peg, which is
 * checked when the offer is made and again when it is paid, as the board can change in between.
 */
#include "run/hud/ExtraRewards.h"

#include "board/grid/GearGridController.h"
#include "commerce/CurrencyTransactionButton.h"
#include "items/ItemService.h"
#include "items/NumberExtension.h"
#include "items/definitions/ScriptableGear.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "run/bookkeeping/GameWorldStatsManager.h"

namespace ombrik {

DESCRIBE(ExtraGoldView, _text, _suffix)
DESCRIBE(ExtraGearView, _backGround, _text)
DESCRIBE(TransactionButtonExtraRewardPanel, _extraRewardPanel, _currencyTransactionButton, _container,
         _extraGoldPrefab, _separationPrefab, _extraGearPrefab)

namespace {

// No board counts as no free peg, so a gear is then neither offered nor collected.
bool HasFreePeg() {
    const auto board = GearGridController::Instance();
    return board && board->GetFreeSpaceCount() > 0;
}

}  // namespace

void ExtraGoldView::Initialize(int gold) { _text->SetText(NumberExtension::Format(gold) + _suffix); }

void ExtraGoldView::CollectGold(int gold) const { GameWorldStatsManager::Instance()->IncrementCoins(gold); }

void ExtraGearView::Initialize(ItemNames gear) {
    _toCollect = gear;
    const auto definition = GetItemService()->Get<ScriptableGear>(gear);
    _backGround->SetSprite(definition->Icon);
    _text->SetText(definition->Name());
}

// Relies on a live board with a free peg; OnTransactionCompleted checks both right before the
// call.
void ExtraGearView::CollectGear() const {
    const auto definition = GetItemService()->Get<ScriptableGear>(_toCollect);
    if (!definition->HasGearController()) {
        Log::Error(Format("{0} has no template for the board.", NameOf(_toCollect)), this);
        return;
    }
    const auto board = GearGridController::Instance();
    const auto gear = definition->InstantiateGear(nullptr);
    gear->Owner()->MoveToScene(board->Owner()->GetScene());
    board->TryPlaceGearRandomly(gear, true);
}

void TransactionButtonExtraRewardPanel::Initialize(int gold, std::optional<ItemNames> extraGear) {
    while (_container->ChildCount() > 0) DestroyNow(_container->Child(0));  // the views of an earlier offer
    // Dropped before the early return below, so an earlier offer can't pay out while the panel is
    // hidden.
    _completion = {};
    _gold = gold;
    if (gold == 0 && !extraGear) return Hide();
    const bool offersGear = extraGear && HasFreePeg();
    if (gold > 0) {
        _extraGoldView = Instantiate(_extraGoldPrefab, _container);
        _extraGoldView->Initialize(gold);
    }
    // The separator stands only between two extras, never beside a single one.
    if (gold > 0 && offersGear) Instantiate(_separationPrefab, _container);
    if (offersGear) {
        _extraGearView = Instantiate(_extraGearPrefab, _container);
        _extraGearView->Initialize(*extraGear);
    }
    _completion = _currencyTransactionButton->TransactionCompleted.Add(
        [this](bool paid) { OnTransactionCompleted(paid); });
    Show();
}

void TransactionButtonExtraRewardPanel::OnTransactionCompleted(bool paid) {
    // A failed payment changes nothing: the panel stays and keeps listening for the next try.
    if (!paid) return;
    // Disconnected before anything is given, so one offer pays out once even if the button is paid
    // again.
    _completion = {};
    if (_extraGoldView) _extraGoldView->CollectGold(_gold);
    if (_extraGearView && HasFreePeg()) _extraGearView->CollectGear();
    Hide();
}

void TransactionButtonExtraRewardPanel::Show() { _extraRewardPanel->SetActive(true); }
void TransactionButtonExtraRewardPanel::Hide() { _extraRewardPanel->SetActive(false); }

}  // namespace ombrik
