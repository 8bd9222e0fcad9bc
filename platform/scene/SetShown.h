#pragma once

#include <type_traits>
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

}  // namespace ombrik
