#include "playtest/seen/Act.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <cmath>
#include <set>

#include "battlefield/stage/CharacterManager.h"
#include "battlefield/stage/GameStateManager.h"
#include "battlefield/units/TroopAIModule.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopHelper.h"
#include "battlefield/units/TroopMovementController.h"
#include "debug/scenes/BattleTrial.h"
#include "debug/simulator/FightSetup.h"
#include "items/definitions/ScriptableTroop.h"
#include "platform/content/Assets.h"
#include "platform/core/Clock.h"
#include "platform/data/Random.h"
#include "platform/data/Split.h"
#include "platform/draw/Renderer.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"
#include "platform/sound/AudioOutput.h"
#include "playtest/players/Hand.h"
#include "playtest/seen/Rounded.h"
#include "playtest/walks/Photographer.h"

namespace ombrik {

Fate::Fate(std::string name, const Ref<TroopController>& unit, bool isDummy)
    : _name(std::move(name)),
      _unit(unit),
      _isDummy(isDummy),
      _pace(Pace()),
      _from(unit->Owner()->Position()),
      _to(_from),
      _wasAlly(unit->IsAlly()) {
    _changes =
        unit->HealthController->OnHealthChanged.Add([this](const TroopHealthController& health, double now) {
            const double change = now - health.LastHealth();
            (change < 0 ? _blows : _cures) += change != 0;
            (change < 0 ? _damage : _healing) += std::abs(change);
        });
}

float Fate::Pace() const {
    return _unit->MovementController ? _unit->MovementController->MovementSpeed() : 0;
}

void Fate::Watch() {
    if (!_unit) return;
    if (_unit->Frozen())
        _frozen += Hand::Frame;
    else if (!_unit->CanExecuteSkill())
        _stunned += Hand::Frame;
    if (_pace > 0 && _unit->CanExecuteSkill()) {
        _slowest = std::min(_slowest, Pace() / _pace);
        _fastest = std::max(_fastest, Pace() / _pace);
    }
    _hasTurned = _hasTurned || _unit->IsAlly() != _wasAlly;
    _to = _unit->Owner()->Position();
    _health = _unit->HealthController->MaxHealth();
}

std::string Fate::ToText() const {
    std::string text;
    const auto add = [&]<class... Values>(bool isTrue, fmt::format_string<Values...> fact,
                                          Values&&... values) {
        if (isTrue) text += (text.empty() ? "" : ", ") + fmt::format(fact, std::forward<Values>(values)...);
    };
    constexpr float step = 0.1f;
    add(!_isDummy, "health {}", Rounded(_health));
    add(!_isDummy && _pace > 0, "pace {}", Rounded(_pace));
    add(_blows > 0, "{} x -{}", _blows, Rounded(_damage / _blows));
    add(_cures > 0, "{} x +{}", _cures, Rounded(_healing / _cures));
    add(std::abs(_to.X - _from.X) > step, "{} by {}", _to.X > _from.X ? "forwards" : "backwards",
        Rounded(std::abs(_to.X - _from.X)));
    add(_stunned > 0, "stunned for {} s", Rounded(_stunned));
    add(_frozen > 0, "frozen for {} s", Rounded(_frozen));
    add(_slowest < 1, "slowed to {} %", Rounded(_slowest * 100));
    add(_fastest > 1, "hurried to {} %", Rounded(_fastest * 100));
    add(_hasTurned, "possessed");
    add(!_unit || !_unit->IsAlive(), "dead");
    return text;
}

void Act::OpenBattlefield() {
    Engine::Reset();
    Photographer::OpenDisplay();  // else there would be few looks and sounds
    const auto loading = Scenes::Load("Battle");
    while (BattleTrial::Outcome().empty()) {
        Engine::Step(Hand::Frame);
        if (loading->IsDone()) loading->Done().Result();
    }
}

Act::Act() {
    GameStateManager::Instance()->SetGameState(GameState::Combat);
    Random::Shared().Seed(1);
    Random::Looks().Seed(1);
    AudioOutput::TakeOver([this](const AudioClip& clip) { _heard.insert(clip.Name()); });
}

Act::~Act() {
    _arrivals.clear();
    FightSetup::Clear();
    GameStateManager::Instance()->SetGameState(GameState::Store);
    AudioOutput::Mix().StopAll();
    constexpr double untilAllIsGone = 4;
    Play(untilAllIsGone);
    AudioOutput::TakeOver([](const AudioClip&) {});
}

Ref<TroopController> Act::Enter(const std::string& name, const std::string& kind, bool isAlly, Vec2 place) {
    const auto troop = Assets::Load<ScriptableTroop>("battle/troops/" + kind);
    const auto unit = FightSetup::Send(*troop, isAlly, 100, place);
    if (!name.empty()) _fates.emplace_back(name, unit, false);
    return unit;
}

Ref<TroopController> Act::EnterDummy(const std::string& name, bool isAlly, Vec2 place, double lost) {
    constexpr double health = 10'000;
    const auto unit = Enter("", "Caveman", isAlly, place);
    unit->TargetStrategy = TargetingStrategies::None;
    unit->AIModule->ForceUseSkills({});
    unit->MovementController->AddMovementBlocker(this);
    unit->HealthController->Initialize(health);
    if (lost > 0) unit->HealthController->IncrementHealth(-lost * health);
    _fates.emplace_back(name, unit, true);
    return unit;
}

void Act::Play(double seconds) {
    if (_arrivals.empty())
        for (const bool isAlly : {true, false})
            _arrivals.emplace_back(TroopHelper::GetCharacterManager(isAlly)->OnCharacterSpawned.Add(
                [this](const TroopController& unit) { ++_called[unit.Troop->Asset::Name()]; }));
    for (double passed = 0; passed < seconds - Hand::Frame / 2; passed += Hand::Frame) {
        Engine::Step(Hand::Frame);
        for (Fate& fate : _fates) fate.Watch();
        constexpr int between = 4;
        if (Clock::FrameCount() % between == 0) NoteSights();
    }
}

// Whatever isn't a part of the stage or of a unit's body.
void Act::NoteSights() {
    static const std::set<std::string> usual{"Armies", "Battlefield", "Contour", "HealthBar",
                                             "Shadow", "Tilt",        "Trial",   "UI"};
    for (const auto& look : Scenes::FindAll<Renderer>()) {
        Ref<SceneObject> part = look->Owner();
        while (part->Parent() && !part->Parent()->GetComponent<TroopController>()) part = part->Parent();
        if (!usual.contains(part->Name())) _seen.insert(part->Name());
    }
}

std::vector<std::pair<std::string, std::string>> Act::Facts() const {
    std::vector<std::pair<std::string, std::string>> facts;
    for (const Fate& fate : _fates) facts.emplace_back(fate.Name(), fate.ToText());
    std::string called;
    for (const auto& [kind, number] : _called) AddToList(called, fmt::format("{} {}", number, kind), ", ");
    facts.emplace_back("joined by", called);
    facts.emplace_back("heard", fmt::format("{}", fmt::join(_heard, ", ")));
    facts.emplace_back("seen", fmt::format("{}", fmt::join(_seen, ", ")));
    return facts;
}

std::string Act::ToText() const {
    std::string text;
    for (const auto& [who, what] : Facts())
        if (!what.empty()) text += fmt::format("    {}: {}\n", who, what);
    return text;
}

}  // namespace ombrik
