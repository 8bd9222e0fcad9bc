#include "sdk_bridge/Grindle.h"

#include <optional>

#include "platform/core/Log.h"
#include "platform/data/JsonReader.h"
#include "platform/scene/Engine.h"
#include "platform/system/Build.h"
#include "sdk_bridge/LocalGrindleBackend.h"

namespace ombrik {

namespace {

struct State {
    std::unique_ptr<IGrindleBackend> Backend;
    std::optional<GrindleInitCallbackResult> InitResult;
    Event<GrindleInitCallbackResult> InitFinished;
    std::vector<Ref<Object>> Listeners;
};

State state;
const ResetHook reset([] { state = State(); });

}  // namespace

IGrindleBackend& Grindle::Backend() {
    if (!state.Backend) SetBackend(std::make_unique<LocalGrindleBackend>());
    return *state.Backend;
}

void Grindle::SetBackend(std::unique_ptr<IGrindleBackend> backend) {
    state.Backend = std::move(backend);
    state.Backend->Initialize([](const GrindleInitCallbackResult& result) {
        state.InitResult = result;
        state.InitFinished.Raise(result);
    });
}

const GrindleInitCallbackResult* Grindle::InitResult() {
    Backend();
    return state.InitResult ? &*state.InitResult : nullptr;
}

Event<GrindleInitCallbackResult>& Grindle::InitFinished() { return state.InitFinished; }

void Grindle::OnGameInteractable() { Backend().OnGameInteractable(); }

std::string Grindle::Version() { return build::Version(); }

std::unique_ptr<IRemoteConfig> Grindle::GetItemOrDefault(const Type& type) {
    const auto create = [&] {
        return std::unique_ptr<IRemoteConfig>(&dynamic_cast<IRemoteConfig&>(*type.Create().release()));
    };
    auto record = create();
    if (const Json* values = Backend().FindRemoteItem(type.Name())) {
        try {
            JsonReader().Read(*record, *values);
        } catch (const Error& error) {
            Log::Error("Remote configuration of " + type.Name() + " cannot be read: " + error.what());
            return create();
        }
    }
    return record;
}

void Grindle::RegisterIAPListener(const Ref<Object>& listener) { state.Listeners.push_back(listener); }

}  // namespace ombrik
