/*
 * Keeps a set of screens, of which at most one is current. Authored children are entered by class
 * when the system is created, while AddScreens fills a map by id; both ways of opening meet in
 * Open with a screen. That closes the current screen before it shows the new one, and listeners
 * may step in between.
 */
#include "framework/screens/ScreenSystem.h"

#include "framework/IService.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(ScreenSystem)

void ScreenSystem::OnCreated() {
    if (_screensByID) return;  // a parent that was created earlier has added screens already
    for (const auto& child : Owner()->Children()) {
        if (const auto screen = child->GetComponent<Screen>()) Enter(screen);
    }
}

void ScreenSystem::Enter(const Ref<Screen>& screen) {
    _screens.push_back(screen);
    // The key is the runtime class, so asking for a base class finds nothing, and a second screen
    // of the same class takes the first one's place.
    _screenToScreen[&screen->GetType()] = screen;
    screen->Owner()->SetActive(false);
}

void ScreenSystem::AddScreen(const Ref<Screen>& screenTemplate) {
    Enter(Instantiate(screenTemplate, Owner()));
}

Ref<Screen> ScreenSystem::Find(const Type& type, bool warns) const {
    const auto found = _screenToScreen.find(&type);
    if (found != _screenToScreen.end()) return found->second;
    if (warns) Log::Warning(Format("Screen of type {0} not found in the dictionary.", type.Name()), this);
    return nullptr;
}

Ref<Screen> ScreenSystem::Open(Ref<Screen> screen) {
    // The parameter is a copy for a reason: OpenPreviousScreen passes _previousScreen, which
    // CloseCurrentScreen overwrites. Opening the current screen again raises no events.
    if (!screen || screen == _currentScreen) return screen;
    CloseCurrentScreen();
    if (_currentScreen) return screen;  // a listener has opened another screen
    _currentScreen = screen;
    screen->Open();
    OnScreenOpened.Raise(screen);
    return screen;
}

Ref<Screen> ScreenSystem::Open(const std::string& id) {
    if (!_screensByID) {
        Log::Error("No screens have been added to the ScreenSystem.", this);
        return nullptr;
    }
    const auto found = _screensByID->find(id);
    if (found == _screensByID->end()) {
        Log::Error("Screen with ID " + id + " not found in the dictionary.", this);
        return nullptr;
    }
    return Open(found->second);
}

void ScreenSystem::CloseCurrentScreen() {
    if (!_currentScreen) return;
    // Cleared before the screen closes, so a listener that calls CloseCurrentScreen again finds
    // nothing to close.
    const Ref<Screen> screen = _previousScreen = std::exchange(_currentScreen, nullptr);
    screen->Close();
    OnScreenClosed.Raise(screen);
}

void ScreenSystem::AddScreens(const std::vector<std::pair<std::string, Ref<Screen>>>& templates) {
    _screensByID.emplace();
    _screens.clear();
    for (const auto& [id, screenTemplate] : templates) {
        const Ref<Screen> screen = Instantiate(screenTemplate, Owner());
        _screens.push_back(screen);
        _screensByID->insert_or_assign(id, screen);
    }
    // Goes through the list and not the map: of two templates with the same id the map keeps only
    // the later, but both screens must be hidden.
    for (const Ref<Screen>& screen : _screens) screen->Owner()->SetActive(false);
}

void ScreenSystem::InitializeAllScreens() {
    for (const Ref<Screen>& screen : _screens) {
        // Started without waiting, so the screens may still be initialising when this returns.
        if (const auto initializable = screen.As<IInitializable>()) initializable->InitializeAsync().Forget();
    }
}

}  // namespace ombrik
