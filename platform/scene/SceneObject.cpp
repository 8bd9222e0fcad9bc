/*
 * Builds, moves and copies the nodes of the object tree and converts places between local and
 * world space. New nodes and copies are put together outside the tree, attached through SceneTree,
 * and have their activity refreshed last, so that callbacks meet a finished object. World values
 * are worked out along the parent chain on request, not stored. Watched objects that change are
 * gathered in one shared list, which TakeMoved hands out.
 */
#include "platform/scene/SceneObject.h"

#include <algorithm>

#include "platform/core/Log.h"
#include "platform/core/NoticeList.h"
#include "platform/data/Describe.h"
#include "platform/scene/Scene.h"
#include "platform/scene/SceneTree.h"

namespace ombrik {

DESCRIBE(SceneObject, SetActive)

namespace {

// Null if the reference is empty. Raises an error for a destroyed parent, so that the object isn't put into
// the scene instead.
SceneObject* Existing(const Ref<SceneObject>& parent) { return parent.TargetId() == 0 ? nullptr : &*parent; }

}  // namespace

Ref<SceneObject> SceneObject::Create(std::string name, Ref<SceneObject> parent) {
    // Comes first, so that a destroyed parent raises its error before anything is made.
    SceneObject* above = Existing(parent);
    auto object = std::make_unique<SceneObject>();
    object->_name = std::move(name);
    const Ref<SceneObject> created = object.get();
    SceneTree::Attach(std::move(object), above, above ? nullptr : Scenes::ForNewObjects());
    SceneTree::RefreshActivity(*created);
    return created;
}

void SceneObject::SetActive(bool active) {
    if (active == _isActive) return;
    _isActive = active;
    SceneTree::RefreshActivity(*this);
}

Ref<Component> SceneObject::AddComponent(const Type& type) {
    if (!type.Is(Component::StaticType())) throw InvalidCastError(type.Name() + " is no component.");
    // The recursion also meets the needs of the required class: if A requires B and B requires C,
    // they are added as C, B, A. A component derived from the required class is enough.
    if (const auto required = type.Callbacks().Required) {
        const auto isRequired = [&](const auto& each) { return each->GetType().Is(required()); };
        if (std::ranges::none_of(_components, isRequired)) AddComponent(required());
    }
    const Ref<Component> added = &Adopt(type.Create());
    SceneTree::RefreshComponent(*added);
    return added;
}

// Takes ownership and links the component, but leaves activation to the caller. The cast is
// unchecked, so `created` must really be a Component: AddComponent tests the type, and AdoptCopyOf
// uses the type of an existing one.
Component& SceneObject::Adopt(std::unique_ptr<Described> created) {
    auto& component = static_cast<Component&>(*created.release());
    _components.emplace_back(&component);
    component._owner = this;
    if (component.GetType().Callbacks().IsPlacement) {
        _placement = dynamic_cast<IPlacement*>(&component);
        // With a placement the object no longer counts as only shifted, so the conversions stop
        // reading `_localPosition` directly.
        NoteShape();
    }
    return component;
}

bool SceneObject::CanMove() const {
    // Goes up to the root, since an object below a destroyed one is going away with it.
    for (const SceneObject* each = this; each; each = each->_parent) {
        if (!each->_isDestroyed) continue;
        Log::Error("An object that is being destroyed cannot be moved in the tree.", this);
        return false;
    }
    return true;
}

void SceneObject::SetParent(Ref<SceneObject> parent, bool keepWorldPlace) {
    // Asking for the present parent ends here before CanMove, so it logs nothing even during
    // destruction.
    if (Existing(parent) == _parent || !CanMove() || (parent && !parent->CanMove())) return;
    if (parent && parent->IsBelow(*this))
        throw InvalidArgumentError(_name + " cannot become its own descendant.");
    // The world place depends on the old parent and has to be read before Detach.
    const Vec3 position = Position();
    const Quaternion rotation = Rotation();
    const Vec3 scale = Scale();
    const Vec2 size = _placement ? _placement->Size() : Vec2{0, 0};
    // An object taken from its parent stays in its scene. One that has no scene, such as part of a
    // template, goes where new objects go.
    const Ref<Scene> scene = parent ? parent->_scene : _scene;
    SceneTree::Attach(SceneTree::Detach(*this), parent.Get(), scene ? scene : Scenes::ForNewObjects());
    if (keepWorldPlace) {
        if (_placement) _placement->SetSize(size);
        SetPosition(position);
        SetRotation(rotation);
        // Dividing by the parent's scale keeps the product the same: a world scale of 3 under a
        // parent of 2 becomes 1.5 locally. An axis the parent has flattened to 0 cannot be
        // restored and gets 0.
        const Vec3 above = parent ? parent->Scale() : Vec3{1, 1, 1};
        SetLocalScale({above.X != 0 ? scale.X / above.X : 0, above.Y != 0 ? scale.Y / above.Y : 0,
                       above.Z != 0 ? scale.Z / above.Z : 0});
    }
    // Last, so that callbacks already see the final place.
    SceneTree::RefreshActivity(*this);
}

Ref<SceneObject> SceneObject::Child(int index) const {
    if (index < 0 || index >= ChildCount()) {
        throw OutOfRangeError(_name + " has no child " + std::to_string(index) + ".");
    }
    return _children[static_cast<std::size_t>(index)].get();
}

int SceneObject::SiblingIndex() const {
    // Roots are counted among the roots of their scene, so a parentless object must be in one.
    const auto& siblings = _parent ? _parent->_children : _scene->_roots;
    const auto found = std::ranges::find_if(siblings, [&](const auto& each) { return each.get() == this; });
    return static_cast<int>(found - siblings.begin());
}

void SceneObject::SetSiblingIndex(int index) {
    auto& siblings = _parent ? _parent->_children : _scene->_roots;
    const int from = SiblingIndex();
    const int to = std::clamp(index, 0, static_cast<int>(siblings.size()) - 1);
    const auto first = siblings.begin();
    // Moves one entry and keeps the order of the others. In A B C D, moving A to 2 gives B C A D;
    // moving D to 1 gives A D B C.
    if (from < to)
        std::rotate(first + from, first + from + 1, first + to + 1);
    else
        std::rotate(first + to, first + from, first + from + 1);
}

Ref<SceneObject> SceneObject::Find(std::string_view path) const {
    const auto slash = path.find('/');
    const std::string_view name = path.substr(0, slash);
    for (const auto& child : _children) {
        // The first child with a matching name decides. If the rest of the path isn't below it,
        // later siblings of the same name are not tried.
        if (child->_name == name)
            return slash == std::string_view::npos ? Ref(child.get()) : child->Find(path.substr(slash + 1));
    }
    return nullptr;
}

Ref<SceneObject> SceneObject::FindBelow(std::string_view name) const {
    // Searches each child's whole subtree before the next child, so a deep match in an early
    // branch comes before a direct child further on.
    for (const auto& child : _children) {
        if (child->_name == name) return child.get();
        if (const auto found = child->FindBelow(name)) return found;
    }
    return nullptr;
}

bool SceneObject::IsBelow(const SceneObject& other) const {
    for (const SceneObject* object = this; object; object = object->_parent) {
        if (object == &other) return true;
    }
    return false;
}

void SceneObject::SurviveSceneChanges() {
    if (_parent)
        Log::Warning("Only root objects can survive scene changes.", this);
    else
        MoveToScene(Scenes::ForSurvivors());
}

void SceneObject::MoveToScene(Ref<Scene> scene) {
    if (_parent)
        throw InvalidOperationError(_name + " has a parent: only root objects move to another scene.");
    if (scene == _scene || !CanMove()) return;
    SceneTree::Attach(SceneTree::Detach(*this), nullptr, scene);
    SceneTree::RefreshActivity(*this);
}

Quaternion SceneObject::Rotation() const {
    return _parent ? _parent->Rotation() * _localRotation : _localRotation;
}

void SceneObject::SetRotation(Quaternion rotation) {
    // Rotation puts the parent's turn on the left, so its inverse goes there too and the two
    // cancel out.
    SetLocalRotation(_parent ? _parent->Rotation().Inverse() * rotation : rotation);
}

Vec3 SceneObject::Scale() const {
    const Vec3 own = LocalScale();
    if (!_parent) return own;
    const Vec3 above = _parent->Scale();
    return {above.X * own.X, above.Y * own.Y, above.Z * own.Z};
}

// ToWorld hands over at the first object that is more than shifted. Each level scales, then turns,
// then shifts: the point (1, 0, 0) in an object with scale 2, a half turn about the vertical axis
// and position (5, 0, 0) becomes (2, 0, 0), (-2, 0, 0) and at last (3, 0, 0).
Vec3 SceneObject::ToWorldFromTurned(Vec3 localPoint) const {
    Vec3 point = localPoint;
    for (const SceneObject* object = this; object; object = object->_parent) {
        if (object->_isOnlyShifted) {  // most
            point += object->_localPosition;
            continue;
        }
        const Vec3 scale = object->LocalScale();
        const Vec3 scaled{point.X * scale.X, point.Y * scale.Y, point.Z * scale.Z};
        point = object->LocalPosition() + object->_localRotation.Rotate(scaled);
    }
    return point;
}

Vec3 SceneObject::ToLocal(Vec3 worldPoint) const {
    // The ancestors' places are undone first, from the root down. Each level then reverses the
    // steps of ToWorldFromTurned: shift, turn, scale.
    const Vec3 above = _parent ? _parent->ToLocal(worldPoint) : worldPoint;
    if (_isOnlyShifted) return above - _localPosition;
    const Vec3 turned = _localRotation.Inverse().Rotate(above - LocalPosition());
    const Vec3 scale = LocalScale();
    // A flat object has no depth to find again.
    return {scale.X != 0 ? turned.X / scale.X : 0, scale.Y != 0 ? turned.Y / scale.Y : 0,
            scale.Z != 0 ? turned.Z / scale.Z : 0};
}

namespace {

// Objects may outlive what is local to this file.
NoticeList<SceneObject>& Moved() {
    // Never deleted: the static `scenes` may free its objects while the program exits, and their
    // destructors still use this list.
    static auto* moved = new NoticeList<SceneObject>;
    return *moved;
}

}  // namespace

// Without this, TakeMoved could hand out a pointer to a destroyed object.
SceneObject::~SceneObject() { Moved().Remove(_placeAmongMoved); }

void SceneObject::WatchMoves() {
    // Ancestors are marked because their moves carry this object along. The walk relies on
    // everything above a marked object being marked already.
    for (SceneObject* each = this; each && !each->_isWatched; each = each->_parent) each->_isWatched = true;
    HasMoved();
}

// The list keeps the object's slot in `_placeAmongMoved`; while that isn't negative, HasMoved
// doesn't add the object again.
void SceneObject::NoteMove() { Moved().Add(*this, _placeAmongMoved); }
std::vector<SceneObject*> SceneObject::TakeMoved() { return Moved().Take(); }

// Copies an object tree in two passes: first the objects, then the members, whose references can then be led
// to the copies.
class TreeCopier : public ReferenceMap {
public:
    std::unique_ptr<SceneObject> Copy(const SceneObject& source) {
        _copies.reserve(16);  // enough for most: effects and projectiles come and go all the time
        _components.reserve(16);
        auto copy = CreateObjects(source);
        // CopyOf does a binary search by original, so the sort must come after the last object is
        // created and before the first member is copied.
        std::ranges::sort(_copies);
        for (const auto& [original, component] : _components) {
            for (const Member& member : original->GetType().Members()) {
                member.Value->Copy(member.In(static_cast<Described*>(component)),
                                   member.In(static_cast<const Described*>(original)), *this);
            }
        }
        // A separate loop, so that the members of all the copies are filled before the first Read.
        for (const auto& [original, component] : _components) {
            component->GetType().Read(static_cast<Described*>(component));
        }
        return copy;
    }

