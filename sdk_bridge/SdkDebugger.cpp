/*
 * Collects the classes derived from CustomDebugger as pages and draws one page at a time. TryOpen
 * instantiates the prefab; OnCreated creates and sorts the pages and gives each a tab that calls
 * ShowPage. ShowPage lets the page fill its DebuggerScreen, and Add makes a row of each widget.
 */
#include "sdk_bridge/SdkDebugger.h"

#include <algorithm>

#include "platform/content/Assets.h"
#include "platform/data/Describe.h"
#include "platform/scene/Scene.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "platform/ui/controls/Toggle.h"
#include "sdk_bridge/AccessProcess.h"

namespace ombrik {

DESCRIBE(CustomDebugger)
DESCRIBE(SdkDebugger, _title, _image, _tabs, _content, _buttonTemplate, _toggleTemplate, _labelTemplate,
         Close)

bool SdkDebugger::TryOpen() {
    if (!AccessProcess::IsGranted() || Scenes::FindFirst<SdkDebugger>()) return false;
    // OnCreated ends with ShowPage(0), whose at() throws on an empty list, so nothing is opened
    // without a page.
    if (Type::DerivedFrom(CustomDebugger::StaticType()).empty()) return false;
    Instantiate(Assets::Load<SceneObject>("sdk/Debugger"));
    return true;
}

void SdkDebugger::OnCreated() {
    for (const Type* type : Type::DerivedFrom(CustomDebugger::StaticType())) {
        std::unique_ptr<CustomDebugger> page(&dynamic_cast<CustomDebugger&>(*type->Create().release()));
        _pages.push_back({std::move(page), {}});
    }
    // Pages with equal order indices keep the order in which DerivedFrom gave them.
    std::ranges::stable_sort(_pages, [](const Page& a, const Page& b) {
        return a.Source->GetOrderIndex() < b.Source->GetOrderIndex();
    });
    for (int i = 0; i < std::ssize(_pages); ++i) {
        const auto tab = Instantiate(_buttonTemplate, _tabs);
        tab->GetComponentInChildren<Text>()->SetText(_pages[i].Source->GetTitle());
        // The index stays right because _pages doesn't change after the sort.
        tab->GetComponent<Button>()->Clicked.Add(this, [this, i] { ShowPage(i); });
    }
    ShowPage(0);
}

void SdkDebugger::ShowPage(int index) {
    Page& page = _pages.at(index);
    _shown = index;
    if (!page.IsSetUp || page.Source->ReSetupScreenOnShown()) {
        // SetupScreen appends widgets, so without this a page that is set up again would show its
        // old ones too.
        page.Screen = {};
        page.Source->SetupScreen(page.Screen);
        page.IsSetUp = true;
    }
    _title->SetText(page.Source->GetTitle());
    _image->Owner()->SetActive(bool(page.Screen.Image));
    _image->SetSprite(page.Screen.Image);
    while (_content->ChildCount() > 0) DestroyNow(_content->Child(0));
    for (const DebuggerScreen::Widget& widget : page.Screen.Widgets) Add(widget);
}

void SdkDebugger::Add(const DebuggerScreen::Widget& widget) {
    // Press wins over Switch, and a widget with neither becomes a label.
    const auto kind = widget.Press ? _buttonTemplate : widget.Switch ? _toggleTemplate : _labelTemplate;
    const auto row = Instantiate(kind, _content);
    row->GetComponentInChildren<Text>()->SetText(widget.Value.empty() ? widget.Label
                                                                      : widget.Label + ": " + widget.Value);
    if (widget.Press) row->GetComponent<Button>()->Clicked.Add(this, widget.Press);
    if (widget.Switch) {
        const auto toggle = row->GetComponentInChildren<Toggle>();
        // Set silently and before the handler is added, so that showing a toggle doesn't run
        // Switch. IsOn must be set wherever Switch is, as calling an empty std::function throws.
        toggle->SetIsOnWithoutNotify(widget.IsOn());
        toggle->ValueChanged.Add(this, widget.Switch);
    }
}

void SdkDebugger::Close() { Destroy(Owner()); }

}  // namespace ombrik
