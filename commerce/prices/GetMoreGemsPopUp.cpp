/*
 * Fills the popup that sells gems to a player who lacks some. Show works out the shortfall from
 * the view data and the wallet, writes it into the text and hands a fitting pack, or the two
 * revive packs, to the purchase buttons through Offer. The buttons do the buying. Their callback
 * comes back here to close the popup, provided that it still shows the same view data.
 */
#include "commerce/prices/GetMoreGemsPopUp.h"

#include <algorithm>

#include "commerce/prices/GetMoreService.h"
#include "commerce/prices/PurchaseButton.h"
#include "commerce/prices/PurchaseView.h"
#include "common/localization/Localization.h"
#include "common/names/ItemNames.h"
#include "framework/views/UIService.h"
#include "items/currencies/CurrencyService.h"
#include "items/prices/CurrencyTransactions.h"
#include "platform/content/Assets.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"

namespace ombrik {

DESCRIBE(GetMoreGemsPopUp, _allPacksContainer, _allPacksButton, _gemsPurchaseButton, _smallPackContainer,
         _smallPackButton, _gemsDescriptionText, _gemsIcon)

Ref<TransactionSO> GetMoreGemsPopUp::GetClosestUpperGemPackProduct(double targetAmount) {
    // `closest` is the smallest pack that suffices, `largest` the fallback. With packs of 80, 500
    // and 1200 gems, a target of 300 gives 500 and a target of 5000 gives 1200. Among packs of
    // equal size the first one loaded wins.
    Ref<TransactionSO> closest, largest;
    int closestAmount = 0, largestAmount = 0;
    for (const auto& pack : Assets::LoadAll<TransactionSO>("shop/GemPacks")) {
        const auto reward = std::dynamic_pointer_cast<ClaimReward>(pack->Result);
        if (!reward) continue;
        const int amount = reward->Amount();
        if (amount >= targetAmount && (!closest || amount < closestAmount))
            closest = pack, closestAmount = amount;
        if (!largest || amount > largestAmount) largest = pack, largestAmount = amount;
    }
    return closest ? closest : largest;
}

// A currency price in the transaction overrides Amount; with another kind of price Amount stands.
// If 300 are needed and the wallet holds 120, 180 are missing; with 400 in the wallet the result
// is 0, not -100.
double GetMoreGemsPopUp::MissingGems(const GetMoreGemsViewData& data) const {
    double needed = data.Amount;
    if (data.PurchaseTransaction) {
        if (const auto price =
                std::dynamic_pointer_cast<CurrencyTransaction>(data.PurchaseTransaction->Transaction))
            needed = price->Amount();
    }
    return std::max(0.0, needed - GetWallet()->GetAmount(ItemNames::Diamonds));
}

void GetMoreGemsPopUp::Show(std::shared_ptr<IViewData> data, const Action& onShowStarted,
                            const Action& onShowCompleted) {
    BasePopUp::Show(data, onShowStarted, onShowCompleted);
    const auto gems = GetViewDataImplementation<GetMoreGemsViewData>();
    if (!gems) return;
    const double missing = MissingGems(*gems);
    _gemsDescriptionText->SetText(Format(Localization::GetTranslation("l_ReceiveMoreGems"), missing));
    _allPacksButton->Clicked.Add(this, &GetMoreGemsPopUp::OnAllPacksButtonClick);
    _allPacksContainer->SetActive(!gems->ReviveSmallPack && GetMoreService::IsShopUnlocked());
    _smallPackContainer->SetActive(bool(gems->ReviveSmallPack));
    if (gems->ReviveSmallPack) {
        Offer(_smallPackButton, gems->ReviveSmallPack);
        Offer(_gemsPurchaseButton, gems->ReviveLargePack);
    } else {
        Offer(_gemsPurchaseButton, GetClosestUpperGemPackProduct(missing));
    }
    // Comes after Offer, which binds the pack whose icon is read here.
    _gemsIcon->SetSprite(_gemsPurchaseButton->Settings()->ShopIcon());
}

void GetMoreGemsPopUp::Offer(const Ref<PurchaseButton>& button, const Ref<TransactionSO>& pack) {
    const auto data = GetViewDataImplementation<GetMoreGemsViewData>();
    button->Initialize(
        pack, true, -1,
        [self = Ref(this), data](bool paid) {  // this popup may offer something else when the store answers
            // A refused payment leaves the popup open, so the player can try again.
            if (paid && self && self->GetViewDataImplementation<GetMoreGemsViewData>() == data) self->Close();
        },
        data->FlyingCurrencyPosition, data->TransactionLocation);
    if (const auto view = button->Owner()->GetComponentInParent<PurchaseView>()) view->Initialize();
}

void GetMoreGemsPopUp::OnAllPacksButtonClick() {
    // The callback runs before Close, while the view data that holds it is still in place.
    if (const auto& openShop = GetViewDataImplementation<GetMoreGemsViewData>()->OnAllPacksButtonClick)
        openShop();
    Close();
}

// Both views may have been closed already, for example if two fingers have bought two packs.
void GetMoreGemsPopUp::Close() {
    // Both ids are read before the first view is hidden.
    for (const int popup : {GetViewDataImplementation<GetMoreGemsViewData>()->ConfirmationPopUpId, Id()}) {
        if (GetUIService()->IsShown(popup)) GetUIService()->HidePopUp(popup);
    }
}

}  // namespace ombrik
