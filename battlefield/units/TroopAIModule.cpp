/*
 * Decides which skill a unit uses and when it stops walking. Update starts the first skill in the
 * list that can be executed, then sets or lifts the movement blocker, and returns the time until
 * which it has nothing more to check. Skills and the stop condition share one set of parameters,
 * which the constructor fills before it builds them. The end of a skill, a new one or a changed
 * cooldown calls WakeAIModule, so that the unit doesn't wait for that time.
 */
#include "battlefield/units/TroopAIModule.h"

#include <algorithm>
#include <limits>
#include <set>

#include "battlefield/stage/CameraManager2D.h"
#include "battlefield/structures/SiegeTowerService.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopMovementController.h"
#include "battlefield/units/TroopStatsModule.h"
#include "common/names/ItemNames.h"
#include "items/balancing/EntityDataProvider.h"
#include "items/definitions/ScriptableTroop.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/scene/Engine.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(TroopAIModuleData, StopMovementCondition, Skills)
DESCRIBE(TroopAIModule)

namespace {

constexpr float Forever = std::numeric_limits<float>::max();
constexpr float MovementBlockerInterval = 0.1f;

// Whether a unit is still outside of the field, on its own side. Nobody can strike it there.
bool IsComingIn(bool isAlly, Vec3 position) {
    const auto camera = CameraManager2D::Instance();
    // An ally comes from the left of the camera and an enemy from the right, so one that has left
    // at the far edge doesn't count.
    return !camera->IsInBounds(position) && isAlly == (position.X < camera->Owner()->Position().X);
}

std::set<const SkillData*> incompleteSkills;  // whose missing values have been logged
const ResetHook reset([] { incompleteSkills.clear(); });

}  // namespace

TroopAIModule::TroopAIModule(TroopController& troop, const TroopAIModuleData& data)
    : _troop(troop), _siegeTowerService(GetSiegeTowerService()) {
    for (const auto& skill : data.Skills) SetParameters(*skill);
    for (const auto& skill : data.Skills) _skills.push_back(CreateSkill(skill));
    if (data.StopMovementCondition) {
        _stopMovementCondition = data.StopMovementCondition->Create(
            {{this, &troop, Ref<IStatHolder>(troop.StatsModule.get())}, Parameters});
    }
}

void TroopAIModule::SetParameters(const SkillData& data) {
    static const ParametersComponent none;
    const auto* values = _troop.Provider->TryGet<ParametersComponent>(_troop.ItemID());
    try {
        Parameters->SetParameters(data.ConfigParameters, values ? *values : none);
    } catch (const std::exception& error) {
        // The error isn't passed on, so the skill is still created.
        if (!incompleteSkills.insert(&data).second) return;  // logged once: all units of this kind lack it
        Log::Error(Format("assets/{0}.json: skill [{1}], by the row of {2}: {3}",
                          _troop.Troop ? _troop.Troop->Path() : "", data.Name, NameOf(_troop.ItemID()),
                          error.what()),
                   &_troop);
    }
}

TroopAIModule::LiveSkill TroopAIModule::CreateSkill(std::shared_ptr<const SkillData> data) {
    const Ref<IStatHolder> stats = _troop.StatsModule.get();
    const auto& definition = _troop.Troop;
    const SkillReferences references{
        definition ? definition->Asset::Name() : _troop.Name(), {this, &_troop, stats}, this};
    auto use = std::make_shared<Skill>(*data, references, Parameters);
    return {std::move(data), std::move(use)};
}

void TroopAIModule::AddSkill(std::shared_ptr<const SkillData> data, bool addFirst) {
    SetParameters(*data);
    // The place in the list is the priority, as the first skill that can be executed wins.
    // SetParameters reads the data before they are moved here.
    _skills.insert(addFirst ? _skills.begin() : _skills.end(), CreateSkill(std::move(data)));
    _skillsWaitUntil = 0;
    _troop.WakeAIModule();
}

// A skill that is running goes on to its end, since _activeSkill holds its own reference.
void TroopAIModule::RemoveSkill(std::string_view name, bool logIfNotFound) {
    const auto found =
        std::ranges::find(_skills, name, [](const LiveSkill& skill) { return skill.Data->Name; });
    if (found != _skills.end())
        _skills.erase(found);
    else if (logIfNotFound)
        Log::Error("Tried to remove skill " + std::string(name), &_troop);
}

std::shared_ptr<Skill> TroopAIModule::GetSkill(std::string_view name) const {
    const auto found =
        std::ranges::find(_skills, name, [](const LiveSkill& skill) { return skill.Data->Name; });
    return found == _skills.end() ? nullptr : found->Use;
}

