#pragma once

#include <optional>

#include "common/names/ItemId.h"
#include "platform/core/Event.h"
#include "platform/scene/Component.h"

namespace ombrik {

class CurrencyTransactionButton;
class Image;
class Text;

class ExtraGoldView : public Component {
    DESCRIBED_CLASS(ExtraGoldView, Component)

public:
    void Initialize(int gold);
    void CollectGold(int gold) const;  // adds it to the run's coins

private:
    Ref<Text> _text;
    std::string _suffix;
};

class ExtraGearView : public Component {
    DESCRIBED_CLASS(ExtraGearView, Component)

public:
    void Initialize(ItemNames gear);
    void CollectGear() const;  // puts it onto a free peg

private:
    Ref<Image> _backGround;
    Ref<Text> _text;
    ItemNames _toCollect = NoItem;
};

// Extra rewards for a purchase during a run: coins, a gear, or both. The gear needs a free peg.
class TransactionButtonExtraRewardPanel : public Component {
    DESCRIBED_CLASS(TransactionButtonExtraRewardPanel, Component)

public:
    // When the button has been paid, the extras are given and the panel is hidden.
    void Initialize(int gold, std::optional<ItemNames> extraGear);
    void Show();
    void Hide();

private:
    void OnTransactionCompleted(bool paid);

    Ref<SceneObject> _extraRewardPanel;
    Ref<CurrencyTransactionButton> _currencyTransactionButton;
    Ref<SceneObject> _container;
    Ref<ExtraGoldView> _extraGoldPrefab;
    Ref<SceneObject> _separationPrefab;
    Ref<ExtraGearView> _extraGearPrefab;

    int _gold = 0;
    Ref<ExtraGoldView> _extraGoldView;
    Ref<ExtraGearView> _extraGearView;
    ScopedConnection _completion;
};

}  // namespace ombrik
