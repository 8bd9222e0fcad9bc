/*
 * Starts, updates and ends the components of scene objects, and frees their memory afterwards. A
 * change of activity first sets the flags of a whole subtree and gathers its components, then
 * gives them their callbacks. Callbacks may destroy other objects, so gathered components are held
 * by Ref and tested when their turn comes. A component that starts waits among the beginners until
 * RunFirstFrames puts it on the lists that the updates walk. What is destroyed gets its last
 * callbacks, leaves its siblings and lies in the graves until RunDestructions frees it. These
 * lists are shared by the whole program and have no lock.
 */
#include "platform/scene/SceneTree.h"

#include <fmt/format.h>

#include <algorithm>

#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/data/OrderedMap.h"
#include "platform/scene/Component.h"
#include "platform/scene/Scene.h"
#include "platform/scene/SceneObject.h"
#include "platform/scene/Sleep.h"

namespace ombrik {

namespace {

// Whose call it was: "Lamp.Update of Lantern".
std::string PlaceOf(const Component& component, const char* callback) {
    return fmt::format("{}.{} of {}", component.GetType().Name(), callback, component.Name());
}

// The components that want one kind of call each frame, by order number and age. They come and go during the
// walk: new ones join before the next one, the places of others stay empty until then.
class UpdateList {
public:
    // Joins in Tidy: an insertion into the sorted entries during a walk would shift the places
    // that _next counts.
    void Add(Component& component) { _new.push_back(&component); }

    // A component that has not joined yet has no entry, so nothing happens here; Tidy leaves it
    // out if it is still inactive then. An entry keeps its Order and Id when its target goes, so
    // the list stays sorted for Find.
    void Remove(Component& component) {
        Entry* const entry = Find(component);
        if (!entry) return;
        entry->Target = nullptr;
        _hasGaps = true;
    }

    // Passed over until then. One that has just joined is called all the same.
    void SleepUntil(const Component& component, double time) {
        if (Entry* const entry = Find(component)) entry->SleepsUntil = time;
    }
    // During a walk this reaches the entries further on at once, since each is tested when its
    // turn comes; those already passed wait for the next walk.
    void WakeAll() {
        for (Entry& entry : _entries) entry.SleepsUntil = 0;
    }

    // `callback` names the call in the log when a component fails.
    void Walk(auto call, const char* callback) {
        // A walk inside a walk does nothing: Tidy would move the entries, and _next would start
        // again under the outer loop.
        if (_isWalking) return;
        Tidy();
        _isWalking = true;
        // One guard for the whole walk, which goes on behind a component that fails.
        _next = 0;
        // Taken once, so that the whole walk compares with the same moment: at 5.0 an entry that
        // sleeps until 5.0 is called, one that sleeps until 5.1 is not.
        const double now = Clock::Time();
        Component* called = nullptr;  // its memory lasts until the end of the frame
        while (_next < _entries.size()) {
            try {
                // _next moves on before the call. After an exception the outer loop thus continues
                // with the following entry instead of repeating the one that failed.
                while (_next < _entries.size()) {
                    const Entry& entry = _entries[_next++];
                    called = entry.Target;
                    if (called && entry.SleepsUntil <= now) call(*called);
                }
            } catch (...) {
                Log::Exception(std::current_exception(), PlaceOf(*called, callback));
            }
        }
        _isWalking = false;
    }

    void Clear() { *this = {}; }

private:
    struct Entry {
        // A plain pointer: RefreshComponent takes a component off the lists before it is buried,
        // and its memory goes later still.
        Component* Target;  // null once it has left
        int Order;
        int Id;
        double SleepsUntil = 0;
        bool operator<(const Entry& other) const {
            return Order != other.Order ? Order < other.Order : Id < other.Id;
        }
        // The Id alone will do for std::unique, as the Order comes from the type: two entries of
        // one component are sorted next to each other.
        bool operator==(const Entry& other) const { return Id == other.Id; }
    };
    static Entry EntryOf(const Component& component) {
        return {const_cast<Component*>(&component), component.GetType().Callbacks().Order,
                component.InstanceId()};
    }

    // Null for a component without an entry. lower_bound gives the first place that is not before
    // the key, which may belong to another component, hence the test of the Id.
    Entry* Find(const Component& component) {
        // Mostly it is the one that is being called.
        if (_next > 0 && _next <= _entries.size() && _entries[_next - 1].Target == &component)
            return &_entries[_next - 1];
        const Entry key = EntryOf(component);
        const auto found = std::lower_bound(_entries.begin(), _entries.end(), key);
        return found == _entries.end() || found->Id != key.Id ? nullptr : &*found;
    }

