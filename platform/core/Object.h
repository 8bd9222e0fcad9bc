#pragma once

#include <atomic>
#include <cstdint>
#include <string>

#include "platform/data/Described.h"

namespace ombrik {

// Anything that others may refer to while somebody else decides how long it lives: scene objects, components,
// assets, services. Hold such an object with a Ref, never with a bare pointer: from the moment the object is
// retired, every Ref to it reads as null.
//
// The memory goes later than the object. A coroutine that runs in one of its member functions keeps it (see
// Task), so code after a wait may still read its own fields and find out that it has been destroyed.
class Object : public Described {
public:
    Object();
    ~Object() override;
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;

    // Never 0, and never given to another object again.
    int InstanceId() const { return _id; }
    virtual std::string Name() const;
    bool IsRetired() const;

    // For coroutines that run inside this object's functions.
    void Keep() const { _keepers.fetch_add(1, std::memory_order_relaxed); }
    void Release() const { _keepers.fetch_sub(1, std::memory_order_release); }
    bool IsKept() const { return _keepers.load(std::memory_order_acquire) > 0; }

    // For the owner: makes every reference to this object read as null. The memory stays until the owner
    // frees it.
    void Retire();

private:
    template <class T>
    friend class Ref;

    int _id;
    std::uint32_t _slot;
    mutable std::atomic<int> _keepers{0};
};

// Tells which objects are alive: each object has a slot, and the slot holds the id of the object that has it
// now. It is one fixed block, of which the system only commits the pages in use, so a check is a single load.
namespace objectTable {
inline constexpr std::uint32_t Capacity = 1u << 22;
extern int aliveIds[Capacity];
}  // namespace objectTable

inline bool Object::IsRetired() const { return objectTable::aliveIds[_slot] != _id; }

}  // namespace ombrik