void TroopAIModule::ForceUseSkills(const std::vector<std::shared_ptr<const SkillData>>& skills) {
    _skills.clear();
    for (const auto& skill : skills) AddSkill(skill);
}

float TroopAIModule::Update() {
    RefreshActiveSkill();
    RefreshMovementBlocker();
    // Nothing to check until the skill completes, which wakes the module.
    if (HasActiveSkill()) return Forever;
    if (!_stopMovementCondition) return _skillsWaitUntil;
    constexpr float shortly = 0.001f;  // shortly before that time it checks in every frame
    // After a check at 10.0 this gives 10.099, unless a skill is due earlier.
    return std::min(_skillsWaitUntil, _lastMovementBlockerCheck + MovementBlockerInterval - shortly);
}

void TroopAIModule::RefreshActiveSkill() {
    if (HasActiveSkill() || static_cast<float>(Clock::Time()) < _skillsWaitUntil) return;
    // _skillsWaitUntil is left as it is, so the next Update tries again.
    if (_troop.MovementController && IsComingIn(IsAlly(), Position())) return;
    // Lowered to the earliest time among the skills that can't be executed yet: 12 if they wait
    // until 12 and 15. Without skills it stays at Forever.
    _skillsWaitUntil = Forever;
    for (const LiveSkill& skill : _skills) {
        if (!skill.Use->CanExecute()) {
            _skillsWaitUntil = std::min(_skillsWaitUntil, skill.Use->WaitsUntil());
            continue;
        }
        _skillsWaitUntil = 0;
        // During a skill RefreshMovementBlocker returns early, so a blocker left here would last
        // at least as long as the skill.
        if (_troop.MovementController) _troop.MovementController->RemoveMovementBlocker(&_troop);
        _activeSkill = skill;
        // Registered before Execute, so that a skill which completes within that call is noticed.
        _activeSkillCompletes = skill.Use->OnComplete.Add([this] {
            _activeSkillCompletes = {};
            _activeSkill = {};
            _troop.WakeAIModule();
        });
        // The handler clears _activeSkill, so this copy keeps the skill alive until Execute
        // returns.
        std::shared_ptr(_activeSkill.Use)->Execute();
        return;
    }
}

void TroopAIModule::RefreshMovementBlocker() {
    const auto now = static_cast<float>(Clock::Time());
    if (HasActiveSkill() || now - _lastMovementBlockerCheck < MovementBlockerInterval ||
        !_stopMovementCondition)
        return;
    const auto movement = _troop.MovementController.Get();
    if (!movement) return;
    _lastMovementBlockerCheck = now;
    const bool isBehindTower = IsAlly() && _siegeTowerService->IsBehindPlayerTower(Position().X);
    // At the far end it would leave the field if it didn't stop, so there it goes on for a while.
    constexpr float patience = 15;
    // Last in view at 20, it can be held until 35; after that it walks on even if the condition is
    // met.
    if (CameraManager2D::Instance()->IsInBounds(Position())) _lastInView = now;
    // The troop is the key here, while ForcedMovementModule uses itself, so neither lifts the
    // other's blocker.
    if (_stopMovementCondition->CheckOnce() && !isBehindTower && !IsComingIn(IsAlly(), Position()) &&
        now - _lastInView < patience)
        movement->AddMovementBlocker(&_troop);
    else
        movement->RemoveMovementBlocker(&_troop);
}

void TroopAIModule::Interrupt() {
    // The copy keeps the skill alive if its cancelling clears _activeSkill.
    if (const auto skill = _activeSkill.Use) skill->Cancel();
}

void TroopAIModule::OnCooldownChanged() {
    // Times already taken from WaitsUntil rest on the old cooldown, so the skills look again and
    // the list is gone through anew.
    for (const LiveSkill& skill : _skills) skill.Use->LookAgain();
    _skillsWaitUntil = 0;
    _troop.WakeAIModule();
}

void TroopAIModule::Dispose() {
    // The running skill is cancelled before any skill is disposed of.
    Interrupt();
    for (const LiveSkill& skill : _skills) skill.Use->Dispose();
    if (_stopMovementCondition) _stopMovementCondition->Disable();
    UnhookAllTriggers();
}

// These read the unit each time, so the skills see its present values.
double TroopAIModule::Power() const { return _troop.Power; }
bool TroopAIModule::IsAlly() const { return _troop.IsAlly(); }
float TroopAIModule::Width() const { return _troop.Data.Width; }
Vec3 TroopAIModule::Position() const { return _troop.Owner()->Position(); }
Ref<IStatHolder> TroopAIModule::StatHolder() const { return Ref(_troop.StatsModule.get()); }
float TroopAIModule::GetKillPositionX() const { return _troop.KillPositionX(); }

}  // namespace ombrik
