/*
 * Switches a scene between its modes. Each mode gets a callback into the manager, so that
 * ChangeMode on a mode ends up here: the old mode is left, then the new one is looked up and
 * entered.
 */
#include "framework/modes/ModeManager.h"

#include <algorithm>

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(Mode)
DESCRIBE(ModeManager, _modes, _initialMode)

void Mode::OnEnter() {
    if (!std::exchange(_initialized, true)) Initialize();
    _isActive = true;
    OnEnterInternal();
}

void Mode::OnExit() {
    _isActive = false;
    OnExitInternal();
}

void ModeManager::OnCreated() {
    Singleton::OnCreated();
    if (!IsInstance()) return;
    // The list is emptied first, since AddMode appends to _modes again, which would upset a loop
    // over that same vector.
    for (const auto& mode : std::exchange(_modes, {})) AddMode(mode);
    _currentMode = _initialMode;
    _currentMode->OnEnter();
}

void ModeManager::AddMode(const Ref<Mode>& mode) {
    mode->Setup([this](const Type& type) { ChangeMode(type); });
    _modes.push_back(mode);
}

void ModeManager::ChangeMode(const Type& type) {
    if (_currentMode) _currentMode->OnExit();
    // Compares the exact type: a mode derived from the requested type is not found.
    const auto next =
        std::ranges::find_if(_modes, [&](const auto& mode) { return &mode->GetType() == &type; });
    if (next == _modes.end()) {
        Log::Error(Format("Mode of type {0} not found.", type.Name()), this);
        return;
    }
    _currentMode = *next;
    _currentMode->OnEnter();
}

}  // namespace ombrik
