/*
 * Shows the debug options as a panel with a dropdown of groups and one section per category. Open
 * creates the container before the panel, since OnCreated reads it; ShowGroup then copies the
 * options of the chosen group into Sections, which build the controls. Each control writes through
 * its option and registers a function that reads the value back. A change only sets _nextRefresh
 * to 0, so the next Update redraws the shown values.
 */
#include "debug/options/DebugOptionsPanel.h"

#include <algorithm>

#include "debug/menu/ACheatModule.h"
#include "debug/menu/CheatMenu.h"
#include "debug/menu/ToolReport.h"
#include "debug/menu/Window.h"
#include "framework/BaseGameContext.h"
#include "framework/modes/ModeManager.h"
#include "platform/content/Assets.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/TextInput.h"
#include "platform/ui/controls/Toggle.h"
#include "platform/ui/layout/LayoutElement.h"
#include "sdk_bridge/AccessProcess.h"
#include "sdk_bridge/CheatSettings.h"

namespace ombrik {

DESCRIBE(DebugOptionsPanel, _groups, _section, _sections, Close)

namespace {

// Blocking and unblocking the grid must use the same token.
constexpr const char* Token = "DebugOptions";

// Lives apart from the panel, so a panel that is created anew finds the same options, and with
// them the values that their fields keep.
std::unique_ptr<DebugOptionsContainer> container;
const ResetHook reset([] { container.reset(); });

// "Template/Slot 0" belongs to the group "Template".
std::string GroupOf(const DebugOption& option) {
    // Without a slash, find returns npos and substr takes the whole text, so "Blessings" is a
    // group of its own.
    return option.Category.substr(0, option.Category.find('/'));
}

// Numbers are rounded to three places, which hides the noise of repeated steps:
// 0.15000000000000002 is shown as 0.15. AddField compares against this text too.
std::string ToShownText(const Json& value) {
    if (value.IsString()) return value.AsString();
    return value.IsNumber() ? NumberToText(Round(value.AsDouble(), 3)) : value.ToText();
}

}  // namespace

// The options of one category. Without a DESCRIBE line it isn't listed as a module of the debug menu.
class DebugOptionsPanel::Section : public ACheatModule {
public:
    // The options must not be empty, because Title reads the first one. ShowGroup sees to that.
    Section(std::vector<DebugOption> options, std::function<void()> changed)
        : _options(std::move(options)), _changed(std::move(changed)) {}

    std::string Title() const override { return _options.front().Category; }
    void InitializeModule(Cheat::Window& window) override {
        for (const DebugOption& option : _options) Add(window, option);
    }
    void Refresh() const {
        for (const auto& refresh : _refreshes) refresh();
    }

private:
    // The order of the cases matters. A button has neither Get nor Set, so it must be recognised
    // first; taken for a text, it would call an empty Get. Only when Run, a missing Set and
    // Choices are ruled out does the current value decide between a switch and a field.
    void Add(Cheat::Window& window, const DebugOption& option) {
        const std::string label = option.Label.empty() ? option.Member : option.Label;
        if (option.Run) {
            window.AddButton(label, [this, &option] {
                option.Run();
                _changed();
            });
        } else if (!option.Set) {
            const auto text = window.AddLabel("")->Text;
            Follow(option, [=](const Json& value) { text->SetText(label + ": " + ToShownText(value)); });
        } else if (!option.Choices.empty()) {
            AddChoices(window, option, label);
        } else if (const Json value = option.Get(); value.GetKind() == Json::Kind::Bool) {
            const auto toggle =
                window.AddToggle(label, value.AsBool(), [=, this](bool isOn) { Set(option, isOn); })->Toggle;
            Follow(option, [=](const Json& now) { toggle->SetIsOnWithoutNotify(now.AsBool()); });
        } else {
            AddField(window, option, label);
        }
    }

    void AddChoices(Cheat::Window& window, const DebugOption& option, const std::string& label) {
        window.BeginHorizontal();
        window.AddLabel(label);
        const auto choose = [=, this](int index) { Set(option, option.Choices.at(index)); };
        const auto dropdown = window.AddDropdown(option.Choices, choose)->Dropdown;
        window.EndHorizontal();
        Follow(option, [=](const Json& value) {
            // The dropdown works with positions, the option with texts. Of the choices A, B and C,
            // the value "B" selects position 1.
            const auto chosen = std::ranges::find(option.Choices, value.AsString());
            dropdown->SetValueWithoutNotify(static_cast<int>(chosen - option.Choices.begin()));
        });
    }

