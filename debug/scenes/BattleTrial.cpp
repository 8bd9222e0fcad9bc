#include "debug/scenes/BattleTrial.h"

#include <algorithm>

#include "actions/blessings/BlessingsService.h"
#include "battlefield/actions/blackboard/Parameter.h"
#include "battlefield/actions/runtime/ActionSequenceRunner.h"
#include "battlefield/projectiles/ProjectileService.h"
#include "battlefield/spells/ReleaseSpell.h"
#include "battlefield/stage/CharacterManager.h"
#include "battlefield/stage/GameStateManager.h"
#include "battlefield/structures/SiegeTowerService.h"
#include "battlefield/targeting/TargetingService.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopHelper.h"
#include "board/production/GearTroopSpawnerController.h"
#include "common/names/ItemNames.h"
#include "debug/simulator/FightSetup.h"
#include "framework/BaseGameContext.h"
#include "framework/RemoteConfigService.h"
#include "framework/ServiceDependencyResolver.h"
#include "framework/UpdateService.h"
#include "framework/localization/LocalizationService.h"
#include "framework/notifications/NotificationService.h"
#include "framework/sequences/SequenceService.h"
#include "items/balancing/DataProvider.h"
#include "items/definitions/ScriptableTroop.h"
#include "items/skills/CurrencyService.h"
#include "platform/content/Assets.h"
#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/Random.h"
#include "platform/data/Split.h"
#include "platform/draw/WorldText.h"
#include "platform/input/Input.h"
#include "platform/scene/Engine.h"
#include "run/rules/GameplayService.h"

