/*
 * Keeps the list of described classes and answers questions about them by name, base, member and
 * operation. Each TypeRegistration adds a function that returns its class, and the Type itself is
 * asked for later. The first Find builds the map of names once, so a class registered after that
 * is missing from it, while DerivedFrom walks the list anew at each call.
 */
#include "platform/data/Type.h"

#include <algorithm>
#include <unordered_map>

#include "platform/core/Error.h"
#include "platform/data/TextCase.h"

namespace ombrik {

namespace {

// Made at first use, because registrations in global objects may run before other globals of the
// program are ready.
std::vector<const Type& (*)()>& Registered() {
    static std::vector<const Type& (*)()> types;
    return types;
}

// Both names of every class; a short name that several classes share leads to null.
const std::unordered_map<std::string_view, const Type*>& TypesByName() {
    static const auto types = [] {
        // The keys are views of the names inside the Type objects, which therefore have to outlive
        // the map unchanged.
        std::unordered_map<std::string_view, const Type*> map;
        for (const auto& getType : Registered()) {
            const Type& type = getType();
            const auto [entry, isNew] = map.try_emplace(type.Name(), &type);
            // The same class registered twice keeps its entry. Once null, the entry stays null for
            // a third class too.
            if (!isNew && entry->second != &type) entry->second = nullptr;
        }
        // Runs after all short names and overwrites, so a full name wins over an equal short one,
        // even over a null.
        for (const auto& getType : Registered()) map[getType().FullName()] = &getType();
        return map;
    }();
    return types;
}

}  // namespace

// Only stores the function; calling it here could reach globals that are not initialized yet.
TypeRegistration::TypeRegistration(const Type& (*type)()) { Registered().push_back(type); }

const Type* Type::Find(std::string_view name) {
    const auto found = TypesByName().find(name);
    return found == TypesByName().end() ? nullptr : found->second;
}

std::vector<const Type*> Type::DerivedFrom(const Type* base) {
    std::vector<const Type*> types;
    for (const auto& getType : Registered()) {
        if (getType().CanCreate() && (!base || getType().Is(*base))) types.push_back(&getType());
    }
    // The order of registration across source files is not fixed, so sorting gives callers a
    // steady one.
    std::ranges::sort(types, [](const Type* a, const Type* b) { return a->FullName() < b->FullName(); });
    return types;
}

bool Type::Is(const Type& other) const {
    for (const Type* type = this; type; type = type->_base) {
        if (type == &other) return true;
    }
    return false;
}

const Member* Type::FindMember(std::string_view name, bool ignoreCase) const {
    // An exact match anywhere in the list goes before one that differs in case.
    for (const Member& member : _members) {
        if (member.Name == name) return &member;
    }
    if (ignoreCase) {
        for (const Member& member : _members) {
            if (EqualIgnoringCase(member.Name, name)) return &member;
        }
    }
    return nullptr;
}

const Member* Type::FindMemberOfContent(std::string_view contentName) const {
    const auto found =
        std::ranges::find_if(_members, [&](const Member& m) { return m.ContentName == contentName; });
    return found == _members.end() ? nullptr : &*found;
}

const Member* Type::MainMember() const {
    for (const Type* owner = this; owner->_base; owner = owner->_base) {
        // Inherited members come first in the list, so their count is the index of the first own
        // one: with two inherited of three, index 2.
        const std::size_t inherited = owner->_base->_members.size();
        if (owner->_members.size() > inherited) return &owner->_members[inherited];
    }
    return _base || _members.empty() ? nullptr : &_members.front();
}

const Operation* Type::FindOperation(std::string_view name) const {
    // From the end: a class may redefine an operation of its base.
    const auto found = std::find_if(_operations.rbegin(), _operations.rend(),
                                    [&](const Operation& o) { return o.Name == name; });
    return found == _operations.rend() ? nullptr : &*found;
}

std::unique_ptr<Described> Type::Create() const {
    if (!CanCreate()) throw InvalidOperationError("An object of class " + _name + " cannot be created.");
    return _functions.Create();
}

}  // namespace ombrik