    // Anything outside the copied tree is returned unchanged, which keeps assets shared. Null
    // comes back as null.
    Object* CopyOf(Object* original) const override {
        const auto found = std::ranges::lower_bound(_copies, original, std::less<const Object*>(),
                                                    &std::pair<const Object*, Object*>::first);
        return found == _copies.end() || found->first != original ? original : found->second;
    }

private:
    std::unique_ptr<SceneObject> CreateObjects(const SceneObject& source) {
        auto copy = source.CloneWithoutParts();
        _copies.emplace_back(&source, copy.get());
        for (const auto& component : source.Components()) {
            Component& twin = copy->AdoptCopyOf(*component);
            _copies.emplace_back(component.get(), &twin);
            _components.emplace_back(component.get(), &twin);
        }
        for (const auto& child : source.Children()) copy->AdoptChild(CreateObjects(*child));
        return copy;
    }

    std::vector<std::pair<const Object*, Object*>> _copies;  // by their originals
    // In tree order, unlike the sorted `_copies`; members are copied and read in this order.
    std::vector<std::pair<const Component*, Component*>> _components;
};

// The copy belongs to the caller and is in no scene; no activity is refreshed.
std::unique_ptr<SceneObject> SceneTree::Copy(const SceneObject& source) { return TreeCopier().Copy(source); }

// Scene, parent, watching and destruction state are left at their defaults, so a copy of an ending
// object isn't ending itself.
std::unique_ptr<SceneObject> SceneObject::CloneWithoutParts() const {
    auto copy = std::make_unique<SceneObject>();
    copy->_name = _name;
    copy->_tag = _tag;
    copy->_layer = _layer;
    copy->_isActive = _isActive;
    copy->_localPosition = _localPosition;
    copy->_localRotation = _localRotation;
    copy->_localScale = _localScale;
    copy->NoteShape();
    copy->_children.reserve(_children.size());
    copy->_components.reserve(_components.size());
    return copy;
}

Component& SceneObject::AdoptCopyOf(const Component& component) {
    Component& copy = Adopt(component.GetType().Create());
    // Only the enabled flag is set here. The described members follow in TreeCopier::Copy, once
    // all the twins exist.
    copy._isEnabled = component._isEnabled;
    return copy;
}

void SceneObject::AdoptChild(std::unique_ptr<SceneObject> child) {
    // Linked without SceneTree, because the tree under construction is attached later as a whole,
    // by its root.
    child->_parent = this;
    _children.push_back(std::move(child));
}

namespace {

struct Placement {
    Vec3 Position;
    Quaternion Rotation;
};

Ref<Object> CopyTree(const Ref<Object>& source, const Ref<SceneObject>& parent, const Placement* placement) {
    const auto component = source.As<Component>();
    const Ref<SceneObject> original = component ? component->Owner() : source.As<SceneObject>();
    if (!original) throw NullReferenceError("There is nothing to copy: the template is absent or destroyed.");

    SceneObject* above = Existing(parent);
    TreeCopier copier;
    auto copy = copier.Copy(*original);
    const Ref<SceneObject> root = copy.get();
    // Looked up before RefreshActivity, whose callbacks might destroy the source.
    const Ref<Object> counterpart = copier.CopyOf(source.Get());
    SceneTree::Attach(std::move(copy), above, above ? nullptr : Scenes::ForNewObjects());
    // Needs the parent, so it follows Attach: under a plain parent at (2, 0, 0), the world
    // position (5, 0, 0) is stored as (3, 0, 0).
    if (placement) {
        root->SetPosition(placement->Position);
        root->SetRotation(placement->Rotation);
    }
    SceneTree::RefreshActivity(*root);
    return counterpart;
}

}  // namespace

Ref<Object> InstantiateObject(const Ref<Object>& source, Ref<SceneObject> parent) {
    return CopyTree(source, parent, nullptr);
}

Ref<Object> InstantiateObject(const Ref<Object>& source, Vec3 position, Quaternion rotation,
                              Ref<SceneObject> parent) {
    const Placement placement{position, rotation};
    return CopyTree(source, parent, &placement);
}

void Destroy(Ref<Object> target, double delay) { SceneTree::DestroyLater(target, delay); }

// Scenes::UnloadAsync and Scenes::Reset depend on the object being gone on return: they repeat
// this until a scene has no roots.
void DestroyNow(Ref<Object> target) { SceneTree::DestroyNow(target); }

}  // namespace ombrik
