#pragma once

#include <memory>

#include "platform/data/Json.h"

namespace ombrik {

namespace valueTypes {
template <class T>
class KnownOrNot;
}

// A member of a record that outlives versions of the game: an object whose class only another version knows is
// kept as its text says it and written back unchanged.
template <class T>
struct OrUnknown {
    using MemberType = valueTypes::KnownOrNot<T>;

    std::shared_ptr<T> Known;
    Json Unknown;  // counts while `Known` is null
};

}  // namespace ombrik
