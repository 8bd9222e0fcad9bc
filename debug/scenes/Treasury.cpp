/*
 * Runs the item economy on its own screens: chests that are paid for and opened, gears that are
 * grown or broken, and a deck to fill. TreasuryCards draws each list and raises Picked with an
 * index, which TreasuryGears and TreasuryDeck look up in their own vector of the same order. A
 * payment, or a pick in the deck, changes the data through the services, and Refresh then rebuilds
 * cards and offers from it. A TreasuryChest passes its content to the ChestReveal of its parent,
 * which claims the loot first and animates afterwards.
 */
#include "debug/scenes/Treasury.h"

#include <algorithm>

#include "commerce/prices/GetMoreService.h"
#include "commerce/prices/PurchaseButton.h"
#include "common/localization/Localization.h"
#include "common/names/ItemNames.h"
#include "framework/screens/MainMenuScreen.h"
#include "framework/screens/UIManager.h"
#include "framework/widgets/ScrollGrid.h"
#include "items/ItemService.h"
#include "items/NumberExtension.h"
#include "items/currencies/CurrencyService.h"
#include "items/gears/GearService.h"
#include "items/gears/GearSorting.h"
#include "items/prices/CurrencyTransactions.h"
#include "items/prices/Transactions.h"
#include "items/views/ItemView.h"
#include "items/views/RewardPopup.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/content/Assets.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/motion/Tween.h"
#include "platform/scene/SceneObject.h"
#include "platform/sound/AudioSource.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"

