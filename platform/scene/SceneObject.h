#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/Ref.h"
#include "platform/data/Geometry.h"
#include "platform/scene/IPlacement.h"

namespace ombrik {

class Component;
class Scene;

// One node of the object tree: a name, a place and the components that give it its behaviour. The tree owns
// it: it belongs to its parent, a root to its scene, and a template to its asset.
//
// Making an object active runs its components' created and enabled callbacks inside the call, for its whole
// subtree; their first frame comes later. Whoever creates an object uses this gap to tell it what it is for.
class alignas(64) SceneObject : public Object {  // a line of the cache holds what is asked most
    DESCRIBED_CLASS(SceneObject, Object)

public:
    // A new, empty, active object, last among the children of `parent`; without one it is a root of the
    // active scene.
    static Ref<SceneObject> Create(std::string name, Ref<SceneObject> parent = nullptr);

    std::string Name() const override { return _name; }
    void SetName(std::string name) { _name = std::move(name); }
    const std::string& Tag() const { return _tag; }
    void SetTag(std::string tag) { _tag = std::move(tag); }
    int Layer() const { return _layer; }
    void SetLayer(int layer) { _layer = layer, HasMoved(); }

    // The object's own flag; what counts for its components is the hierarchy.
    void SetActive(bool active);
    bool IsActive() const { return _isActive; }
    bool IsActiveInHierarchy() const { return _isActiveInHierarchy; }

    // Components, by exact class, base class or interface, in the order in which they were added.
    template <class T>
    Ref<T> AddComponent();
    Ref<Component> AddComponent(const Type& type);
    const std::vector<std::unique_ptr<Component>>& Components() const { return _components; }
    template <class T>
    Ref<T> GetComponent() const;  // null when there is none
    template <class T>
    std::vector<Ref<T>> GetComponents() const;
    // On this object and below, in tree order.
    template <class T>
    Ref<T> GetComponentInChildren(bool withInactive = false) const;
    template <class T>
    std::vector<Ref<T>> GetComponentsInChildren(bool withInactive = false) const;
    // On this object or the nearest one above.
    template <class T>
    Ref<T> GetComponentInParent() const;

    // Tree. The order of children is the order of drawing; roots have no parent.
    Ref<SceneObject> Parent() const { return _parent; }
    // Refused with an error in the log while the object is being destroyed, as is MoveToScene.
    void SetParent(Ref<SceneObject> parent, bool keepWorldPlace = true);
    int ChildCount() const { return static_cast<int>(_children.size()); }
    Ref<SceneObject> Child(int index) const;  // raises an OutOfRangeError
    const std::vector<std::unique_ptr<SceneObject>>& Children() const { return _children; }
    int SiblingIndex() const;
    void SetSiblingIndex(int index);  // beyond the ends: first or last
    void SetAsFirstSibling() { SetSiblingIndex(0); }
    void SetAsLastSibling() { SetSiblingIndex(1 << 30); }
    // By name, or by a path of names: "Panel/Title". Inactive ones too; null when there is none.
    Ref<SceneObject> Find(std::string_view path) const;
    // The first object of that name at any depth below.
    Ref<SceneObject> FindBelow(std::string_view name) const;
    bool IsBelow(const SceneObject& other) const;  // or is it

    // Null for templates and what belongs to them.
    Ref<Scene> GetScene() const { return _scene; }
    // Stays when its scene is unloaded. Only for roots; others log a warning and stay as they are.
    void SurviveSceneChanges();
    void MoveToScene(Ref<Scene> scene);  // only for roots

    // Place. Rotation has three axes: facing left is a half turn about the vertical one.
    Vec3 LocalPosition() const { return _placement ? _placement->LocalPosition() : _localPosition; }
    void SetLocalPosition(Vec3 position) {
        if (_placement)
            _placement->SetLocalPosition(position);
        else
            _localPosition = position;
        HasMoved();
    }
    Quaternion LocalRotation() const { return _localRotation; }
    void SetLocalRotation(Quaternion rotation) {
        _localRotation = rotation;
        NoteShape();
        HasMoved();
    }
    Vec3 LocalScale() const { return _placement ? _placement->LocalScale(_localScale) : _localScale; }
    void SetLocalScale(Vec3 scale) {
        _localScale = scale;
        NoteShape();
        HasMoved();
    }
    Vec3 Position() const { return _parent ? _parent->ToWorld(LocalPosition()) : LocalPosition(); }
    void SetPosition(Vec3 position) { SetLocalPosition(_parent ? _parent->ToLocal(position) : position); }
    Quaternion Rotation() const;
    void SetRotation(Quaternion rotation);
    Vec3 Scale() const;  // the product of all scales above; exact unless a turned object is scaled unevenly
    Vec3 ToWorld(Vec3 localPoint) const {
        const SceneObject* object = this;
        for (; object && object->_isOnlyShifted; object = object->_parent)
            localPoint += object->_localPosition;
        return object ? object->ToWorldFromTurned(localPoint) : localPoint;
    }
    Vec3 ToLocal(Vec3 worldPoint) const;
    // The component that decides where the object stands; null for most.
    IPlacement* Placement() const { return _placement; }

