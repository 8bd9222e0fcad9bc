/*
 * Declares the simulator's screen and its three panels: one to choose the fighters, one for the
 * speed and one for the progress of a chain. The panels don't call each other; they report presses
 * through events, and whoever owns the screen subscribes to these and shows or hides the panels.
 * Initialize of the screen must run first, since it connects the buttons.
 */
#pragma once

#include <string>
#include <vector>

#include "debug/simulator/SimulatorFight.h"
#include "framework/screens/Screen.h"
#include "items/balancing/Components.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

class Button;
class Dropdown;
class EntityDataProvider;
class Text;
class TextInput;

// The choice of the two fighters, and their power.
class SimulatorConfigPanel : public Component {
    DESCRIBED_CLASS(SimulatorConfigPanel, Component)

public:
    Event<const SimulatorFightConfig&> OnStartPressed;
    Event<> OnLeavePressed;
    // Carries the chosen ally, the opponents of one category, and one power for them all.
    Event<const SimulatorChainConfig&> OnFightAllPressed;

    void Initialize();
    void Show() { Owner()->SetActive(true); }
    void Hide() { Owner()->SetActive(false); }
    // Zero, negative and infinite numbers give 100, too.
    static double ParsePower(const std::string& text);  // 100 if the text is no number

private:
    using Filter = bool (*)(TroopCategory);
    static bool IsRegularEnemy(TroopCategory category);
    static bool IsBoss(TroopCategory category) { return category == TroopCategory::Boss; }
    static bool IsStructure(TroopCategory category) { return category == TroopCategory::Structure; }

    void PopulateTroopDropdowns();
    void BindFightAll(Button& button, Filter filter);
    // In the order of _allTroops; empty if no troop passes the filter.
    std::vector<Ref<ScriptableTroop>> Opponents(Filter filter) const;
    SimulatorTroopEntry Ally() const;
    SimulatorTroopEntry Enemy() const;

    Ref<Dropdown> _allyDropdown, _enemyDropdown;
    Ref<TextInput> _allyPowerInput, _enemyPowerInput;
    Ref<Button> _startButton, _leaveButton;
    Ref<Button> _fightAllEnemiesButton, _fightAllBossesButton, _fightAllStructuresButton;
    // In the same order as the options of both dropdowns, whose values are indices into it.
    std::vector<Ref<ScriptableTroop>> _allTroops;
    // Not owned. It is null until Initialize, and Opponents needs it.
    const EntityDataProvider* _enemiesProvider = nullptr;
};

// The speed of the fight. A preserved speed is kept for the next fights of a chain.
class SimulatorSpeedPanel : public Component {
    DESCRIBED_CLASS(SimulatorSpeedPanel, Component)

public:
    // Factors of the normal speed, in the order of _speedButtons.
    static constexpr float SPEED_OPTIONS[] = {0.5f, 1, 2, 4};
    // The second option, which is 1, the normal speed.
    static constexpr std::size_t DEFAULT_SPEED_INDEX = 1;

    Event<> OnSkipPressed;

    void Initialize() { BindButtons(); }
    void Show(bool preserveSpeed);
    // Without `preserveSpeed` it also lifts the pause and gives the time scale back to the game.
    void Hide(bool preserveSpeed);
    // `index` must be below the number of SPEED_OPTIONS; it isn't checked.
    void SetSpeed(std::size_t index);
    void TogglePause() { SetPaused(!_isPaused); }
    static void RestoreTimescale();

private:
    void BindButtons();
    void SetPaused(bool isPaused);
    void ResetToDefaults();
    void HighlightActiveSpeed() const;

    Ref<Button> _pauseButton, _skipButton;
    Ref<Text> _pauseLabel;
    std::vector<Ref<Button>> _speedButtons;
    // Changed through SetPaused, which keeps the game and the label in step with it.
    bool _isPaused = false;
    std::size_t _activeSpeedIndex = DEFAULT_SPEED_INDEX;
};

// The progress of a chain of fights.
class SimulatorChainPanel : public Component {
    DESCRIBED_CLASS(SimulatorChainPanel, Component)

public:
    Event<> OnStopPressed;

    void Initialize();
    void Show() { Owner()->SetActive(true); }
    void Hide() { Owner()->SetActive(false); }
    // `number` counts from 1 and is printed as it is.
    void UpdateProgress(int number, int total, const std::string& opponent);

private:
    Ref<Text> _progressLabel;
    Ref<Button> _stopButton;
};

// Holds the panels and initialises them together; what their events lead to is decided by the
// subscribers.
class SimulatorScreen : public Screen {
    DESCRIBED_CLASS(SimulatorScreen, Screen)

public:
    Ref<SimulatorConfigPanel> ConfigPanel;
    Ref<SimulatorSpeedPanel> SpeedPanel;
    Ref<SimulatorChainPanel> ChainPanel;

    void Initialize();
};

}  // namespace ombrik
