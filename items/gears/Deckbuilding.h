#pragma once

#include <functional>
#include <string>
#include <vector>

#include "items/Item.h"
#include "items/gears/Inventory.h"
#include "persistence/records/ItemSaves.h"

namespace ombrik {

// What can be put into a deck.
class IEquipable {
public:
    virtual ~IEquipable() = default;
    bool IsEquipped = false;  // in the current deck
};

// A place of a deck.
template <class T>
class Slot {
public:
    const std::shared_ptr<T>& Content() const { return _content; }
    bool IsEmpty() const { return !_content; }
    bool IsLocked() const { return _isLocked; }
    bool IsFree() const { return !_content && !_isLocked; }
    void SetContent(std::shared_ptr<T> content) { _content = std::move(content); }
    void SetLocked() {
        _content = nullptr;
        _isLocked = true;
    }
    void SetUnlocked() { _isLocked = false; }

private:
    std::shared_ptr<T> _content;
    bool _isLocked = false;
};

// A row of slots. It marks the items in it as equipped; only Deckbuilding saves them.
template <class T>
class Deck {
public:
    using Pointer = std::shared_ptr<T>;

    explicit Deck(int slotCount = 0) : Slots(static_cast<std::size_t>(slotCount)) {}

    int Count() const { return static_cast<int>(Slots.size()); }
    bool Has(int slot) const { return slot >= 0 && slot < Count(); }
    Slot<T>& operator[](int slot) { return Slots.at(static_cast<std::size_t>(slot)); }
    const Slot<T>& operator[](int slot) const { return Slots.at(static_cast<std::size_t>(slot)); }
    auto begin() const { return Slots.begin(); }
    auto end() const { return Slots.end(); }

    // Returns the slot, or -1.
    int Equip(const Pointer& item, int slot) {
        if (!item || !Has(slot)) return -1;
        Unequip(slot);
        item->IsEquipped = true;
        Slots[slot].SetContent(item);
        return slot;
    }
    int Equip(const Pointer& item) { return Equip(item, GetEmptySlotIndex()); }
    Pointer Unequip(int slot) {
        if (!Has(slot)) return nullptr;
        const Pointer content = Slots[slot].Content();
        if (content) content->IsEquipped = false;
        Slots[slot].SetContent(nullptr);
        return content;
    }

    int IndexOf(const Pointer& item) const {
        return Find([&](const Slot<T>& slot) { return item && !slot.IsEmpty() && *slot.Content() == *item; });
    }
    template <class Test>
    int Find(Test test) const {
        const auto found = std::ranges::find_if(Slots, test);
        return found == Slots.end() ? -1 : static_cast<int>(found - Slots.begin());
    }
    int GetEmptySlotIndex() const { return Find(&Slot<T>::IsFree); }
    bool HasEmptySlot() const { return GetEmptySlotIndex() >= 0; }
    int GetEmptySlotAmount() const {
        return static_cast<int>(std::ranges::count_if(Slots, &Slot<T>::IsFree));
    }
    std::vector<Pointer> GetDeck() const {
        std::vector<Pointer> contents;
        for (const Slot<T>& slot : Slots) {
            if (!slot.IsEmpty()) contents.push_back(slot.Content());
        }
        return contents;
    }

    void Activate() { Mark(true); }
    void Deactivate() { Mark(false); }

    std::vector<Slot<T>> Slots;

private:
    void Mark(bool isEquipped) {
        for (const Pointer& content : GetDeck()) content->IsEquipped = isEquipped;
    }
};

// Several decks over one inventory, one of which is in use. Each slot is saved as a place in the inventory; what leaves
// the inventory leaves all decks.
template <class T>
class Deckbuilding {
public:
    using Pointer = std::shared_ptr<T>;

    // Without `getNbSlotsUnlocked` all slots are open.
    explicit Deckbuilding(int equipableAmount, std::function<int()> getNbSlotsUnlocked = nullptr)
        : EquipableAmount(equipableAmount), _getNbSlotsUnlocked(std::move(getNbSlotsUnlocked)) {}
    virtual ~Deckbuilding() = default;

    // Loads the saved decks, which replace the earlier ones. Listeners stay connected.
    void Initialize() {
        _decks.clear();
        _current = 0;
        if (SaveSystem().Decks.empty()) AddDeck();
        for (std::size_t i = _decks.size(); i < SaveSystem().Decks.size(); ++i) {
            const std::vector<int>& saved = SaveSystem().Decks[i]->Slots;
            Deck<T>& deck = _decks.emplace_back(static_cast<int>(saved.size()));
            for (int slot = 0; slot < deck.Count(); ++slot) {
                if (saved[slot] >= 0 && saved[slot] < Items().Count())
                    deck[slot].SetContent(Items()[saved[slot]]);
            }
        }
        CurrentDeck()->Activate();
        if (!std::exchange(_isListening, true)) {
            _removal = Items().onRemove.Add([this](int place, const Pointer&) { OnRemoved(place); });
        }
    }

