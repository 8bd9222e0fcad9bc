#pragma once

#include <type_traits>
#include <utility>
#include <vector>

#include "platform/scene/SceneObject.h"

namespace ombrik {

// Shows or hides an object, or the one that a component stands on. Content may have left it out.
template <class T>
void SetShown(const Ref<T>& objectOrComponent, bool isShown) {
    if (!objectOrComponent) return;
    if constexpr (std::is_same_v<T, SceneObject>)
        objectOrComponent->SetActive(isShown);
    else
        objectOrComponent->Owner()->SetActive(isShown);
}
template <class T>
void SetShown(const std::vector<Ref<T>>& all, bool isShown) {
    for (const auto& each : all) SetShown(each, isShown);
}

// Destroys them, for a list that is built anew. They are hidden at once, or else the layout would count them until the end of
// the frame.
template <class T>
void Discard(std::vector<Ref<T>>& all) {
    for (const auto& each : std::exchange(all, {})) {
        SetShown(each, false);
        if constexpr (std::is_same_v<T, SceneObject>)
            Destroy(each);
        else if (each)
            Destroy(each->Owner());
    }
}

}  // namespace ombrik
