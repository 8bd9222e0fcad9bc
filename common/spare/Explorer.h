#pragma once

#include <concepts>
#include <vector>

#include "platform/core/Event.h"

namespace ombrik {

// The model behind a view for browsing: items, which of them are selected, and an event for each change.
template <class T>
class Explorer {
public:
    std::vector<T> Items;
    std::vector<int> Selection;  // indexes; filling and clearing leave them as they are

    Event<> CollectionChanged;
    Event<const T&> ItemAdded;
    Event<int> ItemRemoved;  // the index that it had
    Event<const std::vector<int>&> ContextClicked;
    Event<const std::vector<int>&> SelectionChanged;

    const T& operator[](int index) const { return Items.at(index); }
    // Replaces an item without an event. Here and in Insert, a null item is ignored.
    void Set(int index, T item) {
        if (!IsNull(item)) Items.at(index) = std::move(item);
    }

    // Without items this is the same as Clear: there is no event.
    void Fill(std::vector<T> items) {
        Items = std::move(items);
        if (!Items.empty()) CollectionChanged.Raise();
    }
    void Clear() { Items.clear(); }

    // Appends when there is no item at that index.
    void Insert(int index, T item) {
        if (IsNull(item)) return;
        if (index < 0 || index > std::ssize(Items)) index = std::ssize(Items);
        Items.insert(Items.begin() + index, item);
        ItemAdded.Raise(item);
    }
    // The selection stays with its items.
    void RemoveAt(int index) {
        Items.at(index);
        Items.erase(Items.begin() + index);
        std::erase(Selection, index);
        for (int& selected : Selection) {
            if (selected > index) --selected;
        }
        ItemRemoved.Raise(index);
    }

    void Select(std::vector<int> indexes) {
        Selection = std::move(indexes);
        SelectionChanged.Raise(Selection);
    }
    void ContextClick(const std::vector<int>& indexes) { ContextClicked.Raise(indexes); }

private:
    static bool IsNull(const T& item) {
        if constexpr (requires {
                          { item == nullptr } -> std::convertible_to<bool>;
                      })
            return item == nullptr;
        else
            return false;
    }
};

}  // namespace ombrik
