#pragma once

#include <optional>

#include "common/names/ItemNames.h"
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
    void CollectGold(int gold) const;  // into the purse of the run

private:
    Ref<Text> _text;
    std::string _suffix;
};

class ExtraGearView : public Component {
    DESCRIBED_CLASS(ExtraGearView, Component)

public:
    void Initialize(ItemNames gear);
    void CollectGear() const;  // onto a free peg of the board

private:
    Ref<Image> _backGround;
    Ref<Text> _text;
    ItemNames _toCollect = ItemNames::UNDEFINED;
};

// What comes with a purchase in the middle of a run: gold, a gear, or both. A gear needs a free peg.
class TransactionButtonExtraRewardPanel : public Component {
    DESCRIBED_CLASS(TransactionButtonExtraRewardPanel, Component)

public:
    // Once the button is paid they are given, and the panel hides.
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
