/*
 * Answers questions about the pegs and gears of the built board, places single gears on it, and
 * passes changes and warnings on. Lookups rest on AllPegs, and several of them call Initialize
 * first, so that an early question builds the board instead of finding it empty. The const ones
 * don't, and see whatever is there. Gears are reached through their pegs by ForEachGear.
 * GearChanged tells them of a change but doesn't renew the chains, so BoardHasChanged has to come
 * before it when a chain is affected.
 */
#include "board/grid/GearGridController.h"

#include <algorithm>

#include "battlefield/stage/IRun.h"
#include "board/grid/GearPeg.h"
#include "board/grid/GearRotationModule.h"
#include "board/grid/GearSpinnerController.h"
#include "board/grid/ScriptableGridData.h"
#include "board/input/GearInputController.h"
#include "board/input/GearPlacementModule.h"
#include "board/modules/GearLockModule.h"
#include "board/modules/GearMergeModule.h"
#include "board/modules/GearVariableStateModule.h"
#include "board/production/GearSpawnerController.h"
#include "board/production/ProductionFeedback.h"
#include "common/utility/MiscUtility.h"
#include "framework/RemoteConfigService.h"
#include "framework/notifications/NotificationService.h"
#include "framework/notifications/Notifications.h"
#include "items/definitions/ScriptableGear.h"
#include "persistence/PlayerLevel.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/Random.h"
#include "platform/draw/SpriteRenderer.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Scene.h"

