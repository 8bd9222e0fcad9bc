/*
 * Connects the buttons and inputs of the simulator's panels with their events, and controls the
 * speed of the game. The configuration panel turns the dropdowns and power texts into configs at
 * the moment of a press. The speed panel writes straight to WorldSettingsManager, so its changes
 * last until RestoreTimescale takes them back.
 */
#include "debug/simulator/SimulatorScreen.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "battlefield/units/TroopController.h"
#include "items/balancing/DataProvider.h"
#include "items/definitions/ScriptableTroop.h"
#include "platform/content/Assets.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/Numbers.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "platform/ui/controls/Dropdown.h"
#include "platform/ui/controls/TextInput.h"
#include "run/WorldSettingsManager.h"

namespace ombrik {

DESCRIBE(SimulatorConfigPanel, _allyDropdown, _enemyDropdown, _allyPowerInput, _enemyPowerInput, _startButton,
         _leaveButton, _fightAllEnemiesButton, _fightAllBossesButton, _fightAllStructuresButton)
DESCRIBE(SimulatorSpeedPanel, _pauseButton, _skipButton, _pauseLabel, _speedButtons)
DESCRIBE(SimulatorChainPanel, _progressLabel, _stopButton)
DESCRIBE(SimulatorScreen, ConfigPanel, SpeedPanel, ChainPanel)

void SimulatorScreen::Initialize() {
    // To be called once: another call would add the click handlers and the troops a second time.
    ConfigPanel->Initialize();
    SpeedPanel->Initialize();
    ChainPanel->Initialize();
}

// Who fights

void SimulatorConfigPanel::Initialize() {
    // The provider and the troops must be there before BindFightAll, which already looks for
    // opponents to decide whether its button can be pressed.
    _enemiesProvider = &GetDataProvider()->Enemies();
    PopulateTroopDropdowns();
    _startButton->Clicked.Add(this, [this] { OnStartPressed.Raise({{Ally()}, {Enemy()}}); });
    _leaveButton->Clicked.Add(this, [this] { OnLeavePressed.Raise(); });
    BindFightAll(*_fightAllEnemiesButton, &IsRegularEnemy);
    BindFightAll(*_fightAllBossesButton, &IsBoss);
    BindFightAll(*_fightAllStructuresButton, &IsStructure);
}

void SimulatorConfigPanel::PopulateTroopDropdowns() {
    std::vector<Dropdown::Option> options;
    for (const auto& troop : Assets::LoadAll<ScriptableTroop>("battle/troops")) {
        // Skipped in both lists alike, because the value of a dropdown is used as an index into
        // _allTroops.
        if (!troop->troopController) continue;
        _allTroops.push_back(troop);
        options.push_back({troop->Asset::Name(), nullptr});
    }
    _allyDropdown->SetOptions(options);
    _enemyDropdown->SetOptions(options);
}

void SimulatorConfigPanel::BindFightAll(Button& button, Filter filter) {
    button.SetInteractable(!Opponents(filter).empty());
    // The opponents are collected again at each press. Of the chosen enemy only the power is used,
    // and it applies to the whole chain.
    button.Clicked.Add(this, [this, filter] {
        OnFightAllPressed.Raise({Ally(), Opponents(filter), Enemy().Power});
    });
}

bool SimulatorConfigPanel::IsRegularEnemy(TroopCategory category) {
    constexpr std::array regular{TroopCategory::Grunt, TroopCategory::Ranger, TroopCategory::Brute,
                                 TroopCategory::Healer, TroopCategory::Special};
    return std::ranges::find(regular, category) != regular.end();
}

std::vector<Ref<ScriptableTroop>> SimulatorConfigPanel::Opponents(Filter filter) const {
    std::vector<Ref<ScriptableTroop>> opponents;
    for (const auto& troop : _allTroops) {
        // Troops without an entry in the enemy data can still be chosen in the dropdowns, but
        // don't appear in any chain.
        const auto* data = _enemiesProvider->TryGet<TroopComponent>(troop->troopController->ItemID());
        if (data && filter(data->TroopCategory)) opponents.push_back(troop);
    }
    return opponents;
}

SimulatorTroopEntry SimulatorConfigPanel::Ally() const {
    // `at` throws if the dropdown's value is no valid index, for example when there are no troops.
    return {_allTroops.at(static_cast<std::size_t>(_allyDropdown->Value())),
            ParsePower(_allyPowerInput->GetText())};
}

SimulatorTroopEntry SimulatorConfigPanel::Enemy() const {
    return {_allTroops.at(static_cast<std::size_t>(_enemyDropdown->Value())),
            ParsePower(_enemyPowerInput->GetText())};
}

double SimulatorConfigPanel::ParsePower(const std::string& text) {
    const auto power = ParseDouble(text);
    // "250" gives 250, while "0", "-5" and text that can't be parsed give 100. An infinite or
    // undefined value is refused, too.
    return power && std::isfinite(*power) && *power > 0 ? *power : 100;
}

// How fast

void SimulatorSpeedPanel::BindButtons() {
    _pauseButton->Clicked.Add(this, &SimulatorSpeedPanel::TogglePause);
    _skipButton->Clicked.Add(this, [this] { OnSkipPressed.Raise(); });
    // The position of a button in the list selects its speed, so there must be no more buttons
    // than SPEED_OPTIONS has entries.
    for (std::size_t i = 0; i < _speedButtons.size(); ++i)
        _speedButtons[i]->Clicked.Add(this, [this, i] { SetSpeed(i); });
}

void SimulatorSpeedPanel::SetSpeed(std::size_t index) {
    _activeSpeedIndex = index;
    // Stays on until RestoreTimescale turns it off.
    WorldSettingsManager::SetDebugOverrideTimescale(true);
    WorldSettingsManager::Instance()->SetBaseTimeScaleSpeed(SPEED_OPTIONS[index]);
    HighlightActiveSpeed();
}

void SimulatorSpeedPanel::HighlightActiveSpeed() const {
    constexpr Color yellow{1, 0.92156863f, 0.015686275f, 1};
    for (std::size_t i = 0; i < _speedButtons.size(); ++i)
        _speedButtons[i]->SetNormalColor(i == _activeSpeedIndex ? yellow : Color{});
}

void SimulatorSpeedPanel::SetPaused(bool isPaused) {
    _isPaused = isPaused;
    // The pause is set under this name, and RestoreTimescale must use the same one to lift it.
    WorldSettingsManager::Instance()->SetPause(isPaused, "Simulator");
    // The label names what the next press does, not the current state.
    _pauseLabel->SetText(isPaused ? "Play" : "Pause");
}

void SimulatorSpeedPanel::Show(bool preserveSpeed) {
    Owner()->SetActive(true);
    // If the speed is preserved, a pause is kept as well.
    if (!preserveSpeed) ResetToDefaults();
}

void SimulatorSpeedPanel::ResetToDefaults() {
    SetPaused(false);
    SetSpeed(DEFAULT_SPEED_INDEX);
}

void SimulatorSpeedPanel::Hide(bool preserveSpeed) {
    Owner()->SetActive(false);
    if (preserveSpeed) return;
    // The order matters: SetSpeed turns the override on, and RestoreTimescale then turns it off.
    // Resetting first also brings the label and the highlighted button back to their defaults for
    // the next Show.
    ResetToDefaults();
    RestoreTimescale();
}

// Static, so it works without a panel, but it leaves a panel's label, highlight and fields as they
// are.
void SimulatorSpeedPanel::RestoreTimescale() {
    const auto settings = WorldSettingsManager::Instance();
    settings->SetPause(false, "Simulator");
    settings->SetBaseTimeScaleSpeed(1);
    WorldSettingsManager::SetDebugOverrideTimescale(false);
}

// How far

void SimulatorChainPanel::Initialize() {
    _stopButton->Clicked.Add(this, [this] { OnStopPressed.Raise(); });
}

void SimulatorChainPanel::UpdateProgress(int number, int total, const std::string& opponent) {
    // The second of five fights is shown as "Fight 2/5", followed by the opponent.
    _progressLabel->SetText(Format("Fight {0}/{1} — {2}", number, total, opponent));
}

}  // namespace ombrik
