#pragma once

#include <algorithm>
#include <memory>
#include <vector>

#include "platform/core/Event.h"

namespace ombrik {

// The owned items of one kind, in order. Saves refer to items by their index, so a removal changes the index
// of all later ones. If a listener fails, the item is added or removed all the same.
template <class T>
class Inventory {
public:
    using Pointer = std::shared_ptr<T>;

    Event<int, Pointer> onAdd;     // with its index
    Event<int, Pointer> onRemove;  // with its former index

    const std::vector<Pointer>& Datas() const { return _datas; }
    const Pointer& operator[](int index) const { return _datas.at(static_cast<std::size_t>(index)); }
    int Count() const { return static_cast<int>(_datas.size()); }
    auto begin() const { return _datas.begin(); }
    auto end() const { return _datas.end(); }
    int IndexOf(const Pointer& item) const {  // -1 when it isn't there
        if (!item) return -1;
        const auto found = std::ranges::find_if(_datas, [&](const Pointer& each) { return *each == *item; });
        return found == _datas.end() ? -1 : static_cast<int>(found - _datas.begin());
    }

    // Replaces all items. Listeners stay connected, but aren't told.
    void Fill(std::vector<Pointer> datas) { _datas = std::move(datas); }
    void Add(const Pointer& item) {
        _datas.push_back(item);
        onAdd.RaiseGuarded("Inventory.onAdd", Count() - 1, item);
    }
    void Insert(int index, const Pointer& item) { _datas.insert(_datas.begin() + index, item); }
    void Remove(const Pointer& item) { Remove(std::vector{item}); }
    // Begins with the last one, so that each index is right when listeners get it.
    void Remove(const std::vector<Pointer>& items) {
        std::vector<int> places;
        for (const Pointer& item : items) {
            if (const int place = IndexOf(item); place >= 0) places.push_back(place);
        }
        std::ranges::sort(places, std::greater());
        places.erase(std::unique(places.begin(), places.end()), places.end());
        for (const int place : places) {
            const Pointer item = _datas[place];
            _datas.erase(_datas.begin() + place);
            onRemove.RaiseGuarded("Inventory.onRemove", place, item);
        }
    }

private:
    std::vector<Pointer> _datas;
};

template <class T>
class IInventoryHolder {
public:
    virtual ~IInventoryHolder() = default;
    virtual ombrik::Inventory<T>& Inventory() = 0;
};

}  // namespace ombrik
