/*
 * Builds popups that show a player ways to get more of an item. GetItemPopup creates a view for
 * each option it is given and hands it a callback that closes the popup; most views then lead to
 * another place, while ConvertOptionView sells the missing amount on the spot. GetCurrencyPopup
 * adds its own button for that, and shows how much the player owns of the currency it costs. Both
 * sales get their price from PriceInGems and pay out through ClaimMissing.
 */
#include "commerce/prices/GetItemPopups.h"

#include <algorithm>
#include <cmath>

#include "commerce/IAPCanvasController.h"
#include "commerce/prices/GetMoreService.h"
#include "commerce/prices/PurchaseButton.h"
#include "common/localization/Localization.h"
#include "common/names/ItemNames.h"
#include "framework/screens/MainMenuScreen.h"
#include "items/ItemService.h"
#include "items/NumberExtension.h"
#include "items/currencies/CurrencyService.h"
#include "items/prices/CurrencyTransactions.h"
#include "items/views/ItemView.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/Numbers.h"
#include "platform/motion/Tween.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"

namespace ombrik {

// A price in gems on a popup that sells another currency. If the player can't pay it, he is offered gems, and
// the popup closes for the shop.
class GetCurrencyPurchaseButton : public PurchaseButton {
    DESCRIBED_CLASS(GetCurrencyPurchaseButton, PurchaseButton)

public:
    std::string PopUpId;  // of the popup

protected:
    void Press() override {
        // Returns here, so the false completion below is raised only for a press that couldn't
        // pay.
        if (IsPurchasable()) return ExecutePurchase();
        // The id is copied into the callback, which therefore doesn't depend on this button still
        // existing.
        if (OffersGems())
            ShowGetMoreGems(TransactionLocation::NotEnoughCurrency, [id = PopUpId] { Popup::Close(id); });
        else
            OfferMore();
        RaiseOnComplete(false);
    }

