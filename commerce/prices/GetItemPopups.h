#pragma once

#include <functional>
#include <vector>

#include "framework/popups/Popup.h"
#include "items/currencies/CurrencySO.h"
#include "platform/data/OrderedMap.h"

namespace ombrik {

class Button;
class GetCurrencyPurchaseButton;
class ItemView;
class PurchaseButton;
class Text;

// A way to get more of something, in a popup that lists them.
class ItemOptionView : public Component {
    DESCRIBED_CLASS(ItemOptionView, Component)

public:
    virtual void Initialize(const Ref<ItemSO>& item, double amountNeeded, std::function<void()> closeAction);
    virtual bool LeadsAway() const { return true; }

protected:
    virtual void GoThere() {}
    Ref<ItemSO> _item;

private:
    Ref<Button> _actionButton;
};

// Leads to the shop. Only shown if that is unlocked.
class ShopItemOptionView : public ItemOptionView {
    DESCRIBED_CLASS(ShopItemOptionView, ItemOptionView)

public:
    void Initialize(const Ref<ItemSO>& item, double amountNeeded, std::function<void()> closeAction) override;

protected:
    void GoThere() override;
};

class CompleteLevelOptionView : public ItemOptionView {
    DESCRIBED_CLASS(CompleteLevelOptionView, ItemOptionView)

protected:
    void GoThere() override;
};

// Leads to the quests. Only shown once they are unlocked.
class QuestOptionView : public ItemOptionView {
    DESCRIBED_CLASS(QuestOptionView, ItemOptionView)

public:
    void Initialize(const Ref<ItemSO>& item, double amountNeeded, std::function<void()> closeAction) override;

protected:
    void GoThere() override;
};

// Buys the missing amount for gems on the spot. Removes itself if gems can't buy that item, or if nothing is missing.
class ConvertOptionView : public ItemOptionView {
    DESCRIBED_CLASS(ConvertOptionView, ItemOptionView)

public:
    void Initialize(const Ref<ItemSO>& item, double amountNeeded, std::function<void()> closeAction) override;
    bool LeadsAway() const override { return false; }

private:
    Ref<Text> _text;
    Ref<PurchaseButton> _purchaseButton;
};

// The template of the view for each way.
class GetItemSO : public Asset {
    DESCRIBED_CLASS(GetItemSO, Asset)

public:
    OrderedMap<GetMoreOption, Ref<ItemOptionView>> Options;
};

class GetItemPopup : public Popup {
    DESCRIBED_CLASS(GetItemPopup, Popup)

public:
    virtual void Initialize(const Ref<ItemSO>& item, double amountNeeded,
                            const std::vector<GetMoreOption>& options);
    bool HasLedAway() const { return _hasLedAway; }  // the player has closed it to get the item elsewhere
    void OnCreated() override;

private:
    Ref<Button> _goBack;  // may be null
    Ref<SceneObject> _optionsRoot;
    Ref<GetItemSO> _settings;
    bool _hasLedAway = false;
};

// Says how much of a currency is missing, and sells the missing amount for gems if that is possible.
class GetCurrencyPopup : public GetItemPopup {
    DESCRIBED_CLASS(GetCurrencyPopup, GetItemPopup)

public:
    void Initialize(const Ref<ItemSO>& item, double amountNeeded,
                    const std::vector<GetMoreOption>& options) override;
    void OnCreated() override;

protected:
    void OnClose() override;

private:
    void ShowOwned(double change);
    void Give(const Ref<ItemSO>& item, int amount);

    Ref<Text> _owned, _notEnough, _getMoreWith;
    Ref<GetCurrencyPurchaseButton> _getWith;
    Ref<ItemView> _itemView;
    Ref<Button> _diamondShortcut;  // may be null
    std::vector<Ref<SceneObject>> _conversionObjects;
    Ref<CurrencySO> _inCurrency;
    ScopedConnection _change;
};

}  // namespace ombrik