namespace ombrik {

DESCRIBE(GearGridController, rotationOffsetPer, _nearestPegDistanceChecker, _offsetPerPeg, _offsetPerPegAB,
         _pegSpawningTransform, _middleTargetPositionForPegsTransform, (_spinnerPrefab, Optional),
         (defaultGridData, Optional), (_gemGearPrefab, Optional), (_beltRenderer, Optional))

namespace {

// Takes a gear that isn't null. A spawner that shows 0 doesn't count, nor does a gear of another
// kind.
bool Produces(const Ref<GearController>& gear) {
    const auto* spawner = gear->As<GearSpawnerController>();
    return spawner && spawner->LastDisplayValue() > 0;
}

}  // namespace

// What stands where

Ref<GearPeg> GearGridController::TryGetPegFromIndex(Cell index) {
    Initialize();
    // A cell outside the board and a gap within it both give null, so callers may pass a
    // neighbour's cell without checking the border.
    return AllPegs.Contains(index) ? AllPegs[index] : nullptr;
}

std::vector<Ref<GearPeg>> GearGridController::GetAllPegs() {
    Initialize();
    std::vector<Ref<GearPeg>> pegs;
    std::ranges::copy_if(AllPegs, std::back_inserter(pegs), [](const auto& peg) { return bool(peg); });
    return pegs;
}

// The result is a copy, so a caller may remove gears while going through it, as Clear does.
std::vector<Ref<GearController>> GearGridController::GetAllGearsOnBoard() {
    Initialize();
    std::vector<Ref<GearController>> gears;
    ForEachGear([&](GearController& gear) { gears.emplace_back(&gear); });
    return gears;
}

// Walks the live grid: the action may change gears, but it mustn't replace AllPegs, as SpawnGrid
// does. Use GetAllGearsOnBoard for that.
void GearGridController::ForEachGear(const std::function<void(GearController&)>& action) const {
    for (const auto& peg : AllPegs) {
        if (const auto gear = peg ? peg->GearDisplay() : nullptr) action(*gear);
    }
}

// From the top row down, with gaps left out. The column must lie on the board, since it isn't
// checked here.
std::vector<Ref<GearPeg>> GearGridController::GetAllPegsInColumn(int column) const {
    std::vector<Ref<GearPeg>> pegs;
    for (int y = 0; y < NumberRows(); ++y) {
        if (const auto peg = AllPegs[{column, y}]) pegs.push_back(peg);
    }
    return pegs;
}

std::vector<Ref<GearPeg>> GearGridController::GetAllPegsInRow(int row) const {
    std::vector<Ref<GearPeg>> pegs;
    for (int x = 0; x < NumberColumns(); ++x) {
        if (const auto peg = AllPegs[{x, row}]) pegs.push_back(peg);
    }
    return pegs;
}

std::vector<Ref<GearPeg>> GearGridController::GetOffsetPegs(const GearPeg& peg,
                                                            const std::vector<Cell>& offsets) const {
    std::vector<Ref<GearPeg>> pegs;
    for (const Cell offset : offsets) {
        // Offsets that leave the board are dropped, but a gap within it is added as null. So
        // callers have to test each entry, and can't match entries to offsets by their position.
        if (AllPegs.Contains(peg.Cell + offset)) pegs.push_back(AllPegs[peg.Cell + offset]);
    }
    return pegs;
}

Ref<GearPeg> GearGridController::TryGetNearestPeg(Vec2 position) {
    Initialize();
    Ref<GearPeg> nearest;
    // Starts as the greatest distance allowed and shrinks with each better peg.
    float least = _nearestPegDistanceChecker;
    for (const auto& peg : AllPegs) {
        if (!peg) continue;
        const Vec3 place = peg->Owner()->Position();
        const float distance = std::hypot(place.X - position.X, place.Y - position.Y);
        // The limit itself still counts: at 2.5, a peg exactly 2.5 away is taken. Of two equally
        // near pegs the earlier one stays.
        if (distance > least || (nearest && distance == least)) continue;
        nearest = peg;
        least = distance;
    }
    return nearest;
}

// Whether a gear may come there by itself. An advertisement or a popup that blocks the player's hand doesn't matter.
bool GearGridController::IsFree(const Ref<GearPeg>& peg) const {
    return peg && !peg->GearDisplay() &&
           !peg->IsLockedByOthersThan(Owner()->GetComponent<GearInputController>());
}

std::vector<Ref<GearPeg>> GearGridController::GetFreePegs() const {
    std::vector<Ref<GearPeg>> free;
    std::ranges::copy_if(AllPegs, std::back_inserter(free), [this](const auto& peg) { return IsFree(peg); });
    return free;
}

bool GearGridController::HasProduction() { return std::ranges::any_of(GetAllGearsOnBoard(), Produces); }

// Changes

void GearGridController::GearChanged(Ref<GearController> gear) {
    ForEachGear([](GearController& neighbor) {
        neighbor.OnBoardChanged();
        neighbor.VariableStateModule().OnGearChanged();
    });
    OnGearChangedOnBoard.Raise(gear);
}

void GearGridController::UpdateAllProduction() {
    // Reaches whatever implements IGearProductionUpdater, while UpdateAllSpawners below picks out
    // spawners alone.
    ForEachGear([](GearController& gear) {
        if (const auto updater = gear.As<IGearProductionUpdater>()) updater->TriggerPendingValueUpdate();
    });
}

void GearGridController::UpdateAllSpawners() {
    ForEachGear([](GearController& gear) {
        if (auto* spawner = gear.As<GearSpawnerController>()) spawner->TriggerPendingValueUpdate();
    });
}

void GearGridController::TrySpawnCustomGear(const ombrik::ScriptableGear& gear) {
    TrySpawnCustomGear(gear.ID);
}

void GearGridController::TrySpawnCustomGear(const std::string& gearGUID) {
    const auto cell = GearGridControllerHelpers::TryPegIndexForDiamondGear(AllPegs);
    // Without a suitable cell nothing happens, and the count of spawned gears stays as it was.
    if (!cell) return;
    SpawnCustomObjectToBoard(_gemGearPrefab, {gearGUID}, *cell);
    ++_numberOfCustomGearsSpawned;
}

// Gears are initialized, given the run's greatest power if there is a run, placed and locked for
// good. An object that is no gear is only created and given its information; it isn't moved to the
// peg here.
void GearGridController::SpawnCustomObjectToBoard(const Ref<SceneObject>& go,
                                                  const std::vector<std::string>& customInformation,
                                                  Cell position) {
    const auto peg = TryGetPegFromIndex(position);
    if (!peg) {
        Log::Error(Format("Tried to target {0} and it was null! For GameObject {1} on world level {2}",
                          Format("({0}, {1})", position.X, position.Y), go->Name(), PlayerLevel()),
                   this);
        return;
    }
    const auto object = Instantiate(go);
    object->MoveToScene(Owner()->GetScene());
    if (const auto gear = object->GetComponent<GearController>()) {
        gear->Initialize();
        if (const auto run = IRun::Current()) gear->SetPower(run->MaximumGearPower());
        Place(*gear, peg);
        gear->LockModule().AddLock(this, LockType::PermanentLocked, true, true);
    }
    // Comes last, when a gear already stands on its peg. The texts are handed over as they are,
    // without the splitting that GiveInformation does.
    if (const auto receiver = object->GetComponent<ICustomGearInformationReceiver>())
        receiver->InformationReceived(customInformation, *peg, false);
}

bool GearGridController::TryPlaceGearRandomly(const Ref<GearController>& gearDisplay, bool force) {
    return gearDisplay &&
           TryFindValidPegForPlacement(*gearDisplay, Random::Shared().Below(NumberRows()), force);
}

// Tries each cell at most once, going round from startRow: with 4 rows and a start at 2, the order
// is 2, 3, 0, 1. It only sets the holder and doesn't make the gear jump as Place does.
bool GearGridController::TryFindValidPegForPlacement(GearController& gearDisplay, int startRow, bool force) {
    for (int i = 0; i < NumberRows(); ++i) {
        const int y = (startRow + i) % NumberRows();
        // Drawn anew for each row, so that the gears don't favour the left side. With 6 columns
        // and a start at 4, the order is 4, 5, 0, 1, 2, 3.
        const int startColumn = Random::Shared().Below(NumberColumns());
        for (int j = 0; j < NumberColumns(); ++j) {
            const int x = (startColumn + j) % NumberColumns();
            const auto& peg = AllPegs[{x, y}];
            // The test for a free peg comes first because it is cheap; the other one may have to
            // gather the chains.
            if (!IsFree(peg) || !CheckAdjacentPegsForSpawner(x, y)) continue;
            gearDisplay.SetCurrentGearHolder(peg);
            return true;
        }
    }
    return force && TryRandomForcePlacement(gearDisplay);
}

bool GearGridController::CheckAdjacentPegsForSpawner(int x, int y, const Ref<GearController>&) {
    for (const Cell offset : Cell::Sides) {
        const auto peg = TryGetPegFromIndex(Cell{x, y} + offset);
        if (!peg || !peg->GearDisplay()) continue;
        // The producing spawner may be far away, as long as it turns in one chain with the
        // neighbour. Where nothing turns the chain is empty, which counts as no production.
        if (std::ranges::any_of(ChainOf(*peg, ChainKind::Turning).Gears, Produces)) return true;
    }
    return false;
}

bool GearGridController::TryRandomForcePlacement(GearController& gearDisplay) {
    const auto free = GetFreePegs();
    // Checked first, as there must be something to draw from.
    if (free.empty()) return false;
    gearDisplay.SetCurrentGearHolder(MiscUtility::GetRandom(free));
    return true;
}

// Highlights and warnings

void GearGridController::AddHighlighter(const Ref<GearController>& gearController) {
    // A gear is listed once however often it asks, so a single RemoveHighlighter ends its request.
    if (!gearController || std::ranges::find(_allHighlighters, gearController) != _allHighlighters.end())
        return;
    if (_allHighlighters.empty()) {
        // Done for the first gear only. Locked pegs stay dark, and a lock that changes later isn't
        // looked at again until the list has been empty.
        for (const auto& peg : GetAllPegs()) peg->SetHighlightStatus(!peg->Locked());
    }
    _allHighlighters.push_back(gearController);
    OnAnyGearDragStateChanged.Raise(*gearController, true);
}

void GearGridController::RemoveHighlighter(const Ref<GearController>& gearController) {
    // A gear that never asked raises no event. With two in the list, removing the first leaves the
    // pegs lit and removing the second turns them off.
    if (std::erase(_allHighlighters, gearController) == 0) return;
    if (_allHighlighters.empty()) {
        for (const auto& peg : GetAllPegs()) peg->SetHighlightStatus(false);
    }
    OnAnyGearDragStateChanged.Raise(*gearController, false);
}

void GearGridController::RefreshGlobalLowProductionState() {
    EvaluateLowProductionGlobalState(
        GetRemoteConfiguration<LowProductionWarningConfig>()->ProductionThreshold);
}

void GearGridController::EvaluateLowProductionGlobalState(float threshold) {
    bool hasSpawner = false, isEnough = false;
    ForEachGear([&](GearController& gear) {
        const auto* spawner = gear.As<GearSpawnerController>();
        if (!spawner || !spawner->IsActiveProducer()) return;
        hasSpawner = true;
        // One good spawner is enough for the whole board. At a threshold of 10, values of 4 and 9
        // count as low, but 4 and 10 don't.
        isEnough = isEnough || spawner->RoundedDisplayValue() >= threshold;
    });
    // A board without active spawners isn't low, so it gives no warning and ends one that was
    // shown.
    const bool areAllLow = hasSpawner && !isEnough;
    // This is called with the present state, but listeners hear only of a switch from one to the
    // other.
    if (areAllLow == _wasAllSpawnersLow) return;
    _wasAllSpawnersLow = areAllLow;
    GetNotificationService()->Notify(NotificationGameplay::LowProductionStateChanged,
                                     NotificationEventData().SetValue("allSpawnersLow", areAllLow));
}

bool GearGridController::HidesLowProductionNow() const {
    const auto run = IRun::Current();
    return _hidesLowProductionOnFirstWave && run && run->FightIndex() == 0;
}

void GearGridController::ResetLowProductionGlobalState() {
    // Takes the warning back only if it was given, so calling this twice notifies once.
    if (!std::exchange(_wasAllSpawnersLow, false)) return;
    GetNotificationService()->Notify(NotificationGameplay::LowProductionStateChanged,
                                     NotificationEventData().SetValue("allSpawnersLow", false));
}

void GearGridController::ActivateSpeedBurst(float duration, float speedMultiplier) {
    ForEachGear([&](GearController& gear) {
        if (auto* spinner = gear.As<GearSpinnerController>())
            spinner->TriggerFullPower(duration, speedMultiplier);
    });
}

void GearGridController::MuteGearRotation(bool mute) const {
    ForEachGear([&](GearController& gear) { gear.RotationModule().MuteRotateAudio(mute); });
}

void GearGridController::SetAllGearsVisible(bool visible) const {
    ForEachGear([&](GearController& gear) { gear.Owner()->SetActive(visible); });
}

void GearGridController::FadeGrid(float alpha, float duration) const {
    for (const auto& peg : AllPegs) {
        if (!peg) continue;
        peg->Fade(alpha, duration);
        if (const auto gear = peg->GearDisplay()) gear->Fade(alpha, duration);
    }
}

void GearGridController::TweenBeltAlpha(float alpha, float duration) const {
    // The renderer is optional, and a board without a belt simply skips this. FadeGrid doesn't
    // touch the belt.
    if (_beltRenderer) Tween::Fade(_beltRenderer, alpha, duration);
}

}  // namespace ombrik