    // Must not run during a walk. The old entries are in order already, so just the new ones are
    // sorted and then merged in.
    void Tidy() {
        // Gaps go first: the old entry of a component that left and came back would otherwise stay
        // beside its new one, with the same Id.
        if (std::exchange(_hasGaps, false)) {
            std::erase_if(_entries, [](const Entry& entry) { return !entry.Target; });
        }
        if (_new.empty()) return;
        // A distance and not an iterator, because push_back may move the entries to other memory.
        const auto middle = std::ssize(_entries);
        for (const Ref<Component>& component : std::exchange(_new, {})) {
            // Here those drop out that were destroyed or stopped between Add and this walk.
            if (component && component->IsActiveAndEnabled()) _entries.push_back(EntryOf(*component));
        }
        // A component that was removed and added again since the last walk has two entries.
        std::sort(_entries.begin() + middle, _entries.end());
        _entries.erase(std::unique(_entries.begin() + middle, _entries.end()), _entries.end());
        std::inplace_merge(_entries.begin(), _entries.begin() + middle, _entries.end());
    }

    std::vector<Entry> _entries;
    std::vector<Ref<Component>> _new;
    std::size_t _next = 0;  // of the walk
    bool _hasGaps = false;
    bool _isWalking = false;
};

// The Ref doesn't keep its target alive. If that has gone by the time, DestroyNow gets an empty
// Ref and does nothing.
struct Destruction {
    Ref<Object> Target;
    double Time;
};

UpdateList fixedUpdates;
UpdateList updates;
UpdateList lateUpdates;
// Running components that haven't had their first frame. One that was stopped stays in here, and
// one that was stopped and started again is in here twice; RunFirstFrames sorts that out.
std::vector<Ref<Component>> beginners;
std::vector<Destruction> destructions;
// Retired objects whose memory may still be in use by code further up the stack.
std::vector<std::unique_ptr<Object>> graves;

// Empties the Refs to a whole subtree while it still stands in its list of siblings. A later entry
// of the same batch for one of its children then finds nothing to destroy.
void RetireAll(SceneObject& object) {
    for (const auto& component : object.Components()) component->Retire();
    for (const auto& child : object.Children()) RetireAll(*child);
    object.Retire();
}

// `change` is Add or Remove, applied to the lists whose callbacks the type has.
void ForListsOf(Component& component, void (UpdateList::*change)(Component&)) {
    const CallbackTraits& callbacks = component.GetType().Callbacks();
    if (callbacks.FixedUpdates) (fixedUpdates.*change)(component);
    if (callbacks.Updates) (updates.*change)(component);
    if (callbacks.LateUpdates) (lateUpdates.*change)(component);
}

// A callback that fails is logged, and the caller goes on as if it had returned; otherwise one
// component could leave a subtree half switched.
void Call(Component& component, void (Component::*callback)(), const char* name) {
    try {
        (component.*callback)();
    } catch (...) {
        Log::Exception(std::current_exception(), PlaceOf(component, name));
    }
}

int OrderOf(const Ref<Component>& component) { return component->GetType().Callbacks().Order; }

// Gives what the list owns at that address to the caller.
template <class T>
std::unique_ptr<T> TakeOut(std::vector<std::unique_ptr<T>>& list, const T& element) {
    // Searched from the end, where short-lived objects are, and where the destruction of a whole list begins.
    const auto found =
        std::find_if(list.rbegin(), list.rend(), [&](const auto& each) { return each.get() == &element; })
            .base() -
        1;
    // The element has to be in the list, as the search has no answer for a miss. The base of a
    // reverse iterator lies one place behind its element, hence the step back above.
    auto owned = std::move(*found);
    list.erase(found);
    return owned;
}

// The same for many, in one pass: one by one would take quadratic time.
std::vector<std::unique_ptr<SceneObject>> TakeOut(std::vector<std::unique_ptr<SceneObject>>& list,
                                                  std::vector<const SceneObject*> elements) {
    std::ranges::sort(elements);
    std::vector<std::unique_ptr<SceneObject>> owned;
    // Elements that stay are swapped forward to `end` and keep their order; the emptied pointers
    // gather behind. Without b, the list a b c becomes a c and an empty pointer, which is then
    // erased. Elements that aren't in the list are ignored.
    auto end = list.begin();
    for (auto& each : list) {
        if (std::ranges::binary_search(elements, each.get()))
            owned.push_back(std::move(each));
        else
            std::swap(*end++, each);
    }
    list.erase(end, list.end());
    return owned;
}

// Takes them off the list before any is carried out, so that callbacks can add to it freely. They
// keep the order in which they were asked for.
std::vector<Destruction> TakeDueDestructions() {
    std::vector<Destruction> due;
    std::erase_if(destructions, [&](const Destruction& destruction) {
        if (destruction.Time > Clock::Time()) return false;
        due.push_back(destruction);
        return true;
    });
    return due;
}

}  // namespace

void SceneTree::RefreshActivity(SceneObject& object) {
    // A child follows its parent, a root its scene. An object with neither is inactive, whatever
    // its own flag says.
    const bool isActive =
        object._isActive && !object._isDestroyed &&
        (object._parent ? object._parent->_isActiveInHierarchy : object._scene && object._scene->_isLoaded);
    // Below an object whose state stays the same nothing changes either, so the subtree needs no
    // visit.
    if (isActive == object._isActiveInHierarchy) return;
    std::vector<Ref<Component>> changed;
    changed.reserve(16);  // enough for most: effects and projectiles come and go all the time
    SetActivity(object, isActive, changed);
    Switch(changed, isActive);
}

void SceneTree::ActivateScene(Scene& scene) {
    // Comes first, because RefreshActivity asks for it when a callback changes a root.
    scene._isLoaded = true;
    std::vector<Ref<Component>> changed;
    // All roots get their flags before Switch runs the first callback, so each callback finds the
    // whole scene active.
    for (std::size_t i = 0; i < scene._roots.size(); ++i) {
        if (scene._roots[i]->_isActive) SetActivity(*scene._roots[i], true, changed);
    }
    Switch(changed, true);
}

// Sets flags and gathers, without any callback. The descent stops at a child that is switched off
// itself: it was inactive before and remains so.
void SceneTree::SetActivity(SceneObject& object, bool isActive, std::vector<Ref<Component>>& changed) {
    object._isActiveInHierarchy = isActive;
    for (const auto& component : object._components) changed.push_back(component.get());
    for (const auto& child : object._children) {
        const bool isChildActive = isActive && child->_isActive && !child->_isDestroyed;
        if (isChildActive != child->_isActiveInHierarchy) SetActivity(*child, isChildActive, changed);
    }
}

void SceneTree::Switch(std::vector<Ref<Component>>& components, bool isStarting) {
    // Starting goes by the order number. The sort is stable, so equal numbers keep the order of
    // the tree, parents before children. Stopping goes by the tree alone.
    if (isStarting) {
        std::stable_sort(components.begin(), components.end(),
                         [](const auto& a, const auto& b) { return OrderOf(a) < OrderOf(b); });
    }
    for (const Ref<Component>& component : components) {
        if (component) RefreshComponent(*component);
    }
}

// Compares what the component should be with what it is, and makes the callbacks for the
// difference; a second call without a change makes none.
void SceneTree::RefreshComponent(Component& component) {
    // A function, since OnCreated may disable or destroy the component and the answer has to be
    // found anew after it.
    const auto shouldRun = [&] {
        return component._isEnabled && !component._isDestroyed && component._owner &&
               component._owner->_isActiveInHierarchy;
    };
    const bool isInActiveObject = component._owner && component._owner->_isActiveInHierarchy;
    // Doesn't ask whether the component is enabled: a disabled one in an active object gets
    // OnCreated too, but not OnEnabled.
    if (isInActiveObject && !component._isCreated && !component._isDestroyed) {
        // Set before the call, like _isRunning below, so that a refresh from within the callback
        // doesn't repeat it.
        component._isCreated = true;
        Call(component, &Component::OnCreated, "OnCreated");
    }
    if (shouldRun() && !component._isRunning) {
        component._isRunning = true;
        if (component._hasStarted)
            ForListsOf(component, &UpdateList::Add);
        else
            beginners.push_back(&component);
        Call(component, &Component::OnEnabled, "OnEnabled");
    } else if (!shouldRun() && component._isRunning) {
        component._isRunning = false;
        if (component._hasStarted) ForListsOf(component, &UpdateList::Remove);
        // Disabling just the component leaves its routines running; they end when its object
        // becomes inactive. The last branch does the same for a component that wasn't running.
        if (!isInActiveObject) component.StopAllRoutines();
        Call(component, &Component::OnDisabled, "OnDisabled");
    } else if (!isInActiveObject) {
        component.StopAllRoutines();
    }
}

// Concerns Update alone; FixedUpdate and LateUpdate of a sleeping component go on.
void SleepUntil(const Component& component, double time) { updates.SleepUntil(component, time); }
void Wake(const Component& component) { updates.SleepUntil(component, 0); }
void WakeAll() { updates.WakeAll(); }

void SceneTree::RunFirstFrames() {
    if (beginners.empty()) return;
    std::vector<std::pair<int, Ref<Component>>> first;  // with their order
    // The list is emptied first, so components that start during these callbacks wait for the next
    // call.
    for (const Ref<Component>& component : std::exchange(beginners, {})) {
        if (component) first.emplace_back(OrderOf(component), component);
    }
    std::ranges::stable_sort(first, {},
                             [](const auto& each) { return std::pair(each.first, each.second.TargetId()); });
    for (const auto& [order, component] : first) {
        // Earlier callbacks may have destroyed or stopped it, and the second entry of a component
        // that is listed twice ends here.
        if (!component || !component->_isRunning || component->_hasStarted) continue;
        // Set before the callback: if that disables and enables the component, it goes to the
        // update lists and not back to the beginners.
        component->_hasStarted = true;
        ForListsOf(*component, &UpdateList::Add);
        Call(*component, &Component::OnFirstFrame, "OnFirstFrame");
    }
}

void SceneTree::RunFixedUpdates() {
    fixedUpdates.Walk([](Component& component) { component.FixedUpdate(); }, "FixedUpdate");
}

void SceneTree::RunUpdates() {
    updates.Walk([](Component& component) { component.Update(); }, "Update");
}

void SceneTree::RunLateUpdates() {
    lateUpdates.Walk([](Component& component) { component.LateUpdate(); }, "LateUpdate");
}

void SceneTree::NotifyPause(bool isPaused) {
    for (const Ref<Component>& component : Scenes::FindAll<Component>()) {
        if (!component || !component->_isRunning) continue;
        Guarded(component->GetType().Name() + ".OnApplicationPause",
                [&] { component->OnApplicationPause(isPaused); });
    }
}

void SceneTree::DestroyLater(const Ref<Object>& target, double delay) {
    if (!target) return;
    // A negative delay counts as none. Nothing ends here yet; that is left to RunDestructions.
    destructions.push_back({target, Clock::Time() + std::max(delay, 0.0)});
    if (const auto object = target.As<SceneObject>(); object && delay <= 0) object->_isEnding = true;
}

void SceneTree::RunDestructions() {
    // Callbacks may ask for more destructions: those belong to this frame too.
    for (auto due = TakeDueDestructions(); !due.empty(); due = TakeDueDestructions()) {
        // What has ended, by the lists of siblings that it leaves.
        OrderedMap<std::vector<std::unique_ptr<SceneObject>>*, std::vector<const SceneObject*>> lists;
        // The objects stay in their lists of siblings until all of the batch have ended, so that
        // each list is gone through just once, however many leave it.
        for (const Destruction& destruction : due) {
            const auto object = destruction.Target.As<SceneObject>();
            if (!object || !(object->_parent || object->_scene)) {
                DestroyNow(destruction.Target);
            } else if (!object->_isDestroyed && End(*object)) {
                lists[object->_parent ? &object->_parent->_children : &object->_scene->_roots].push_back(
                    object.Get());
                RetireAll(*object);
            }
        }
        // If a callback has buried the parent meanwhile, its list is empty, and the parent's
        // memory still lies in the graves.
        for (auto& [list, ended] : lists) {
            for (auto& object : TakeOut(*list, std::move(ended))) Bury(std::move(object));
        }
    }
    // Destructors, and the guards of waits that end with an object, may bury more.
    auto buried = std::exchange(graves, {});
    // The objects are freed from a vector of their own, so a destructor that buries something can
    // add to the graves. Those still kept go back for a later frame.
    std::erase_if(buried, [](const std::unique_ptr<Object>& object) { return !object->IsKept(); });
    graves.insert(graves.end(), std::make_move_iterator(buried.begin()),
                  std::make_move_iterator(buried.end()));
}

void SceneTree::DestroyNow(const Ref<Object>& target) {
    const auto object = target.As<SceneObject>();
    const auto component = target.As<Component>();
    // An object that has ended is detached only if End says that it still exists.
    if (object && (object->_parent || object->_scene)) {
        if (!object->_isDestroyed && End(*object)) Bury(Detach(*object));
    } else if (component) {
        if (!component->_isDestroyed) DestroyComponent(*component);
    } else if (target) {
        Log::Error("Only objects of a scene and their components can be destroyed this way.", target.Get());
    }
}

// Marks the whole subtree before the first callback, so that a callback that destroys part of it
// again has no effect.
void SceneTree::MarkDestroyed(SceneObject& object, std::vector<Ref<Component>>& components) {
    object._isDestroyed = true;
    for (const auto& component : object._components) components.push_back(component.get());
    for (const auto& child : object._children) MarkDestroyed(*child, components);
}

// The callbacks of both may destroy an object above, and thereby this one.

bool SceneTree::End(SceneObject& object) {
    const Ref<SceneObject> destroyed = &object;
    std::vector<Ref<Component>> components;
    components.reserve(16);
    MarkDestroyed(object, components);
    // Stops all components that run, so they get OnDisabled before the first OnDestroyed of the
    // subtree.
    RefreshActivity(object);
    for (const Ref<Component>& component : components) {
        if (component) EndComponent(*component);
    }
    return bool(destroyed);
}

void SceneTree::DestroyComponent(Component& component) {
    const Ref<Component> destroyed = &component;
    component._isDestroyed = true;
    RefreshComponent(component);
    // Needed here because the object may still be active, and then RefreshComponent lets the
    // routines go on.
    component.StopAllRoutines();
    EndComponent(component);
    // A callback may have destroyed the owner, which buried this component as well.
    if (!destroyed) return;
    if (component.GetType().Callbacks().IsPlacement) component._owner->_placement = nullptr;
    Bury(TakeOut(component._owner->_components, component));
}

void SceneTree::EndComponent(Component& component) {
    component._isDestroyed = true;
    RefreshComponent(component);
    // Goes to components that had OnCreated, and once at most, even if the end is reached by two
    // ways.
    if (std::exchange(component._isCreated, false)) Call(component, &Component::OnDestroyed, "OnDestroyed");
}

// Every component and child gets a grave of its own, so one that is still kept doesn't hold up the
// memory of the others. The links are cut because either side may be freed first. The conversion
// at the end picks the other overload; without it the function would call itself.
void SceneTree::Bury(std::unique_ptr<SceneObject> object) {
    for (auto& component : object->_components) Bury(std::move(component));
    for (auto& child : object->_children) Bury(std::move(child));
    object->_components.clear();
    object->_placement = nullptr;
    object->_children.clear();
    object->_parent = nullptr;
    Bury(std::unique_ptr<Object>(std::move(object)));
}

void SceneTree::Bury(std::unique_ptr<Object> object) {
    object->Retire();
    graves.push_back(std::move(object));
}

std::unique_ptr<SceneObject> SceneTree::Detach(SceneObject& object) {
    return TakeOut(object._parent ? object._parent->_children : object._scene->_roots, object);
}

// With a parent, `scene` is ignored; without one it must not be null. Activity isn't touched: that
// takes a RefreshActivity afterwards.
void SceneTree::Attach(std::unique_ptr<SceneObject> object, SceneObject* parent, const Ref<Scene>& scene) {
    object->_parent = parent;
    if (std::exchange(object->_isWatched, false)) object->WatchMoves();
    SetScene(*object, parent ? parent->_scene : scene);
    (parent ? parent->_children : scene->_roots).push_back(std::move(object));
}

void SceneTree::SetScene(SceneObject& object, const Ref<Scene>& scene) {
    // Relies on children having the scene of their parent: if this one fits, those below do too.
    if (object._scene == scene) return;
    object._scene = scene;
    for (const auto& child : object._children) SetScene(*child, scene);
}

// Drops everything without callbacks, and without asking whether an object is kept. Destructors
// may bury more, hence the loop, which frees each batch after the graves have a new vector.
void SceneTree::Reset() {
    destructions.clear();
    beginners.clear();
    fixedUpdates.Clear();
    updates.Clear();
    lateUpdates.Clear();
    while (!graves.empty()) std::exchange(graves, {});
}

}  // namespace ombrik
