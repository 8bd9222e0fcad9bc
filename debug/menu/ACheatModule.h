#pragma once

#include <string>

#include "framework/modes/ModeManager.h"
#include "platform/core/Ref.h"
#include "platform/data/Described.h"
#include "platform/data/Geometry.h"

namespace ombrik {

class Sprite;

namespace Cheat {
class Window;
}

// A section of the debug menu. There is one for each class that derives from this and has a DESCRIBE line; it
// needn't be registered. In an unnamed namespace the compiler misses a forgotten line. The module lives as long
// as the program, but its window only as long as a menu: so InitializeModule runs for each menu, and has to
// replace all widgets that the module keeps.
class ACheatModule : public Described {
    DESCRIBED_CLASS(ACheatModule, Described)

public:
    virtual std::string Title() const { return "Cheat"; }
    virtual int Priority() const { return 0; }  // sections with lower numbers come first
    virtual Ref<Sprite> Icon() const { return nullptr; }
    virtual Color BackgroundColor() const;

    virtual void InitializeModule(Cheat::Window& window) = 0;  // runs for each new menu
    virtual void OnMenuActivated() {}                          // each time the menu opens
    virtual void OnMenuDeactivated() {}
    virtual void Dispose() {}

    // Whether the section is there while the menu is open.
    bool IsShowable() const { return _showReason; }
    void SetIsShowable(bool isShown);

    void Initialize(Cheat::Window& window, const Ref<ModeManager>& modeManager);  // called by the window

protected:
    // For OnMenuActivated: the section is there only while the player is in that mode, such as the lobby.
    template <class T>
    void ShowOnlyIn() {
        SetIsShowable(_modeManager && _modeManager->CurrentMode().template As<T>());
    }

    Ref<Cheat::Window> _window;
    Ref<ModeManager> _modeManager;

private:
    bool _showReason = true;
};

}  // namespace ombrik
