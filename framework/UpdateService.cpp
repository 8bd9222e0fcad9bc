#include "framework/UpdateService.h"

#include <algorithm>

#include "platform/core/Clock.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(UpdateService)

namespace {

template <class T>
void AddTo(std::vector<Ref<T>>& list, const Ref<Object>& object) {
    const auto entry = object.As<T>();
    if (entry && std::find(list.begin(), list.end(), entry) == list.end()) list.push_back(entry);
}

// From the end, so that an entry may leave during its own tick; others may leave too, hence the check.
template <class T, class Tick>
void Walk(std::vector<Ref<T>>& list, Tick tick) {
    for (std::size_t i = list.size(); i-- > 0;) {
        if (i >= list.size()) continue;
        if (const Ref<T> entry = list[i])
            tick(*entry);
        else
            list.erase(list.begin() + static_cast<std::ptrdiff_t>(i));
    }
}

}  // namespace

void UpdateService::Register(const Ref<Object>& object) {
    AddTo(_updates, object);
    AddTo(_lateUpdates, object);
    AddTo(_fixedUpdates, object);
}

void UpdateService::Unregister(const Ref<Object>& object) {
    std::erase(_updates, object.As<IUpdate>());
    std::erase(_lateUpdates, object.As<ILateUpdate>());
    std::erase(_fixedUpdates, object.As<IFixedUpdate>());
}

Task<> UpdateService::InitializeAsync() {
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