namespace ombrik {

DESCRIBE(BattleContext)
DESCRIBE(BattleTrial, _outcomeText, _spawner)

namespace {

BattleTrial::Plan plan;
std::string outcome;
double foughtSeconds = 0;
constexpr const char* CantBegin = "The battle can't begin; the log says why.";
const ResetHook reset([] {
    plan = {};
    outcome.clear();
});

}  // namespace

Task<> BattleContext::InitializeAsync() {
    try {
        co_await StartServices();
        _isReady = true;
    } catch (...) {
        outcome = CantBegin;
        throw;
    }
}

Task<> BattleContext::StartServices() {
    std::vector<Ref<IService>> services;
    const auto construct = [&](auto service) {
        services.emplace_back(service.get());
        _ownedServices.push_back(std::move(service));
    };
    construct(std::make_unique<SequenceService>());
    construct(std::make_unique<RemoteConfigService>());
    construct(std::make_unique<NotificationService>());
    construct(std::make_unique<BlessingsService>());
    construct(std::make_unique<LocalizationService>());
    construct(std::make_unique<GameplayService>());
    construct(std::make_unique<SiegeTowerService>());
    construct(std::make_unique<TargetingService>());
    construct(std::make_unique<ProjectileService>());
    construct(std::make_unique<DataProvider>());
    construct(std::make_unique<CurrencyService>());
    const Ref<IService> updateService = GetService<UpdateService>();
    for (const auto& service : ServiceDependencyResolver::Resolve(services, {updateService}))
        _serviceLocator.Add(service);
    co_await _serviceLocator.InitializeAsync();
}

void BattleTrial::Prepare(Plan newPlan) { plan = std::move(newPlan); }
const std::string& BattleTrial::Outcome() { return outcome; }
double BattleTrial::FoughtSeconds() { return foughtSeconds; }

void BattleTrial::OnFirstFrame() {
    for (const bool isAlly : {true, false})
        TroopHelper::GetCharacterManager(isAlly)->OnCharacterKilled.Add(this, &BattleTrial::NoteEscape);
    StartRoutine(Begin());
}

Routine BattleTrial::Begin() {
    co_await wait::Until([] { return BaseGameContext::Instance().As<BattleContext>()->IsReady(); });
    FightSetup::Clear();
    co_await wait::NextFrame();
    _outcomeText->SetText("");
    outcome.clear();
    Random::Shared().Seed(static_cast<std::uint64_t>(plan.Seed));
    _spawner->AllySpawnDetails = plan.Battle.Allies;
    _spawner->EnemySpawnDetails = plan.Battle.Enemies;
    GameStateManager::Instance()->SetGameState(GameState::Combat);
    const bool isReady = Guarded("releasing the armies", [&] {
        GivePowers();
        Release(plan.Battle.Allies, true);
        Release(plan.Battle.Enemies, false);
    });
    if (!isReady) {
        outcome = CantBegin;
        co_return;
    }
    if (!plan.Battle.Allies.empty() || !plan.Battle.Enemies.empty()) {
        const SkillSystemData keysOfCode;  // counts as a second use of keys that only code reads or writes
        for (const std::string& slip : AParameter::LikelySlips()) Log::Warning(slip);
    }
    _start = Clock::Time();
    _escapedAllies.clear();
    _escapedEnemies.clear();
    _nextSpells.clear();
    for (const auto& spell : plan.Battle.Spells) _nextSpells.push_back(_start + spell.Seconds);
    _isFighting = true;
}

void BattleTrial::GivePowers() {
    for (const auto& power : std::exchange(_powers, {})) {
        Cancel(power);
        power->Cleanup();
    }
    if (!_gear) {
        const auto object = SceneObject::Create("Gear", Owner());
        object->SetActive(false);  // it doesn't stand on a board
        _gear = object->AddComponent<GearTroopSpawnerController>();
    }
    for (const auto& [definition, level] : plan.Battle.Powers) {
        const auto parameters = definition->CreateParameters();
        parameters->SetParameter(SkillSystemData().Gear, Ref<GearController>(_gear));
        _powers.push_back(std::make_shared<ActionSequenceRunner>(
            definition->GetActions(level), LiveContext{_player.References(), parameters},
            NameOf(definition->Id)));
        Run(_powers.back());
    }
}

// Sends the units in rows of four, beginning at the edge of the field.
void BattleTrial::Release(const std::vector<CombatSpawnerTestController::SpawnDetail>& army, bool isAlly) {
    const auto side = TroopHelper::GetCharacterManager(isAlly);
    constexpr int rank = 4;
    int count = 0;
    for (const auto& units : army) {
        for (int i = 0; i < units.Num; ++i, ++count) {
            const int row = count / rank;
            Vec2 place = side->GetSpawnPositionAwayFromLast();
            place.X += side->GetSideDirection() * 0.7f * static_cast<float>(row);
            const auto unit = _spawner->Spawn(units, isAlly, place);
            if (isAlly) _gear->CharacterSpawned.Raise(*unit);
        }
    }
}

void BattleTrial::CastSpells() {
    const auto& spells = plan.Battle.Spells;
    for (std::size_t i = 0; i < spells.size(); ++i) {
        if (Clock::Time() < _nextSpells[i]) continue;
        _nextSpells[i] += spells[i].Seconds;
        // Released above the middle, because some spells strike right below.
        ReleaseSpell({.Template = Assets::Load<SceneObject>("battle/spells/" + spells[i].Name),
                      .Position = {0, 3, 0},
                      .Power = 100,
                      .Caster = std::make_shared<SpellCaster>(0.0f),
                      .Sender = Owner()});
    }
}

void BattleTrial::NoteEscape(TroopController& troop) {
    if (!troop.IsAlive() || !troop.IsPastKillPosition(troop.Owner()->Position().X)) return;
    (troop.IsAlly() ? _escapedAllies : _escapedEnemies).push_back(troop.Troop->Asset::Name());
}

void BattleTrial::Update() {
    if (!_isFighting) {
        if (!outcome.empty() && Input::IsPointerPressed()) StartRoutine(Begin());
        return;
    }
    CastSpells();
    bool allies = FightSetup::Stands(true), enemies = FightSetup::Stands(false);
    if (allies && enemies && Clock::Time() - _start < plan.LongestTime) return;
    allies = allies || !_escapedAllies.empty();
    enemies = enemies || !_escapedEnemies.empty();
    End(allies == enemies ? "Nobody" : allies ? "Allies" : "Enemies", allies != enemies);
}

void BattleTrial::End(const std::string& winner, bool isDecided) {
    _isFighting = false;
    foughtSeconds = Clock::Time() - _start;
    std::vector<std::pair<std::string, int>> left;
    const auto count = [&](const std::string& name) {
        const auto known = std::ranges::find(left, name, &std::pair<std::string, int>::first);
        if (known == left.end())
            left.emplace_back(name, 1);
        else
            ++known->second;
    };
    for (const bool isAlly : {true, false}) {
        for (const auto& troop : TroopHelper::GetAllyTroops(isAlly)) {
            if (troop && troop->IsAlive()) count(troop->Troop->Asset::Name());
        }
        for (const std::string& name : isAlly ? _escapedAllies : _escapedEnemies)
            count(name + " that got past");
    }
    std::string names;
    for (const auto& [name, number] : left) AddToList(names, Format("{0} {1}", number, name), ", ");
    if (left.empty()) names = "none";
    const bool isOne = left.size() == 1 && left[0].second == 1;
    outcome = Format("{0} won {1} {2:0.0} s: {3} {4} left.", winner, isDecided ? "after" : "within",
                     foughtSeconds, names, isOne ? "is" : "are");
    _outcomeText->SetText(outcome);
}

}  // namespace ombrik
