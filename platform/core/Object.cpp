/*
 * Gives each object an id and a slot in the table of living ids, so that a reference can compare
 * the two in one load; retiring empties the entry and hands the slot on.
 */
#include "platform/core/Object.h"

#include <vector>

#include "platform/core/Error.h"
#include "platform/data/Type.h"

namespace ombrik {

int objectTable::aliveIds[objectTable::Capacity];

namespace {

int lastId = 0;
std::uint32_t unusedSlot = 1;  // slot 0 belongs to the empty reference

std::vector<std::uint32_t>& FreeSlots() {
    static auto* slots = new std::vector<std::uint32_t>;  // outlives every static object
    return *slots;
}

}  // namespace

Object::Object() : _id(++lastId) {
    if (!FreeSlots().empty()) {
        _slot = FreeSlots().back();
        FreeSlots().pop_back();
    } else if (unusedSlot < objectTable::Capacity) {
        _slot = unusedSlot++;
    } else {
        throw Error("Too many objects are alive at once.");
    }
    objectTable::aliveIds[_slot] = _id;
}

Object::~Object() { Retire(); }

void Object::Retire() {
    // The destructor comes here again after Retire. By then the slot may have a new owner, whose
    // entry must stay.
    if (IsRetired()) return;
    objectTable::aliveIds[_slot] = 0;
    FreeSlots().push_back(_slot);
}

std::string Object::Name() const { return GetType().Name(); }

}  // namespace ombrik
