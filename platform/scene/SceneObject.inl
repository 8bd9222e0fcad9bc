#pragma once

#include "platform/scene/Component.h"

namespace ombrik {

template <class T>
Ref<T> SceneObject::AddComponent() {
    return AddComponent(T::StaticType()).template As<T>();
}

template <class T>
Ref<T> SceneObject::GetComponent() const {
    for (const auto& component : _components) {
        if (T* found = component->template As<T>()) return found;
    }
    return nullptr;
}

template <class T>
std::vector<Ref<T>> SceneObject::GetComponents() const {
    std::vector<Ref<T>> found;
    for (const auto& component : _components) {
        if (T* match = component->template As<T>()) found.push_back(match);
    }
    return found;
}

template <class T>
Ref<T> SceneObject::GetComponentInChildren(bool withInactive) const {
    if (!withInactive && !_isActive) return nullptr;
    if (const Ref<T> own = GetComponent<T>()) return own;
    for (const auto& child : _children) {
        if (const Ref<T> found = child->GetComponentInChildren<T>(withInactive)) return found;
    }
    return nullptr;
}

template <class T>
std::vector<Ref<T>> SceneObject::GetComponentsInChildren(bool withInactive) const {
    std::vector<Ref<T>> found;
    CollectComponents(found, withInactive);
    return found;
}

template <class T>
void SceneObject::CollectComponents(std::vector<Ref<T>>& found, bool withInactive) const {
    if (!withInactive && !_isActive) return;
    for (const auto& component : _components) {
        if (T* match = component->template As<T>()) found.push_back(match);
    }
    for (const auto& child : _children) child->CollectComponents(found, withInactive);
}

template <class T>
Ref<T> SceneObject::GetComponentInParent() const {
    for (const SceneObject* object = this; object; object = object->_parent) {
        if (const Ref<T> found = object->GetComponent<T>()) return found;
    }
    return nullptr;
}

}  // namespace ombrik