namespace ombrik {

DESCRIBE(TreasuryHall)
DESCRIBE(ChestReveal, _show, _rays, _chest, _opens)
DESCRIBE(TreasuryChest, (_chest, Optional), (_gift, Optional), _gems, _picture, _price, Shake)
DESCRIBE(TreasuryChests, _reveal)
DESCRIBE(TreasuryCards, _grid, _emptyPicture)
DESCRIBE(TreasuryGears, _cards, _view, _facts, _growth, _listName, _stars, _star, _emptyStar, _feed, _levelUp,
         _rankUp, _actions, _breakButton, SwitchList, Break)
DESCRIBE(TreasuryDeck, _deck, _others, _power)

namespace {

const std::string GiftEvent = "TreasuryGift";

std::string CaptionOf(const Gear& gear) { return NumberExtension::Format(gear.Power); }

}  // namespace

void TreasuryHall::OnFirstFrame() {
    // The shop is unlocked before the menu opens, so the menu never sees it locked.
    if (!GetMoreService::IsShopUnlocked()) GetData<UIUnlockSave>()->Unlock(GetMoreService::ShopUnlockID);
    UIManager::Instance()->Open<MainMenuScreen>();
}

// Rolls the content and claims it before the show starts, so an animation that is cut short costs
// the player nothing. What waits in _rewards is only what the popup still has to present.
void ChestReveal::Open(const Ref<Sprite>& closed, const Ref<Sprite>& opened, const Ref<RewardSO>& content) {
    std::vector<IReward> loot;
    for (const auto& drop : content->Roll(1)) {
        // Drawn once, so the claim and the popup speak of the same amount.
        const double amount = drop->GetDropRange().Randomize();
        loot.push_back({drop->Item->Id, amount, drop->Options, drop->Item});
        if (drop->Item.As<CurrencySO>()) GetWallet()->PrepareAnimate(drop->Item->Id);
    }
    _rewards = GetItemService()->Reward().Claim(loot, TransactionLocation::DailyChestOpen);
    _chest->SetSprite(closed);
    _show->SetActive(true);
    StartRoutine(Play(opened));
}

// The chest lands after 0.35 seconds, opens after 0.35 + 0.35 + 0.5 = 1.2, and the popup follows
// at 1.9. Each wait is at least as long as the tween before it, so that two tweens don't pull at
// the chest at once.
Routine ChestReveal::Play(Ref<Sprite> opened) {
    _rays->SetActive(false);
    const Ref<SceneObject> chest = _chest->Owner();
    const auto place = RectTransform::Of(*chest);
    // Read before the tween lifts the chest by 900, since this is where it has to land.
    const float ground = place->AnchoredY();
    Tween::AnchoredMove(place, Axis::Y, ground, 0.35f).From(ground + 900).SetEase(Ease::InQuad);
    co_await wait::Seconds(0.35);
    Tween::Scale(chest, {0.15f, -0.2f, 0}, 0.3f).AsPunch(6);
    co_await wait::Seconds(0.35);
    Tween::LocalRotate(chest, {0, 0, 7}, 0.5f).AsShake(16, 0, false);
    co_await wait::Seconds(0.5);
    _chest->SetSprite(opened);
    _rays->SetActive(true);
    _opens->Play();
    Tween::Scale(chest, {0.25f, 0.25f, 0}, 0.35f).AsPunch(5);
    co_await wait::Seconds(0.7);
    Present();
}

// Reached from the end of the animation and from OnDisabled, whichever comes first. The exchange
// empties _rewards, so the second call finds nothing and the popup appears once.
void ChestReveal::Present() {
    if (_rewards.empty()) return;
    // Holds the show itself instead of this object, because the popup can outlive the scene of the
    // chest.
    RewardPopup::Present(std::exchange(_rewards, {})).OnClose([show = _show](RewardPopup&) {
        if (show) show->SetActive(false);
    });
}

void ChestReveal::OnDisabled() {
    // Leaving in the middle of the animation still presents the loot that was already claimed.
    Present();
    _show->SetActive(false);
}

void TreasuryChest::OnFirstFrame() {
    // The gift is given once: any saved value for its event means that it was taken, and the chest
    // hides before it gets a price.
    if (_gift && !GetData<CurrencySave>()->GetCurrencyRewardEvent(GiftEvent).empty()) {
        Owner()->SetActive(false);
        return;
    }
    _picture->SetSprite(_chest->Icon);
    Ref<RewardSO> content = _gift;
    if (!content) {
        static constexpr int level = 20;
        const auto table = CSVChestProvider::Load();
        // The Chest is kept in a member because the content comes out of it and is used later,
        // when the player pays. Its drops are those of the fixed level above.
        _content = std::make_unique<Chest>(_chest, table.at(_chest->Id).ToDrops(level));
        content = _content->Content();
    }
    GetItemService()->Reward().CheckClaim(content);
    // A gift is free, and any other chest costs _gems diamonds.
    std::shared_ptr<ITransaction> price = std::make_shared<FreeTransaction>();
    if (!_gift) price = std::make_shared<CurrencyTransaction>(GetWallet()->Get(ItemNames::Diamonds), _gems);
    _price->Initialize(
        price,
        [this, content](bool paid) {
            if (!paid) return;
            // The gift is marked as taken before its content is handed out, so it can't be opened
            // a second time after a restart in between.
            if (_gift) GetData<CurrencySave>()->SetCurrencyRewardEvent(GiftEvent, "taken");
            Owner()->GetComponentInParent<TreasuryChests>()->Reveal().Open(_chest->Icon, _chest->OpenedState,
                                                                           content);
            if (_gift) Owner()->SetActive(false);
        },
        TransactionLocation::DailyChestOpen);
}

void TreasuryChest::Shake() {
    // Finishes a shake that is still running, so that quick taps don't start the next one from a
    // tilted picture.
    Tween::CompleteAll(_picture->Owner());
    Tween::LocalRotate(_picture->Owner(), {0, 0, 9}, 0.4f).AsShake(14, 0);
}

void TreasuryCards::Show(std::vector<Card> cards) {
    // Replaced before the grid is touched, since Fill reads from _cards whenever the grid asks for
    // a view.
    _cards = std::move(cards);
    const int size = static_cast<int>(_cards.size());
    // The first call sets up the grid with its two callbacks. Later ones only change the size and
    // rebuild, and the same callbacks then read the new cards.
    if (std::exchange(_isFilled, true)) {
        _grid->SetSize(size);
        _grid->Rebuild();
        return;
    }
    const auto card = Assets::Load<ItemView>("treasury/Card");
    _grid->Initialize<ItemView>(
        size, [card](Ref<SceneObject> parent) { return Instantiate(card, parent); },
        [this](ItemView& view, int index) { Fill(view, index); });
}

void TreasuryCards::Fill(ItemView& view, int index) {
    const Card& card = _cards.at(static_cast<std::size_t>(index));
    // Passes on the index and not the item, so a listener has to keep its own list in the order of
    // the cards it gave to Show.
    const auto pick = [this, index](ItemView&) { Picked.Raise(index); };
    // An empty slot of the deck has no item: it skips Initialize and gets the empty picture, the
    // plain background and no name.
    if (card.Item) {
        view.Initialize(card.Item, card.Rarity, card.Item->Icon, pick);
        view.SetName(card.Caption);
    }
    view.SetIcon(card.Item ? card.Item->Icon : _emptyPicture);
    view.SetBackground(card.Rarity ? card.Rarity->CardBg : Assets::Load<Sprite>("ui/Slot"));
    if (!card.Item) view.SetName("");
}

void TreasuryGears::OnCreated() {
    _cards->Picked.Add(this, &TreasuryGears::Pick);
    _items = GetItemService()->Settings()->Items;
}

void TreasuryGears::SwitchList() {
    _showsItems = !_showsItems;
    Refresh();
}

void TreasuryGears::Refresh() {
    _listName->SetText(Localization::GetTranslation(_showsItems ? "l_show_gears" : "l_show_catalogue"));
    std::vector<TreasuryCards::Card> cards;
    if (_showsItems) {
        for (const auto& item : _items) cards.push_back({item, item->Rarity, item->Name()});
    } else {
        const auto& inventory = GetGearService()->Inventory();
        _gears = inventory.Datas();
        // Sorted before the cards are built, because Pick uses the index of a card in _gears.
        GearSorting::SortDeckScreen(_gears, SortBehaviour::Power, true);
        // A selection that the inventory no longer holds falls back to the first gear of the
        // sorted list, or to null if there are no gears.
        if (inventory.IndexOf(_selected) < 0) _selected = _gears.empty() ? nullptr : _gears.front();
        for (const auto& gear : _gears) cards.push_back({gear->Settings(), gear->Rarity(), CaptionOf(*gear)});
    }
    _cards->Show(std::move(cards));
    if (_showsItems)
        ShowItem(_items.front());
    else
        ShowGear();
}

void TreasuryGears::Pick(int index) {
    if (_showsItems) {
        ShowItem(_items.at(static_cast<std::size_t>(index)));
    } else {
        _selected = _gears.at(static_cast<std::size_t>(index));
        ShowGear();
    }
}

void TreasuryGears::ShowItem(const Ref<ItemSO>& item) {
    // The catalogue shows items that the player may not own, so the actions and stars of a gear
    // are hidden. ShowGear turns them on again.
    _actions->SetActive(false);
    for (const auto& star : _stars) star->Owner()->SetActive(false);
    _view->Initialize(item);
    _facts->SetText(NameOf(item->Id) + "\n" + NameOf(item->Type()));
    const auto gear = item.As<ScriptableGear>();
    _growth->SetText(gear ? gear->Lore() : "");
}

void TreasuryGears::ShowGear() {
    // Without gears the actions disappear, and the rest of the method, which needs a selection, is
    // skipped.
    _actions->SetActive(bool(_selected));
    if (!_selected) return;
    const GearUpgradeSystem& upgrades = GetGearService()->UpgradeSystem();
    _view->Initialize(*_selected);
    _facts->SetText(Format(Localization::GetTranslation("l_gear_growth"),
                           NumberExtension::Format(_selected->Power), _selected->Level(),
                           upgrades.GetMaxLevel(*_selected)));
    for (int i = 0; i < std::ssize(_stars); ++i) {
        // With a highest rank of 5 and a rank of 2, five stars are visible and the first two are
        // filled.
        _stars[i]->Owner()->SetActive(i < upgrades.GetMaxRank(*_selected));
        _stars[i]->SetSprite(i < _selected->Rank() ? _star : _emptyStar);
    }
    // Ranking up goes before levelling: while its conditions are met, the level and feed buttons
    // stay hidden. The preview then shows the next rank at level 1, otherwise the same rank one
    // level higher.
    const bool ranksUp = upgrades.HasRankUpConditions(*_selected);
    _growth->SetText(ranksUp                           ? Growth(_selected->Rank() + 1, 1)
                     : upgrades.CanLevelUp(*_selected) ? Growth(_selected->Rank(), _selected->Level() + 1)
                                                       : Localization::GetTranslation("l_fully_grown"));
    _rankUp->Owner()->SetActive(ranksUp);
    _levelUp->Owner()->SetActive(!ranksUp && upgrades.CanLevelUp(*_selected));
    // Follows the level button for now. OfferFood hides it again if there is nothing to feed.
    _feed->Owner()->SetActive(_levelUp->Owner()->IsActive());
    _breakButton->SetActive(!_selected->IsEquipped);
    if (ranksUp) OfferRank();
    if (_levelUp->Owner()->IsActive()) {
        OfferLevel();
        OfferFood();
    }
}

std::string TreasuryGears::Growth(int rank, int level) const {
    // Works on a copy, so that a preview doesn't change the gear that the player owns.
    const auto after = _selected->Data->Copy();
    after->Rank = rank;
    after->Level = level;
    const double power = GetGearService()->UpgradeSystem().GetPower(*after, _selected->Rarity());
    return Format("{0} → {1}", NumberExtension::Format(_selected->Power, 2),
                  NumberExtension::Format(power, 2));
}

void TreasuryGears::OfferLevel() {
    _levelUp->Initialize(GetGearService()->UpgradeSystem().GetLevelupTransaction(*_selected, 1),
                         [this, gear = _selected](bool paid) {
                             if (!paid) return;
                             GetGearService()->UpgradeSystem().LevelUpGear(*gear, 1);
                             Refresh();
                         });
}

void TreasuryGears::OfferRank() {
    _rankUp->Initialize(GetGearService()->UpgradeSystem().GetRankupTransaction(*_selected),
                        [this, gear = _selected](bool paid) {
                            if (!paid) return;
                            GetGearService()->UpgradeSystem().RankUpGear(*gear);
                            Refresh();
                        });
}

// Selects the cheapest gears, dummies first, that are enough for the next level.
void TreasuryGears::OfferFood() {
    const GearUpgradeSystem& upgrades = GetGearService()->UpgradeSystem();
    auto all = upgrades.GetFeedableGear();
    // A gear can't be fed to itself.
    std::erase(all, _selected);
    std::ranges::sort(all, {}, [&](const auto& gear) {
        // False sorts before true, so a dummy worth 50 comes before a real gear worth 10. Within
        // each group the smallest worth comes first.
        return std::pair(!gear->IsDummy(), upgrades.GetSacrificeExp(*_selected, *gear));
    });
    std::vector<std::shared_ptr<Gear>> food;
    double experience = 0;
    for (const auto& gear : all) {
        // Checked before each gear is added: with 30 of 100 experience and gears worth 20, 30, 40
        // and 60, the sum goes 50, 80, 120, and the fourth is spared. If all of them together fall
        // short, all are offered.
        if (_selected->Exp() + experience >= upgrades.GetExpToLevelUp(*_selected)) break;
        experience += upgrades.GetSacrificeExp(*_selected, *gear);
        food.push_back(gear);
    }
    _feed->Owner()->SetActive(!food.empty());
    if (food.empty()) return;
    _feed->SetHeaderText(Format(Localization::GetTranslation("l_feed"), std::ssize(food)));
    // The price depends on the experience of exactly these gears, so the handler keeps the same
    // list and feeds no others.
    _feed->Initialize(upgrades.GetLevelupTransaction(*_selected, experience),
                      [this, gear = _selected, food](bool paid) {
                          if (!paid) return;
                          GetGearService()->UpgradeSystem().FeedGear(gear, food);
                          Refresh();
                      });
}

void TreasuryGears::Break() {
    if (!_selected) return;
    const auto rewards =
        GetGearService()->UpgradeSystem().Break(_selected, TransactionLocation::BreakingCard);
    // The rewards start their flight from the place of the card that was broken. Refresh comes
    // last and chooses what is shown next.
    const Vec3 from = _view->Owner()->Position();
    for (const RewardData& reward : rewards) reward.Item->Animate(ToInt(reward.Amount), {from.X, from.Y});
    Refresh();
}

void TreasuryDeck::OnCreated() {
    // The position of a card in the deck is its slot number. Both handlers only tell the service,
    // and Refresh moves the cards between the two lists.
    _deck->Picked.Add(this, [this](int slot) {
        GetGearService()->Deckbuilding().Unequip(slot);
        Refresh();
    });
    _others->Picked.Add(this, [this](int index) {
        GetGearService()->Deckbuilding().Equip(_gears.at(static_cast<std::size_t>(index)));
        Refresh();
    });
}

void TreasuryDeck::Refresh() {
    const GearService& service = *GetGearService();
    std::vector<TreasuryCards::Card> deck, others;
    for (const auto& slot : *service.Deckbuilding().CurrentDeck()) {
        const auto& gear = slot.Content();
        if (gear)
            deck.push_back({gear->Settings(), gear->Rarity(), CaptionOf(*gear)});
        else
            deck.emplace_back();
    }
    _gears = service.Unequipped();
    // Dummies aren't offered for the deck. They are removed before the cards are built, since a
    // pick in the lower list is an index into _gears.
    std::erase_if(_gears, [](const auto& gear) { return gear->IsDummy(); });
    GearSorting::SortDeckScreen(_gears, SortBehaviour::Power, true);
    for (const auto& gear : _gears) others.push_back({gear->Settings(), gear->Rarity(), CaptionOf(*gear)});
    _deck->Show(std::move(deck));
    _others->Show(std::move(others));
    _power->SetText(Format(Localization::GetTranslation("l_deck_power"),
                           NumberExtension::Format(service.GetTotalPower())));
}

}  // namespace ombrik
