#pragma once

#include <optional>
#include <string>
#include <unordered_map>
#include <utility>
#include <vector>

#include "framework/screens/Screen.h"

namespace ombrik {

// Shows one of its screens at a time: opening one closes the other. A screen may hold a system of its own.
//
// Its screens are the children of its object. Authored ones are found by their exact class, those that
// AddScreens makes by the id given there.
class ScreenSystem : public Component {
    DESCRIBED_CLASS(ScreenSystem, Component)

public:
    // Null, with a warning in the log, when there is none.
    template <class T>
    Ref<T> GetScreen() const {
        return Find(T::StaticType(), true).template As<T>();
    }
    template <class T>
    Ref<T> TryGetScreen() const {
        return Find(T::StaticType(), false).template As<T>();
    }
    template <class T>
    bool IsScreenOpened() const {
        return _currentScreen && &_currentScreen->GetType() == &T::StaticType();
    }

    // Each returns the opened screen. If there is none, it returns null and changes nothing.
    template <class T>
    Ref<T> Open() {
        return Open(GetScreen<T>().template As<Screen>()).template As<T>();
    }
    Ref<Screen> Open(Ref<Screen> screen);
    Ref<Screen> Open(const std::string& id);
    Ref<Screen> OpenPreviousScreen() { return Open(_previousScreen); }  // twice: back to the present one
    void CloseCurrentScreen();

    // Makes one screen of each template. Those that were there are no longer found.
    void AddScreens(const std::vector<std::pair<std::string, Ref<Screen>>>& templates);
    // Makes one more, beside the authored ones.
    void AddScreen(const Ref<Screen>& screenTemplate);
    // Starts the initialisation of each screen that is IInitializable.
    void InitializeAllScreens();

    Event<Ref<Screen>> OnScreenOpened;
    Event<Ref<Screen>> OnScreenClosed;

    void OnCreated() override;

private:
    void Enter(const Ref<Screen>& screen);
    Ref<Screen> Find(const Type& type, bool warns) const;

    std::vector<Ref<Screen>> _screens;
    std::unordered_map<const Type*, Ref<Screen>> _screenToScreen;
    std::optional<std::unordered_map<std::string, Ref<Screen>>> _screensByID;  // none before AddScreens
    Ref<Screen> _currentScreen;
    Ref<Screen> _previousScreen;
};

}  // namespace ombrik