    // One white for both colours: the price doesn't change its look when the player can't pay.
    void SetPriceText() override { ShowPrice({1, 1, 1, 1}, {1, 1, 1, 1}); }
};

DESCRIBE(GetCurrencyPurchaseButton, PopUpId)
DESCRIBE(ItemOptionView, (_actionButton, Optional))
DESCRIBE(ShopItemOptionView)
DESCRIBE(CompleteLevelOptionView)
DESCRIBE(QuestOptionView)
DESCRIBE(ConvertOptionView, _text, _purchaseButton)
DESCRIBE(GetItemSO, Options)
DESCRIBE(GetItemPopup, (_goBack, Optional), _optionsRoot, _settings)
DESCRIBE(GetCurrencyPopup, _owned, _notEnough, _getMoreWith, _getWith, _itemView,
         (_diamondShortcut, Optional), _conversionObjects)

namespace {

// Limits the flying icons, not the reward: 1000 coins send 25 icons, 10 coins send 10.
constexpr int MaximumIcons = 25;

// Null if gems can't be converted into the item, or if nothing is missing.
std::shared_ptr<CurrencyTransaction> PriceInGems(const ItemSO& item, double amountNeeded) {
    const auto* converter = GetWallet()->GetConversion(ItemNames::Diamonds, item.Id);
    // Amounts below one count as nothing missing, so 0.5 gives no price.
    if (!converter || amountNeeded < 1) return nullptr;
    return std::make_shared<CurrencyTransaction>(GetWallet()->Get(converter->InCurrency()),
                                                 converter->GetAmountIn(amountNeeded));
}

std::string WithSign(const std::string& text, const CurrencySO& currency) {
    // The sprite tag puts the currency's icon behind the text: "50" with sprite index 3 becomes
    // "50 <sprite=3>".
    return Format("{0} <sprite={1}>", text, currency.SpriteIndex);
}

std::vector<RewardData> ClaimMissing(const Ref<ItemSO>& item, double amount) {
    return GetItemService()->Reward().Claim(item, ToInt(amount), TransactionLocation::GetMore);
}

}  // namespace

void ItemOptionView::Initialize(const Ref<ItemSO>& item, double, std::function<void()> closeAction) {
    _item = item;
    // The button is described as optional because ConvertOptionView doesn't come through here;
    // views that do must have one.
    _actionButton->Clicked.Add(this, [this, closeAction = std::move(closeAction)] {
        // Closing comes first, so GoThere must not rely on the popup being open.
        closeAction();
        GoThere();
    });
}

void ShopItemOptionView::Initialize(const Ref<ItemSO>& item, double amountNeeded,
                                    std::function<void()> closeAction) {
    ItemOptionView::Initialize(item, amountNeeded, std::move(closeAction));
    // The option is hidden rather than left out, so the view exists even while the shop is locked.
    Owner()->SetActive(GetMoreService::IsShopUnlocked());
}

void ShopItemOptionView::GoThere() {
    const auto menu = GetOpenMainMenu();
    // Without an open main menu nothing more happens, though the popup has already been told to
    // close.
    if (!menu) return;
    // The tab is switched before the shop is opened and scrolled to the section named by the
    // item's id.
    menu->SimulateClickOnTab(TabId::IAPShop, false);
    if (const auto shop = menu->ScreenSystem()->Open<IAPCanvasController>()) shop->MoveToSection(_item->Id);
}

void CompleteLevelOptionView::GoThere() {
    if (const auto menu = GetOpenMainMenu()) menu->SimulateClickOnTab(TabId::Root, false);
}

void QuestOptionView::Initialize(const Ref<ItemSO>& item, double amountNeeded,
                                 std::function<void()> closeAction) {
    ItemOptionView::Initialize(item, amountNeeded, std::move(closeAction));
    const auto unlocks = GetData<UIUnlockSave>();
    // If there is no unlock record, the option counts as locked.
    Owner()->SetActive(unlocks && unlocks->IsUnlocked("MissionsUnlockDisplay"));
}

void QuestOptionView::GoThere() { PopupSystem::Current()->Request(nullptr, "QuestPopup", {}, true); }

void ConvertOptionView::Initialize(const Ref<ItemSO>& item, double amountNeeded,
                                   std::function<void()> closeAction) {
    // Leaves out the base Initialize, as this view has a purchase button instead of one that leads
    // elsewhere.
    const auto price = PriceInGems(*item, amountNeeded);
    if (!price) {
        // Removes the whole option if no price can be given, since there would be nothing to sell.
        Destroy(Owner());
        return;
    }
    // The item and amount are captured by value, because the parameters are gone by the time the
    // payment is answered. An unpaid attempt leaves the popup open.
    _purchaseButton->Initialize(price, [=](bool paid) {
        if (!paid) return;
        ClaimMissing(item, amountNeeded);
        closeAction();
    });
    _text->SetText(
        Format(Localization::GetTranslation("l_convert"), price->GetPriceText({1, 1, 1, 1}, {1, 0, 0, 1})));
}

void GetItemPopup::OnCreated() {
    Popup::OnCreated();
    if (_goBack) _goBack->Clicked.Add(this, [this] { Close(); });
}

void GetItemPopup::Initialize(const Ref<ItemSO>& item, double amountNeeded,
                              const std::vector<GetMoreOption>& options) {
    for (const GetMoreOption option : options) {
        const auto view = Instantiate(_settings->Options.at(option), _optionsRoot);
        // LeadsAway is read now, so the callback needn't hold the view. The popup itself may be
        // gone when it runs, hence the check of self.
        view->Initialize(item, amountNeeded, [self = Ref(this), leadsAway = view->LeadsAway()] {
            if (!self) return;
            // Set before Close, so that code run by the closing can already see it.
            self->_hasLedAway = leadsAway;
            self->Close();
        });
    }
}

void GetCurrencyPopup::OnCreated() {
    GetItemPopup::OnCreated();
    if (_diamondShortcut) _diamondShortcut->Clicked.Add(this, [this] { Close(); });
}

void GetCurrencyPopup::Initialize(const Ref<ItemSO>& item, double amountNeeded,
                                  const std::vector<GetMoreOption>& options) {
    GetItemPopup::Initialize(item, amountNeeded, options);
    _itemView->Initialize(item);
    // Rounded up, so a fraction is never shown as too little: 12.2 missing reads as 13.
    const std::string missing = std::to_string(ToInt64(std::ceil(amountNeeded)));
    _notEnough->SetText(
        Format(Localization::GetTranslation("l_need_more"), WithSign(missing, *item.As<CurrencySO>())));
    const auto price = PriceInGems(*item, amountNeeded);
    for (const auto& object : _conversionObjects) object->SetActive(bool(price));
    // From here on everything needs the price. Without it _inCurrency isn't set and the amount
    // owned isn't listened to, which is why ShowOwned isn't called either.
    if (!price) return;
    _inCurrency = price->Currency();
    _getMoreWith->SetText(WithSign(Localization::GetTranslation("l_get_more_with"), *_inCurrency));
    _getWith->PopUpId = Data()->Id;
    // Set before Initialize, so the format is in place when the button gets its price. The {0} is
    // added here and not expected in the translation.
    _getWith->SetFormatting(Localization::GetTranslation("l_get_with") + " {0}");
    _getWith->Initialize(price, [=, this](bool paid) {
        if (paid) Give(item, ToInt(amountNeeded));
    });
    // The callback holds a bare this, so the connection must not outlast the popup; OnClose drops
    // it.
    _change = _inCurrency->onAmountChanged().Add([this](double change) { ShowOwned(change); });
    // The event tells only of changes, so the first amount has to be shown by hand.
    ShowOwned(0);
}

void GetCurrencyPopup::ShowOwned(double) {
    // Reads the amount anew and ignores the change passed in, so the same method serves both the
    // event and the first display.
    const std::string amount = WithSign(NumberExtension::Format(_inCurrency->Amount()), *_inCurrency);
    _owned->SetText(Format(Localization::GetTranslation("l_boss_gem_amount"), amount));
}

void GetCurrencyPopup::Give(const Ref<ItemSO>& item, int amount) {
    GetWallet()->PrepareAnimate(item->Id);  // its counter waits for the icons
    const auto rewards = ClaimMissing(item, amount);
    // Taken before Close, while the button is still on screen, as the icons start from there.
    const Vec2 position = _getWith->ScreenPosition();
    Close();
    // Uses only copies of the rewards and the position, so it can run after the popup is gone.
    Tween::DelayedCall(0.1f, [=] {
        for (const RewardData& reward : rewards)
            reward.Item->Animate(std::min(ToInt(reward.Amount), MaximumIcons), position);
    }).SetRealTime();
}

// Replacing the connection with an empty one ends the listening that Initialize began.
void GetCurrencyPopup::OnClose() { _change = {}; }

}  // namespace ombrik
