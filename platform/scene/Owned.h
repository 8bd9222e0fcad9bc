#pragma once

#include <memory>

#include "platform/scene/SceneTree.h"

namespace ombrik {

// Owns an object whose functions may still run when the owner lets go of it: it is retired then, and its memory goes
// after the last of them.
struct Burial {
    void operator()(Object* object) const { SceneTree::Bury(std::unique_ptr<Object>(object)); }
};
template <class T>
using Owned = std::unique_ptr<T, Burial>;

template <class T, class... Args>
Owned<T> MakeOwned(Args&&... args) {
    return Owned<T>(new T(std::forward<Args>(args)...));
}

}  // namespace ombrik
