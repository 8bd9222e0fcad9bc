/*
 * Builds the developers' menu once and then opens and closes it. OnCreated closes the window,
 * connects buttons and tabs, makes a section for each module and adds the switches of the settings
 * page. ShowWindow and HideWindow are counterparts: they switch the root, block or free input on
 * the grid under the same token, and tell each section, which passes it on to its module.
 */
#include "debug/menu/CheatMenu.h"

#include "debug/menu/CheatEnabler.h"
#include "debug/menu/DebugCustomUtility.h"
#include "debug/options/DebugOptionsPanel.h"
#include "framework/BaseGameContext.h"
#include "framework/modes/ModeManager.h"
#include "platform/data/Describe.h"
#include "platform/scene/Scene.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "platform/ui/controls/Toggle.h"
#include "sdk_bridge/CheatSettings.h"
#include "sdk_bridge/SdkDebugger.h"

namespace ombrik {

DESCRIBE(CheatMenu::Tab, Button, Window)
DESCRIBE(CheatMenu, _cheatSettings, _tabs, _root, _openCheatMenuButton, _exitButton, _backdrop,
         _cheatModulesRoot, _cheatModuleWindow, _editorMenuLevelSelection, _editorMenuPreciseLevelSelection,
         _settingsRoot, _settingsTogglePrefab, OpenOptions, OpenSdkDebugger)

namespace {
constexpr const char* Token = "CheatMenu";
}

void CheatMenu::OnCreated() {
    // No sections exist yet, so this first closing reaches no module's OnMenuDeactivated.
    HideWindow();
    _openCheatMenuButton->Clicked.Add(this, &CheatMenu::ShowWindow);
    _exitButton->Clicked.Add(this, &CheatMenu::HideWindow);
    _backdrop->Clicked.Add(this, &CheatMenu::HideWindow);
    MapTabs();
    InitCheats();
    InitSettings();
}

void CheatMenu::MapTabs() {
    // Each listener keeps its own copy of the tab, so it doesn't rely on the elements of _tabs
    // staying in place.
    for (const Tab& tab : _tabs)
        tab.Button->Clicked.Add(this, [this, tab] { SelectTab(tab.Button, tab.Window); });
    // Needs at least one tab, as front() of an empty vector is undefined.
    SelectTab(_tabs.front().Button, _tabs.front().Window);
}

void CheatMenu::SelectTab(const Ref<Button>& button, const Ref<SceneObject>& page) {
    for (const Tab& tab : _tabs) {
        tab.Window->SetActive(tab.Window == page);
        const float light = tab.Button == button ? 1 : 0.5f;
        tab.Button->Owner()->GetComponent<Image>()->SetColor({light, light, light, 1});
    }
}

void CheatMenu::InitCheats() {
    const auto modeManager = Scenes::FindFirst<ModeManager>(true);
    for (const auto& module : DebugCustomUtility::GetAllCustomDebugger()) {
        // The sections are made in the order of the list, so the page shows them by priority and
        // then by title.
        _cheats.push_back(Instantiate(_cheatModuleWindow, _cheatModulesRoot));
        Guarded(module->Title(), [&] {
            _cheats.back()->Initialize(_cheatSettings, *module, modeManager, [this] { HideWindow(); });
        });
    }
}

void CheatMenu::InitSettings() {
    for (const std::string& name : _cheatSettings->Cheats) {
        AddSetting(name, CheatSettings::IsCheatEnabled(name), [name](bool isOn) {
            // Stored first, because RefreshVisibility reads this switch again through
            // ShouldBeVisible.
            CheatSettings::EnableCheat(name, isOn);
            for (const auto& enabler : Scenes::FindAll<CheatEnabler>()) {
                if (enabler->FeatureName() == name) enabler->RefreshVisibility();
            }
        });
    }
    AddSetting("Allow Funnel Tracking", CheatSettings::IsFunnelTrackingEnabled(),
               &CheatSettings::EnableFunnelTracking);
    AddSetting("Is Minor", CheatSettings::IsMinorEnabled(), &CheatSettings::EnableIsMinor);
}

void CheatMenu::AddSetting(const std::string& label, bool isOn, std::function<void(bool)> changed) {
    const auto toggle = Instantiate(_settingsTogglePrefab, _settingsRoot);
    // Set before the listener is added, so that showing the stored value doesn't call changed.
    toggle->Toggle->SetIsOn(isOn);
    toggle->Toggle->ValueChanged.Add(this, std::move(changed));
    toggle->Text->SetText(label);
}

void CheatMenu::ShowWindow() {
    _root->SetActive(true);
    BaseGameContext::BlockInputOnGrid(Token);
    for (const auto& section : _cheats) section->OnMenuActive(true);
}

void CheatMenu::HideWindow() {
    _root->SetActive(false);
    // This also runs on creation and when the component is disabled, so it can come without a
    // ShowWindow before it.
    BaseGameContext::UnblockInputOnGrid(Token);
    DeactivateLevelSelection();
    for (const auto& section : _cheats) section->OnMenuActive(false);
}

void CheatMenu::OpenOptions() { DebugOptionsPanel::Open(); }
void CheatMenu::OpenSdkDebugger() { SdkDebugger::TryOpen(); }

}  // namespace ombrik
