/*
 * Grants what a purchase gives and checks beforehand that it can be given. CanBeGranted goes
 * through the result's drops before the price is taken, and Give hands over to the result's
 * OnTransactionCompleted once it is paid. The results claim through the item service and then show
 * what the claim returned, so the display follows what was really granted.
 */
#include "items/prices/TransactionSO.h"

#include "common/localization/Localization.h"
#include "common/names/ItemNames.h"
#include "items/ItemService.h"
#include "items/currencies/CurrencyService.h"
#include "items/flight/FlyingCurrencyService.h"
#include "items/prices/IAPPurchaseHandler.h"
#include "items/prices/IAPTransaction.h"
#include "items/prices/Transactions.h"
#include "items/views/RewardPopup.h"
#include "platform/content/Assets.h"
#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"

namespace ombrik {

DESCRIBE(ITransactionResult)
DESCRIBE(ClaimReward, _reward, _amount, _options)
DESCRIBE(RewardTransactionResult, _rewards, _amount)
DESCRIBE(ConvertTransactionResult, _reward, _amount, _discount)
DESCRIBE(TransactionSO, _shopIcon, Transaction, _failedPurchaseLocKey, Result)

namespace {

std::vector<std::shared_ptr<ItemDrop>> OneDrop(Ref<ItemSO> item, int amount, RewardOptionList options = {}) {
    const auto drop = std::make_shared<SimpleDrop>();
    drop->Item = std::move(item);
    drop->Amount = amount;
    drop->Options = std::move(options);
    return {drop};
}

void ClaimAndBurst(const Ref<ItemSO>& item, int amount, const RewardOptionList& options, Vec2 position,
                   TransactionLocation location) {
    const auto rewards = GetItemService()->Reward().Claim(item, amount, location, options);
    if (const auto flight = FlyingCurrencyService::Instance()) flight->BurstRewards(rewards, position);
}

}  // namespace

std::vector<std::shared_ptr<ItemDrop>> ClaimReward::GetDrops() const {
    return OneDrop(_reward, _amount, _options);
}

void ClaimReward::OnTransactionCompleted(Vec2 position, TransactionLocation location) const {
    ClaimAndBurst(_reward, _amount, _options, position, location);
}

void RewardTransactionResult::OnTransactionCompleted(Vec2, TransactionLocation location) const {
    const bool isShown = RewardPopup::IsInLobby();
    for (const auto& drop : _rewards->Drops) {  // the counters keep their numbers until the icons arrive
        // A negative weight marks a drop that is sure to come. The outcome of the others isn't
        // known until Claim has rolled them, so only sure currencies are prepared, and this has to
        // happen before Claim changes the balance.
        const bool isSure = drop && drop->Weight < 0;
        if (isShown && isSure && drop->Item.As<CurrencySO>()) GetWallet()->PrepareAnimate(drop->Item->Id);
    }
    const auto rewards = GetItemService()->Reward().Claim(_rewards, _amount, location);
    // The rewards are claimed by now. An error in the popup is caught here, since it would
    // otherwise make Give skip its note about the product.
    if (isShown)
        Guarded("RewardPopup", [&] { RewardPopup::Present(rewards); });
    else
        RewardPopup::PresentInLobby(rewards);
}

int ConvertTransactionResult::AmountNow() const {
    const auto* converter = GetWallet()->GetConversion(ItemNames::Diamonds, _reward->Id);
    if (!converter) throw NotFoundError("Gems can't be turned into " + NameOf(_reward->Id) + ".");
    // The discount is a factor: if the gems convert into 250 and it is 0.8, the result is 200. The
    // rate is read anew on each call, so the granted amount can differ from one shown earlier.
    return RoundToInt(converter->GetAmountOut(_amount) * _discount);
}

std::vector<std::shared_ptr<ItemDrop>> ConvertTransactionResult::GetDrops() const {
    return OneDrop(_reward, AmountNow());
}

void ConvertTransactionResult::OnTransactionCompleted(Vec2 position, TransactionLocation location) const {
    ClaimAndBurst(_reward, AmountNow(), {}, position, location);
}

std::string TransactionSO::GetFailedPurchaseLocalizedText() const {
    return _failedPurchaseLocKey.empty() ? "" : Localization::GetTranslation(_failedPurchaseLocKey);
}

bool TransactionSO::CanBeGranted() const {
    return Guarded(Path(), [&] {
        if (!Result) throw NotFoundError("It gives nothing.");
        for (const auto& drop : Result->GetDrops()) {
            // Only the upper bound counts: a range from 0 to 5 passes, one from 0 to 0 is refused.
            if (drop->GetDropRange().Max <= 0) throw OutOfRangeError("The amount has to be above 0.");
            GetItemService()->Reward().CheckClaim(drop->Item);
        }
    });
}

// Needs a Result, which CanBeGranted checks. The product is noted after the grant, so an error
// while granting leaves it unnoted.
void TransactionSO::Give(Vec2 position, TransactionLocation location) const {
    Result->OnTransactionCompleted(position, location);
    if (const auto price = Unwrap<IAPTransaction>(Transaction))
        IAPPurchaseHandler::NoteGoodsGiven(price->ProductId());
}

Ref<TransactionSO> TransactionSO::OfProduct(std::string_view productId) {
    // Prices are unwrapped first, so an offer behind a cooldown is found too. The first match
    // wins.
    for (const auto& offer : Assets::LoadAll<TransactionSO>("shop")) {
        const auto price = Unwrap<IAPTransaction>(offer->Transaction);
        if (price && price->ProductId() == productId) return offer;
    }
    return nullptr;
}

}  // namespace ombrik
