#pragma once

#include <cstddef>
#include <functional>
#include <type_traits>

#include "platform/core/Error.h"
#include "platform/core/Object.h"

namespace ombrik {

// Raised in one place, so that the message and a breakpoint are in one place too.
[[noreturn]] void ThrowNullReference();

// A checked reference to an Object, or to an interface that an Object implements. It owns nothing. Once the
// object is destroyed the reference reads as null, and using it raises a NullReferenceError. Copies are as
// cheap as those of a pointer, and T may be incomplete where a Ref is only held.
template <class T>
class Ref {
public:
    using element_type = T;

    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* target) : _target(target) {
        if (!target) return;
        const Object* object;
        if constexpr (std::is_base_of_v<Object, T>) {
            object = target;
        } else {
            object = dynamic_cast<const Object*>(target);
            if (!object) throw InvalidCastError("A reference needs an Object behind the interface.");
        }
        _id = object->_id;
        _slot = object->_slot;
    }
    template <class U, class = std::enable_if_t<!std::is_same_v<U, T> && std::is_convertible_v<U*, T*>>>
    Ref(const Ref<U>& other) : _target(other.Get()), _id(other._id), _slot(other._slot) {}

    // The object, or null when there is none or it has been destroyed.
    T* Get() const { return objectTable::aliveIds[_slot] == _id ? _target : nullptr; }
    explicit operator bool() const { return Get() != nullptr; }

    T* operator->() const { return &**this; }
    T& operator*() const {
        T* target = Get();
        if (!target) [[unlikely]]
            ThrowNullReference();
        return *target;
    }

    // The same object seen as another class or interface; null when it is none.
    template <class U>
    Ref<U> As() const {
        return Ref<U>(dynamic_cast<U*>(Get()));
    }

    // References are equal when they were made for the same object, also after its end. To ask whether
    // something is still there, compare with null or test the reference itself.
    template <class U>
    bool operator==(const Ref<U>& other) const {
        return _id == other._id;
    }
    bool operator==(const T* other) const { return Get() == other; }
    bool operator==(std::nullptr_t) const { return !*this; }

    // The id of the object that this was made for, also after its end; 0 for an empty reference.
    int TargetId() const { return _id; }

private:
    template <class U>
    friend class Ref;

    T* _target = nullptr;
    int _id = 0;
    std::uint32_t _slot = 0;
};

}  // namespace ombrik

template <class T>
struct std::hash<ombrik::Ref<T>> {
    std::size_t operator()(const ombrik::Ref<T>& ref) const noexcept {
        return std::hash<int>()(ref.TargetId());
    }
};