    void AddNewDeck() {
        AddDeck();
        SaveSystem().Save();
    }
    // The index after the last deck makes a new one.
    void ChangeDeck(int index) {
        if (index < 0 || index == _current || index > DeckAmount()) return;
        if (index == DeckAmount()) AddNewDeck();
        if (CurrentDeck()) CurrentDeck()->Deactivate();
        _current = index;
        CurrentDeck()->Activate();
        RefreshLockedSlots();
        onReloadEquiped.Raise();
    }
    void RefreshLockedSlots() {
        Deck<T>* deck = CurrentDeck();
        const int unlocked = _getNbSlotsUnlocked ? _getNbSlotsUnlocked() : EquipableAmount;
        for (int slot = 0; deck && slot < deck->Count(); ++slot) {
            if (slot < unlocked) {
                (*deck)[slot].SetUnlocked();
                continue;
            }
            if (!(*deck)[slot].IsEmpty()) Unequip(slot);
            (*deck)[slot].SetLocked();
        }
    }

    // Puts the item into the first free slot. Does nothing if there is none, or if the item is in the deck already.
    void Equip(const Pointer& item) {
        if (!CurrentDeck() || Items().IndexOf(item) < 0 || FindEquipedIndex(item) >= 0) return;
        if (const int slot = CurrentDeck()->Equip(item); slot >= 0) onEquip.Raise(Store(item, slot));
    }
    Pointer Unequip(int slot) {
        if (!CurrentDeck() || !CurrentDeck()->Has(slot)) return nullptr;
        const Pointer content = CurrentDeck()->Unequip(slot);
        Store(nullptr, slot);
        onUnequip.Raise({Items().IndexOf(content), slot});
        return content;
    }
    void Unequip(const Pointer& item) { Unequip(FindEquipedIndex(item)); }
    // Puts the item into that slot, in place of what lies there. Its old slot is emptied.
    void Swap(const Pointer& item, int slot) {
        if (!item || !CurrentDeck() || !CurrentDeck()->Has(slot)) return;
        if (const int old = FindEquipedIndex(item); old >= 0 && old != slot) Unequip(old);
        const Pointer replaced = CurrentDeck()->Unequip(slot);
        CurrentDeck()->Equip(item, slot);
        const EquipEvent equipped = Store(item, slot);
        onSwap.Raise({Items().IndexOf(replaced), slot}, equipped);
    }

    int FindEquipedIndex(const Pointer& item) const {
        return CurrentDeck() ? CurrentDeck()->IndexOf(item) : -1;
    }
    int FindEquipedIndexById(ItemNames id) const {
        if (!CurrentDeck()) return -1;
        return CurrentDeck()->Find(
            [&](const Slot<T>& slot) { return !slot.IsEmpty() && slot.Content()->Id() == id; });
    }
    bool HasFreeSlot() const { return CurrentDeck() && CurrentDeck()->HasEmptySlot(); }
    int GetEmptySlotAmount() const { return CurrentDeck() ? CurrentDeck()->GetEmptySlotAmount() : 0; }
    bool CurrentDeckIsFull() const { return !HasFreeSlot(); }

    // Null before the decks are loaded.
    Deck<T>* CurrentDeck() { return _current < DeckAmount() ? &_decks[_current] : nullptr; }
    const Deck<T>* CurrentDeck() const { return const_cast<Deckbuilding*>(this)->CurrentDeck(); }
    int CurrentDeckIndex() const { return _current; }
    int DeckAmount() const { return static_cast<int>(_decks.size()); }
    const std::vector<Deck<T>>& Decks() const { return _decks; }

    int EquipableAmount;  // slots of a new deck
    Event<EquipEvent> onEquip;
    Event<EquipEvent> onUnequip;
    Event<EquipEvent, EquipEvent> onSwap;  // the item that left the slot, the one that came
    Event<> onReloadEquiped;

protected:
    virtual IInventoryHolder<T>& InventoryHolder() const = 0;
    virtual GearData& SaveSystem() const = 0;

private:
    Inventory<T>& Items() const { return InventoryHolder().Inventory(); }
    void AddDeck() {
        SaveSystem().AddDeck()->Initialize(EquipableAmount);
        _decks.emplace_back(EquipableAmount);
    }
    EquipEvent Store(const Pointer& item, int slot) {
        const EquipEvent event{Items().IndexOf(item), slot};
        SaveSystem().Decks.at(_current)->Set(slot, event.Source);
        SaveSystem().Save();
        return event;
    }
    void OnRemoved(int removed) {
        for (int i = 0; i < DeckAmount(); ++i) {
            DeckData& saved = *SaveSystem().Decks.at(i);
            for (int slot = 0; slot < _decks[i].Count(); ++slot) {
                if (saved.Get(slot) == removed) {
                    saved.Set(slot, -1);
                    _decks[i].Unequip(slot);
                } else if (saved.Get(slot) > removed) {
                    saved.Set(slot, saved.Get(slot) - 1);
                }
            }
        }
        SaveSystem().Save();
    }

    std::vector<Deck<T>> _decks;
    std::function<int()> _getNbSlotsUnlocked;
    int _current = 0;
    bool _isListening = false;
    ScopedConnection _removal;
};

}  // namespace ombrik
