#pragma once

#include <memory>
#include <string>
#include <vector>

#include "debug/options/DebugOptionsContainer.h"
#include "platform/scene/Component.h"

namespace ombrik {

class Dropdown;

namespace Cheat {
class Window;
}

// Lists the options of a DebugOptionsContainer: one group of categories at a time, in sections like those of the debug menu.
class DebugOptionsPanel : public Component {
    DESCRIBED_CLASS(DebugOptionsPanel, Component)

public:
    // Shows it over everything else while there is access. The panel is created when it is first opened.
    static void Open();
    static void Hide();  // keeps its state

    void Close() { Hide(); }

    void OnCreated() override;
    void OnEnabled() override;
    void Update() override;
    void OnDisabled() override;

private:
    class Section;
    void ShowGroup(int index);
    void Refresh();

    Ref<Dropdown> _groups;
    Ref<Cheat::Window> _section;  // the template
    Ref<SceneObject> _sections;
    std::vector<std::string> _names;
    std::vector<std::unique_ptr<Section>> _shown;
    double _nextRefresh = 0;
};

}  // namespace ombrik
