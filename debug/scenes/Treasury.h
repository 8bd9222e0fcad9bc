#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "framework/screens/Screen.h"
#include "items/gears/Gear.h"
#include "items/rewards/Chest.h"

namespace ombrik {

class AudioSource;
class Button;
class Image;
class ItemView;
class PurchaseButton;
class ScrollGrid;
class Text;

// `./play --scene Treasury`: what the player owns, and everything that he can do with it. Its pages are the
// game's own shop, chests, gears and the deck.
class TreasuryHall : public Component {
    DESCRIBED_CLASS(TreasuryHall, Component)

public:
    void OnFirstFrame() override;
};

// Opens a chest: it falls, trembles and bursts open. The player owns its contents before the animation begins.
class ChestReveal : public Component {
    DESCRIBED_CLASS(ChestReveal, Component)

public:
    void Open(const Ref<Sprite>& closed, const Ref<Sprite>& opened, const Ref<RewardSO>& content);

    void OnDisabled() override;

private:
    Routine Play(Ref<Sprite> opened);
    void Present();

    Ref<SceneObject> _show, _rays;
    Ref<Image> _chest;
    Ref<AudioSource> _opens;
    std::vector<RewardData> _rewards;  // to be shown after the animation
};

// A chest for sale, or a gift that comes once.
class TreasuryChest : public Component {
    DESCRIBED_CLASS(TreasuryChest, Component)

public:
    void Shake();
    void OnFirstFrame() override;

private:
    Ref<ChestSO> _chest;
    Ref<RewardSO> _gift;  // if null, it uses its table of chests
    double _gems = 0;
    Ref<Image> _picture;
    Ref<PurchaseButton> _price;
    std::unique_ptr<Chest> _content;
};

class TreasuryChests : public Screen {
    DESCRIBED_CLASS(TreasuryChests, Screen)

public:
    ChestReveal& Reveal() const { return *_reveal; }

private:
    Ref<ChestReveal> _reveal;
};

// A grid of cards to tap.
class TreasuryCards : public Component {
    DESCRIBED_CLASS(TreasuryCards, Component)

public:
    struct Card {
        Ref<ItemSO> Item;  // null for an empty place
        Ref<RaritySO> Rarity;
        std::string Caption;
    };
    void Show(std::vector<Card> cards);
    Event<int> Picked;

private:
    void Fill(ItemView& view, int index);

    Ref<ScrollGrid> _grid;
    Ref<Sprite> _emptyPicture;
    std::vector<Card> _cards;
    bool _isFilled = false;
};

// Feeds, upgrades, ranks up and breaks gears. A second list shows all gears of the game.
class TreasuryGears : public Screen {
    DESCRIBED_CLASS(TreasuryGears, Screen)

public:
    void SwitchList();
    void Break();

    void OnCreated() override;
    void OnEnabled() override { Refresh(); }

private:
    void Pick(int index);
    void Refresh();
    void ShowGear();
    void ShowItem(const Ref<ItemSO>& item);
    void OfferFood();
    void OfferLevel();
    void OfferRank();
    std::string Growth(int rank, int level) const;

    Ref<TreasuryCards> _cards;
    Ref<ItemView> _view;
    Ref<Text> _facts, _growth, _listName;
    std::vector<Ref<Image>> _stars;
    Ref<Sprite> _star, _emptyStar;
    Ref<PurchaseButton> _feed, _levelUp, _rankUp;
    Ref<SceneObject> _actions, _breakButton;

    std::vector<std::shared_ptr<Gear>> _gears;
    std::vector<Ref<ItemSO>> _items;
    std::shared_ptr<Gear> _selected;
    bool _showsItems = false;
};

// Taps move gears into the deck and out of it.
class TreasuryDeck : public Screen {
    DESCRIBED_CLASS(TreasuryDeck, Screen)

public:
    void OnCreated() override;
    void OnEnabled() override { Refresh(); }

private:
    void Refresh();

    Ref<TreasuryCards> _deck, _others;
    Ref<Text> _power;
    std::vector<std::shared_ptr<Gear>> _gears;
};

}  // namespace ombrik
