/*
 * Keeps the entries in a linked list, which gives the order, and a hash set of iterators into that
 * list, which finds them. A key is stored once, in the list; the set hashes and compares its
 * iterators through the keys they point at, and takes a bare KeyView as well. Both have to hold
 * the same entries: a new one goes into the list first and then the index, and an erased one
 * leaves the index first. Copying rebuilds the index, while moving and swapping carry both parts
 * over.
 */
#pragma once

#include <initializer_list>
#include <list>
#include <string>
#include <string_view>
#include <type_traits>
#include <unordered_set>
#include <utility>

#include "platform/core/Error.h"

namespace ombrik {

// A map that is walked through in the order in which its keys were added, and finds them by hash. Its
// operations are those of the standard maps. References to entries stay good until the entry is erased.
template <class Key, class Value>
class OrderedMap {
    using Entries = std::list<std::pair<const Key, Value>>;
    // Texts are looked up without making a string of them.
    using KeyView = std::conditional_t<std::is_same_v<Key, std::string>, std::string_view, Key>;

public:
    using key_type = Key;
    using mapped_type = Value;
    using value_type = typename Entries::value_type;
    using iterator = typename Entries::iterator;
    using const_iterator = typename Entries::const_iterator;

    OrderedMap() = default;
    OrderedMap(std::initializer_list<value_type> entries) {
        // Of entries with the same key the first one counts.
        for (const auto& [key, value] : entries) try_emplace(key, value);
    }
    // The other map's index points into the other map's list, so it cannot be copied along.
    OrderedMap(const OrderedMap& other) : _entries(other._entries) { BuildIndex(); }
    OrderedMap(OrderedMap&& other) noexcept { swap(other); }
    // The parameter is already a copy or a moved map, so a copy that fails leaves this map as it
    // was, and assigning a map to itself works.
    OrderedMap& operator=(OrderedMap other) noexcept {
        swap(other);
        return *this;
    }
    void swap(OrderedMap& other) noexcept {
        // Iterators to list entries stay valid in a swap and go with their entries, so each index
        // still fits its list.
        _entries.swap(other._entries);
        _index.swap(other._index);
    }

    bool empty() const { return _entries.empty(); }
    std::size_t size() const { return _entries.size(); }
    iterator begin() { return _entries.begin(); }
    iterator end() { return _entries.end(); }
    const_iterator begin() const { return _entries.begin(); }
    const_iterator end() const { return _entries.end(); }

    iterator find(const KeyView& key) {
        const auto found = _index.find(key);
        return found == _index.end() ? _entries.end() : *found;
    }
    const_iterator find(const KeyView& key) const { return const_cast<OrderedMap*>(this)->find(key); }
    bool contains(const KeyView& key) const { return _index.contains(key); }
    // Raises a NotFoundError when the key is missing.
    Value& at(const KeyView& key) {
        const auto found = find(key);
        if (found == end()) throw NotFoundError("The map has no such key.");
        return found->second;
    }
    const Value& at(const KeyView& key) const { return const_cast<OrderedMap*>(this)->at(key); }

    // A missing key is added with an empty value, 0 for an int; use find or at to look without
    // adding.
    Value& operator[](const KeyView& key) { return try_emplace(key).first->second; }
    // Changes nothing when the key is there.
    template <class... Args>
    std::pair<iterator, bool> try_emplace(const KeyView& key, Args&&... args) {
        if (const auto found = find(key); found != end()) return {found, false};
        // Builds key and value in place, so the value need not be movable, and a string is made
        // from the view only for a key that is new.
        _entries.emplace_back(std::piecewise_construct, std::forward_as_tuple(key),
                              std::forward_as_tuple(std::forward<Args>(args)...));
        _index.insert(std::prev(_entries.end()));
        return {std::prev(_entries.end()), true};
    }
    // A key that is there keeps its place.
    std::pair<iterator, bool> insert_or_assign(const KeyView& key, Value value) {
        // The value is first made empty and then assigned, so its type has to allow both. The flag
        // in the result tells whether the key is new.
        const auto result = try_emplace(key);
        result.first->second = std::move(value);
        return result;
    }

    std::size_t erase(const KeyView& key) {
        const auto found = find(key);
        if (found == end()) return 0;
        erase(found);
        return 1;
    }
    iterator erase(iterator entry) {
        // Finding the iterator reads the key of its entry, so this has to come before the list
        // frees it. The entry must belong to this map and not be end(). The result is the next
        // entry, which lets a loop erase as it goes.
        _index.erase(_index.find(KeyView(entry->first)));
        return _entries.erase(entry);
    }
    void clear() {
        _index.clear();
        _entries.clear();
    }

    // Order counts: the same entries added in another order are not equal.
    bool operator==(const OrderedMap& other) const { return _entries == other._entries; }

private:
    struct Hash {
        using is_transparent = void;
        // Keys and entries have to hash alike, or a lookup by key would search the wrong bucket.
        std::size_t operator()(const KeyView& key) const { return std::hash<KeyView>()(key); }
        std::size_t operator()(const iterator& entry) const { return (*this)(KeyView(entry->first)); }
    };
    struct Equal {
        using is_transparent = void;
        bool operator()(const iterator& a, const iterator& b) const { return a->first == b->first; }
        bool operator()(const KeyView& a, const iterator& b) const { return a == b->first; }
        bool operator()(const iterator& a, const KeyView& b) const { return a->first == b; }
    };

    void BuildIndex() {
        _index.reserve(_entries.size());
        for (auto entry = _entries.begin(); entry != _entries.end(); ++entry) _index.insert(entry);
    }

    Entries _entries;
    std::unordered_set<iterator, Hash, Equal> _index;
};

}  // namespace ombrik
