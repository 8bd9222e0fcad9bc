/*
 * Keeps three lists of objects, one for each kind of tick, and walks the matching one in Update,
 * LateUpdate and FixedUpdate. Register finds out once per class which lists an object belongs in.
 * The lists may change while they are walked, because ticked objects can register and unregister
 * others; Walk is written for that.
 */
#include "framework/UpdateService.h"

#include <algorithm>
#include <typeindex>
#include <unordered_map>

#include "platform/core/Clock.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(UpdateService)

namespace {

template <class T>
void AddTo(std::vector<Ref<T>>& list, const Ref<Object>& object, bool isOne) {
    // The search runs only for objects that implement the interface and is linear in the length of
    // the list.
    if (isOne && std::find(list.begin(), list.end(), object) == list.end()) list.push_back(object.As<T>());
}

// The interfaces that a class implements. They are cached, since asking each object takes long, and there are
// hundreds of projectiles.
struct Ticks {
    bool Updates, LateUpdates, FixedUpdates;
};
const Ticks& TicksOf(const Object& object) {
    static std::unordered_map<std::type_index, Ticks> known;
    const auto found = known.find(typeid(object));
    if (found != known.end()) return found->second;
    const Ticks ticks{dynamic_cast<const IUpdate*>(&object) != nullptr,
                      dynamic_cast<const ILateUpdate*>(&object) != nullptr,
                      dynamic_cast<const IFixedUpdate*>(&object) != nullptr};
    // The returned reference points into the map and outlasts later insertions, since an
    // unordered_map does not move its elements when it rehashes.
    return known.emplace(typeid(object), ticks).first->second;
}

// Walks backwards, so that an entry can be removed during its own update. Others may be removed, too, hence the check.
template <class T, class Tick>
void Walk(std::vector<Ref<T>>& list, Tick tick) {
    for (std::size_t i = list.size(); i-- > 0;) {
        // If the entry at index 4 of five removes itself and another one, three are left: index 3
        // is skipped and the walk goes on at 2.
        if (i >= list.size()) continue;
        if (const Ref<T> entry = list[i])
            tick(*entry);
        else
            list.erase(list.begin() + static_cast<std::ptrdiff_t>(i));
    }
}

}  // namespace

void UpdateService::Register(const Ref<Object>& object) {
    if (!object) return;
    const Ticks& ticks = TicksOf(*object);
    AddTo(_updates, object, ticks.Updates);
    AddTo(_lateUpdates, object, ticks.LateUpdates);
    AddTo(_fixedUpdates, object, ticks.FixedUpdates);
}

// Needs no look at the class: erasing from a list that does not hold the object changes nothing,
// so a repeated call is harmless.
void UpdateService::Unregister(const Ref<Object>& object) {
    std::erase(_updates, object);
    std::erase(_lateUpdates, object);
    std::erase(_fixedUpdates, object);
}

Task<> UpdateService::InitializeAsync() {
    // There is nothing to wait for. The walks do not consult this flag.
    _isInitialized = true;
    return Task<>::Completed();
}

void UpdateService::Update() {
    Walk(_updates, [](IUpdate& entry) { entry.Update(static_cast<float>(Clock::DeltaTime())); });
}

void UpdateService::LateUpdate() {
    Walk(_lateUpdates, [](ILateUpdate& entry) { entry.LateUpdate(static_cast<float>(Clock::DeltaTime())); });
}

void UpdateService::FixedUpdate() {
    Walk(_fixedUpdates,
         [](IFixedUpdate& entry) { entry.FixedUpdate(static_cast<float>(Clock::FixedDeltaTime())); });
}

}  // namespace ombrik
