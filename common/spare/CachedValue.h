#pragma once

#include <functional>
#include <optional>
#include <utility>

#include "platform/core/Error.h"

namespace ombrik {

// A value that is worked out on first use and kept until it is invalidated. A copy has a cache of its own.
template <class T>
class CachedValue {
public:
    explicit CachedValue(std::function<T()> getter) : _getter(std::move(getter)) {
        if (!_getter) throw InvalidArgumentError("getter: a cached value needs one.");
    }

    const T& Value() {
        if (!_value) _value = _getter();
        return *_value;
    }
    bool IsValid() const { return _value.has_value(); }
    void Invalidate() { _value.reset(); }

private:
    std::function<T()> _getter;
    std::optional<T> _value;
};

}  // namespace ombrik
