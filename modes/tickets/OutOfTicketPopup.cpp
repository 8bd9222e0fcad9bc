#include "modes/tickets/OutOfTicketPopup.h"

#include <algorithm>

#include "commerce/BuyGemsCanvasController.h"
#include "commerce/prices/PurchaseButton.h"
#include "common/names/ItemNames.h"
#include "items/ItemService.h"
#include "items/currencies/CurrencyService.h"
#include "items/currencies/TicketSubServiceBase.h"
#include "items/prices/CurrencyTransactions.h"
#include "items/rewards/RewardSystem.h"
#include "persistence/timers/Timer.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/motion/Animator.h"
#include "platform/ui/Text.h"

namespace ombrik {

DESCRIBE(OutOfTicketPopup, _purchaseButtons, _outOfTicketsAnimator, _cappingText, _normalColor, _cappedColor)
DESCRIBE(OutOfBossTicketFeedback, _objects)

void OutOfTicketPopup::OnOpen() {
    BeginDay();
    RefreshCappingText();
    InitializeInternal();
    DisableOffersIfCapped();
}

// Also called when a new day begins while the popup is open.
void OutOfTicketPopup::BeginDay() {
    _newDay = TicketSubService().TryResetTicketsBoughtToday()->OnComplete.Add([this](Timer&) {
        BeginDay();
        RefreshCappingText();
        DisableOffersIfCapped();
    });
}

int OutOfTicketPopup::TicketsIn(std::size_t pack) const {
    return TicketSubService().TicketShopConfig().TicketsTransactions.at(pack);
}

void OutOfTicketPopup::InitializeInternal() {
    const auto& shop = TicketSubService().TicketShopConfig();
    const std::size_t packs = std::min(shop.TicketPrices.size(), shop.TicketsTransactions.size());
    for (std::size_t i = packs; i < _purchaseButtons.size(); ++i)
        _purchaseButtons[i]->Owner()->SetActive(false);
    _purchaseButtons.resize(std::min(packs, _purchaseButtons.size()));
    const auto gems = GetWallet()->Get(ItemNames::Diamonds);
    for (std::size_t i = 0; i < _purchaseButtons.size(); ++i) {
        _purchaseButtons[i]->SetHeaderText(Format("+{0}", TicketsIn(i)));
        _purchaseButtons[i]->Initialize(
            std::make_shared<CurrencyTransaction>(gems, shop.TicketPrices[i]),
            [this, i](bool paid) { Purchased(i, paid); }, TransactionLocation::BossModeTicketPack);
    }
}

void OutOfTicketPopup::RefreshCappingText() {
    const auto& tickets = TicketSubService();
    const int left = tickets.GetAvailableTicketsToBought();
    _cappingText->SetText(Format("<sprite={0}> {1}/{2}", tickets.TicketCurrency()->SpriteIndex, left,
                                 tickets.GetTicketsBoughtCapping()));
    _cappingText->SetColor(left < 1 ? _cappedColor : _normalColor);
}

void OutOfTicketPopup::DisableOffersIfCapped() {
    for (std::size_t i = 0; i < _purchaseButtons.size(); ++i) {
        const bool isCapped = TicketSubService().GetAvailableTicketsToBought() < TicketsIn(i);
        _purchaseButtons[i]->ForceBlockPurchase(isCapped);
        if (const auto feedback = _purchaseButtons[i]->Owner()->GetComponent<OutOfBossTicketFeedback>())
            feedback->Refresh(isCapped);
    }
}

// Changes gems, tickets and the day's number in one call, so that they reach the disk together.
void OutOfTicketPopup::Purchased(std::size_t pack, bool paid) {
    auto& tickets = TicketSubService();
    const int amount = TicketsIn(pack);
    if (paid) {
        const auto currency = tickets.TicketCurrency();
        GetItemService()->Reward().Claim(currency->Id, amount, TransactionLocation::BossModeTicketPack);
        tickets.TryResetTicketsBoughtToday();
        tickets.AddTicketsBoughtToday(amount);
        currency->Animate(amount, _purchaseButtons[pack]->ScreenPosition());
        RefreshCappingText();
        DisableOffersIfCapped();
        return;
    }
    const bool canPay = GetWallet()->GetAmount(ItemNames::Diamonds) >=
                        TicketSubService().TicketShopConfig().TicketPrices.at(pack);
    if (amount <= tickets.GetAvailableTicketsToBought() || !canPay)
        BuyGemsCanvasController::Open(TransactionLocation::BossModeTicketPack, BackdropUsage::TriggerEvent);
    if (canPay) _outOfTicketsAnimator->SetTrigger("Trigger");
}

void OutOfBossTicketFeedback::Refresh(bool isCapped) const {
    for (const auto& object : _objects) object->SetActive(isCapped);
}

}  // namespace ombrik