    void AddField(Cheat::Window& window, const DebugOption& option, const std::string& label) {
        const bool isNumber = option.Get().IsNumber();
        window.BeginHorizontal();
        // A single space asks for no label at all. An empty label wouldn't do, since Add replaces
        // it with the member's name.
        if (label != " ") window.AddLabel(label);
        // The value is read when the button is pressed, so steps build on the latest one: with a
        // step of 10, 30 becomes 40 or 20. A step of 0 means that there are no buttons.
        const auto addStep = [&](const char* sign, double step) {
            if (option.Step == 0) return;
            const auto button =
                window.AddButton(sign, [=, this] { Set(option, option.Get().AsDouble() + step); });
            button->LayoutElement()->SetSize(LayoutAxis::Horizontal, {96, 96, 0});
        };
        addStep("−", -option.Step);
        const auto field = window.AddInputfield("")->InputField;
        if (isNumber) field->SetContentType(ContentType::DecimalNumber);
        addStep("+", option.Step);
        window.EndHorizontal();
        field->EndEdit.Add(&*field, [=, this](const std::string& text) {
            // Leaving the field unchanged must not write anything. A stored 0.12345 is shown as
            // 0.123, and writing that back would lose the other digits.
            if (text == ToShownText(option.Get())) return;
            const auto number = ParseDouble(text);
            if (!isNumber)
                Set(option, text);
            else if (number)
                Set(option, *number);
            else
                _changed();  // shows the old value again
        });
        Follow(option, [=](const Json& value) {
            // While someone is typing, the text stays as it is; otherwise the refresh each second
            // would overwrite the input.
            if (!field->IsFocused()) field->SetTextWithoutNotify(ToShownText(value));
        });
    }

    // The refresh follows because the setter may not have taken the value. If access has ended,
    // for example, it does nothing, and the control goes back to what Get returns.
    void Set(const DebugOption& option, const Json& value) const {
        ToolReport::Run(option.Member, [&] { option.Set(value); });
        _changed();
    }
    // Keeps a reference to the option, so it may only be given elements of _options, which is
    // const and lives as long as the section. The first call fills the control at once.
    void Follow(const DebugOption& option, std::function<void(const Json&)> show) {
        _refreshes.emplace_back([&option, show] { show(option.Get()); });
        _refreshes.back()();
    }

    const std::vector<DebugOption> _options;
    const std::function<void()> _changed;
    std::vector<std::function<void()>> _refreshes;
};

void DebugOptionsPanel::Open() {
    const auto menu = Scenes::FindFirst<CheatMenu>(true);
    if (!AccessProcess::IsGranted() || !menu) return;
    auto panel = Scenes::FindFirst<DebugOptionsPanel>(true);
    if (!panel) {
        if (!container) container = std::make_unique<DebugOptionsContainer>();
        panel = Instantiate(Assets::Load<DebugOptionsPanel>("debug/Options"), menu->Owner());
    }
    panel->Owner()->SetActive(true);
}

void DebugOptionsPanel::Hide() {
    if (const auto panel = Scenes::FindFirst<DebugOptionsPanel>(true)) panel->Owner()->SetActive(false);
}

void DebugOptionsPanel::OnCreated() {
    // Compares only with the last name, so it relies on the container's sorting to keep the
    // categories of a group together.
    for (const DebugOption& option : container->Options()) {
        if (_names.empty() || _names.back() != GroupOf(option)) _names.push_back(GroupOf(option));
    }
    std::vector<Dropdown::Option> groups;
    for (const std::string& name : _names) groups.push_back({.Text = name});
    _groups->SetOptions(std::move(groups));
    _groups->ValueChanged.Add(this, &DebugOptionsPanel::ShowGroup);
    ShowGroup(0);
    AccessProcess::DisposeAccessButton().Add(this, [] { Hide(); });
}

// Replaces the sections shown. The loop collects options until the category changes, and show
// turns them into a section; the group "Template" gives one for Load and one for each slot. The
// last category has no successor to trigger this, hence the final call.
void DebugOptionsPanel::ShowGroup(int index) {
    for (const auto& section : _sections->Children()) Destroy(&*section);
    _shown.clear();
    std::vector<DebugOption> category;
    const auto show = [&] {
        if (category.empty()) return;
        // The window gets a reference to this module. It stays valid while _shown grows, because
        // the vector holds pointers. The exchange also leaves category empty for the next section.
        _shown.push_back(
            std::make_unique<Section>(std::exchange(category, {}), [this] { _nextRefresh = 0; }));
        Instantiate(_section, _sections)
            ->Initialize(Assets::Load<CheatSettings>("debug/Settings"), *_shown.back(),
                         ModeManager::Instance(), &Hide);
    };
    for (const DebugOption& option : container->Options()) {
        if (GroupOf(option) != _names.at(index)) continue;
        if (!category.empty() && category.front().Category != option.Category) show();
        category.push_back(option);
    }
    show();
}

void DebugOptionsPanel::Refresh() {
    for (const auto& section : _shown) section->Refresh();
}

void DebugOptionsPanel::OnEnabled() {
    BaseGameContext::BlockInputOnGrid(Token);
    // Values may have changed while the panel was hidden, so it doesn't wait for the next Update.
    Refresh();
}

// Refreshes values that change by themselves, such as clocks.
void DebugOptionsPanel::Update() {
    // Unscaled time keeps the refresh going once a second even if the game's time scale is 0.
    if (Clock::UnscaledTime() < _nextRefresh) return;
    _nextRefresh = Clock::UnscaledTime() + 1;
    Refresh();
}

void DebugOptionsPanel::OnDisabled() {
    // The context may already be gone when the panel is disabled.
    if (BaseGameContext::Instance()) BaseGameContext::UnblockInputOnGrid(Token);
}

}  // namespace ombrik