    // For who keeps a copy of where things stand, as physics does. From now on TakeMoved names this object, or one
    // above it, once it has got another place, layer or parent; it does so now too. What an IPlacement moves by
    // itself is not told.
    void WatchMoves();
    bool IsWatched() const { return _isWatched; }  // it, or something below
    static std::vector<SceneObject*> TakeMoved();
    // It, or something above it, will be destroyed at the end of this frame.
    bool IsEnding() const { return _isEnding || (_parent && _parent->IsEnding()); }

    ~SceneObject() override;

private:
    friend class Component;
    friend class Scene;
    friend class Scenes;
    friend class SceneTree;
    friend class TreeCopier;

    template <class T>
    void CollectComponents(std::vector<Ref<T>>& found, bool withInactive) const;
    bool CanMove() const;
    void HasMoved() {
        if (_isWatched && _placeAmongMoved < 0) NoteMove();
    }
    void NoteMove();
    void NoteShape() {
        _isOnlyShifted = !_placement && _localRotation == Quaternion() && _localScale == Vec3{1, 1, 1};
    }
    Vec3 ToWorldFromTurned(Vec3 localPoint) const;
    std::unique_ptr<SceneObject> CloneWithoutParts() const;
    Component& AdoptCopyOf(const Component& component);
    void AdoptChild(std::unique_ptr<SceneObject> child);
    Component& Adopt(std::unique_ptr<Described> component);

    // What is asked many times in each frame stands together.
    IPlacement* _placement = nullptr;  // one of the components
    SceneObject* _parent = nullptr;    // outlives this object
    Vec3 _localPosition{};
    bool _isOnlyShifted = true;  // neither turned nor scaled nor placed by a component
    bool _isActive = true;
    bool _isActiveInHierarchy = false;
    bool _isEnding = false;
    bool _isDestroyed = false;
    bool _isWatched = false;
    int _placeAmongMoved = -1;  // while TakeMoved would name it
    Quaternion _localRotation{};
    Vec3 _localScale{1, 1, 1};

    int _layer = 0;
    std::string _name;
    std::string _tag;
    Ref<Scene> _scene;
    std::vector<std::unique_ptr<SceneObject>> _children;
    std::vector<std::unique_ptr<Component>> _components;
};

// A deep copy of an object tree: references inside it point into the copy, assets stay shared. The source may
// be a template or any live object; the copy has its active flag. Returns the counterpart of `source`, which
// may be a component: then its whole object is copied. Without a parent the copy becomes a root of the active
// scene.
Ref<Object> InstantiateObject(const Ref<Object>& source, Ref<SceneObject> parent);

template <class T>
Ref<T> Instantiate(const Ref<T>& source, Ref<SceneObject> parent = nullptr) {
    return InstantiateObject(Ref<Object>(dynamic_cast<Object*>(&*source)), parent).template As<T>();
}
// With a place of its own in the world, taken before any callback runs.
Ref<Object> InstantiateObject(const Ref<Object>& source, Vec3 position, Quaternion rotation,
                              Ref<SceneObject> parent);
template <class T>
Ref<T> Instantiate(const Ref<T>& source, Vec3 position, Quaternion rotation = {},
                   Ref<SceneObject> parent = nullptr) {
    return InstantiateObject(Ref<Object>(dynamic_cast<Object*>(&*source)), position, rotation, parent)
        .template As<T>();
}

// Destroys an object with all below it, or a single component, at the end of the frame, or of the first frame
// after `delay` seconds of game time. Null is harmless.
void Destroy(Ref<Object> target, double delay = 0);
// Destroys it inside the call.
void DestroyNow(Ref<Object> target);

}  // namespace ombrik

#include "platform/scene/SceneObject.inl"
