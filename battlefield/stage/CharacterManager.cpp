/*
 * Keeps the units of one side, tells who stands where, and picks places for new ones.
 * _allCharacters holds the members; _byX is an index of them sorted by x, which pushing, waking
 * and searching work on. RefreshIndex reads the positions once per frame, and rebuilds the index
 * when _indexFrame is -1, so code that changes the member list has to reset that number.
 * LateUpdate first pushes overlapping units apart and then wakes those at their goal. Enemies and
 * allies share all this; where the direction matters, IsEnemyManager decides from which end the
 * index is read.
 */
#include "battlefield/stage/CharacterManager.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <limits>

#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopHelper.h"
#include "battlefield/units/TroopMovementController.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/data/Random.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"
#include "platform/scene/Sleep.h"
#include "platform/sound/AudioSource.h"

namespace ombrik {

namespace {

// Four numbers that are computed together: for comparisons of each pair of neighbours in every frame. A
// comparison sets all bits of a number, or none.
using Floats = float __attribute__((vector_size(16)));
using Ints = int __attribute__((vector_size(16)));
constexpr std::size_t AtATime = 4;

// Copies bytes because the place needn't be aligned for a vector. It always reads four numbers, so
// the arrays need spare ones at their end.
template <class Four, class Number>
Four Load(const Number* numbers) {
    Four four;
    std::memcpy(&four, numbers, sizeof(four));
    return four;
}

// By x. Since the last frame few units have passed others, for which insertion sort is fast.
void SortAgain(std::vector<CrowdEntry>& units) {
    for (std::size_t i = 1; i < units.size(); ++i) {
        if (units[i - 1].X <= units[i].X) continue;
        const CrowdEntry entry = units[i];
        std::size_t place = i;
        // Shifts larger neighbours up until the gap fits: in 1, 4, 5, 2 the 5 and the 4 move one
        // place and the 2 lands behind the 1. Equal numbers keep their order.
        for (; place > 0 && units[place - 1].X > entry.X; --place) units[place] = units[place - 1];
        units[place] = entry;
    }
}

}  // namespace

DESCRIBE(CharacterManager, _ySpawnRange, _nearCenterYSpawnRange, (_successSource, Optional),
         _minDistanceFromLastSpawn, _spawnWiggleX)

// Joining and leaving

void CharacterManager::AddCharacterToList(TroopController& unit) {
    if (std::ranges::find(_allCharacters, Ref(&unit)) != _allCharacters.end()) return;
    // Removed first, so that a listener left from an earlier time isn't called twice.
    unit.OnCharacterKilled.Remove(this, &CharacterManager::CharacterKilled);
    unit.OnCharacterKilled.Add(this, &CharacterManager::CharacterKilled);
    RegisterTroop(unit);
    if (unit.MovementController) unit.MovementController->YPositionClamp = _ySpawnRange;
    OnCharacterSpawned.Raise(unit);
}

// Called on its own, this lists a unit without announcing it: neither its arrival nor its death is
// then raised by this manager.
void CharacterManager::RegisterTroop(TroopController& unit) {
    unit.OnCharacterKilled.Add(this, &CharacterManager::UnregisterTroop);
    _allCharacters.emplace_back(&unit);
    // No frame has this number, so the next query rebuilds the index even within the same frame.
    _indexFrame = -1;
}

void CharacterManager::UnregisterTroop(TroopController& unit) {
    unit.OnCharacterKilled.Remove(this, &CharacterManager::UnregisterTroop);
    std::erase(_allCharacters, Ref(&unit));
    _indexFrame = -1;
}

void CharacterManager::CharacterKilled(TroopController& unit) {
    const auto scene = Owner()->GetScene();
    if (!scene || !scene->IsLoaded()) return;
    // Listeners still find the unit in the list. UnregisterTroop also listens to the death itself;
    // a second call finds nothing to erase.
    OnCharacterKilled.Raise(unit);
    UnregisterTroop(unit);
}

void CharacterManager::ClearNow(bool keepBossesAndStructures) {
    // Walks through a copy, since a death can make UnregisterTroop erase from the list.
    for (const auto& unit : std::vector(_allCharacters)) {
        if (!unit) continue;
        if (keepBossesAndStructures && TroopHelper::IsBossOrStructure(*unit)) {
            unit->KillValue = 0;  // it has won, and may walk off the field
            continue;
        }
        Ignore(*unit);
        unit->HealthController->InstantKillThis();
    }
    // Units that were spared leave the list too, and live on without being counted here.
    _allCharacters.clear();
    _indexFrame = -1;
    ResetLastSpawnTracking();
}

void CharacterManager::Ignore(TroopController& unit) {
    // UnregisterTroop stays subscribed; for a unit that has already left the list it finds nothing
    // to erase.
    unit.OnCharacterKilled.Remove(this, &CharacterManager::CharacterKilled);
}

void CharacterManager::Forget(std::size_t index) {
    if (const auto unit = _allCharacters[index]) Ignore(*unit);
    _allCharacters.erase(_allCharacters.begin() + static_cast<std::ptrdiff_t>(index));
    _indexFrame = -1;
}

void CharacterManager::OnDestroyed() {
    if (Engine::IsQuitting()) return;
    // Empties the member first, so deaths in the loop can't change the list that is being walked
    // through.
    for (const auto& unit : std::exchange(_allCharacters, {})) {
        if (!unit) continue;
        Ignore(*unit);
        unit->HealthController->KillThis();
    }
}

// Who is where

void CharacterManager::RefreshIndex() {
    const std::int64_t frame = Clock::FrameCount();
    if (_indexFrame == frame) return;
    if (_replacedFrame != frame) _replaced.clear();
    const bool isNew = _indexFrame == -1;  // units have joined or left
    if (isNew) {
        // Spans from Near may still be in use when units join or leave in the middle of a frame.
        // Moving the old index here keeps its memory alive; it is dropped at the first refresh of
        // a later frame.
        _replaced.push_back(std::exchange(_byX, {}));
        _replacedFrame = frame;
        _greatestWidth = 0;
        _hasBossOrStructure = false;
        for (const auto& unit : _allCharacters) {
            if (!unit) continue;
            const float width = unit->Data.Width;
            _byX.push_back({.Unit = unit,
                            .Width = width,
                            .Index = static_cast<int>(_byX.size()),
                            .Pushes = unit->CanPushMovementControllers,
                            .Object = unit->Owner(),
                            .Movement = unit->MovementController});
            _greatestWidth = std::max(_greatestWidth, width);
            _hasBossOrStructure |= TroopHelper::IsBossOrStructure(*unit);
        }
    }
    _indexFrame = frame;
    for (CrowdEntry& entry : _byX) {
        const Vec3 position = entry.Object->Position();
        entry.X = position.X;
        entry.Y = position.Y;
    }
    // A new index may be in any order, for which insertion sort would be slow.
    if (isNew)
        std::ranges::stable_sort(_byX, {}, &CrowdEntry::X);
    else
        SortAgain(_byX);
}

void CharacterManager::LateUpdate() {
    // Has to come first, as it refreshes the index that the waking then reads as it is.
    PushApart();
    WakeThoseAtTheirGoal();
}

void CharacterManager::WakeThoseAtTheirGoal() {
    // Returns whether to go on. The index is sorted by x, so the walk starts with the foremost
    // unit and ends at the first that isn't there yet; empty entries are passed over.
    const auto wake = [](const CrowdEntry& entry) {
        if (!entry.Unit) return true;
        const bool isThere = entry.Unit->IsPastKillPosition(entry.X);
        if (isThere) Wake(*entry.Unit);
        return isThere;
    };
    if (IsEnemyManager())
        std::all_of(_byX.begin(), _byX.end(), wake);
    else
        std::all_of(_byX.rbegin(), _byX.rend(), wake);
}

// Pushes each unit away from all that it overlaps with, up or down. All pushes are computed from the places
// at the start of the frame.
void CharacterManager::PushApart() {
    RefreshIndex();
    const std::size_t count = _byX.size();
    // The spare zeros let the last group of four run past the last unit. With a reach and a push
    // mask of 0 they neither push nor get pushed.
    for (auto* list : {&_crowd.X, &_crowd.Y, &_crowd.Reach}) list->assign(count + AtATime, 0);
    for (auto* list : {&_crowd.CanPush, &_crowd.Pushes}) list->assign(count + AtATime, 0);
    float *const x = _crowd.X.data(), *const y = _crowd.Y.data(), *const reach = _crowd.Reach.data();
    int *const canPush = _crowd.CanPush.data(), *const pushes = _crowd.Pushes.data();
    for (std::size_t i = 0; i < count; ++i) {
        const CrowdEntry& entry = _byX[i];
        x[i] = entry.X;
        y[i] = entry.Y;
        // Squared, to be compared with squared distances without taking roots.
        reach[i] = entry.Width * entry.Width;
        // -1 has all bits set and so works as a mask for `&`.
        canPush[i] = entry.Pushes ? -1 : 0;
    }
    const float greatestWidth = _greatestWidth;
    // Moves only forwards: x is sorted, so the limit for one unit is never before that of the unit
    // to its left. Beyond it, nobody is near enough to overlap.
    std::size_t end = 0;
    for (std::size_t left = 0; left < count; ++left) {
        while (end < count && x[end] - x[left] < greatestWidth) ++end;
        Ints pushed{};
        // The last numbers may lie beyond `end`, but those units aren't in reach.
        for (std::size_t right = left + 1; right < end; right += AtATime) {
            const Floats wayX = Load<Floats>(x + right) - x[left], wayY = Load<Floats>(y + right) - y[left];
            const Floats distance = wayX * wayX + wayY * wayY;
            // A comparison yields -1 where it holds, so this is 1 if the right unit stands higher,
            // -1 if lower and 0 at the same height, where nobody is pushed.
            const Ints up = (wayY < -0.00001f) - (wayY > 0.00001f);
            // A unit is pushed if the distance is less than its own width and the other one may
            // push. The two directions are therefore tested separately, and one can hold without
            // the other.
            pushed += up & Load<Ints>(canPush + right) & (distance < reach[left]);
            const Ints all =
                Load<Ints>(pushes + right) + (up & canPush[left] & (distance < Load<Floats>(reach + right)));
            std::memcpy(pushes + right, &all, sizeof(all));
        }
        // `up` is seen from the right unit, so the left one gets the opposite sign. With the left
        // at y = 0 and the right at 0.5, the right gets 1 and the left -1.
        pushes[left] -= pushed[0] + pushed[1] + pushed[2] + pushed[3];
    }
    for (std::size_t i = 0; i < count; ++i) {
        // The number is a balance: two neighbours below and one above give 1, and equal numbers
        // cancel out.
        if (pushes[i] == 0) continue;
        if (const auto& movement = _byX[i].Movement) movement->Push(pushes[i], _ySpawnRange);
    }
}

std::span<const CrowdEntry> CharacterManager::Near(float x, float reach) {
    RefreshIndex();
    return Between(x, reach);
}

// Doesn't refresh the index, so the caller must have done so. Both edges belong to the range: x =
// 5 with a reach of 2 covers 3 to 7.
std::span<const CrowdEntry> CharacterManager::Between(float x, float reach) const {
    const auto first = std::ranges::lower_bound(_byX, x - reach, {}, &CrowdEntry::X);
    auto end = first;  // the range is short, and callers walk through all of it anyway
    while (end != _byX.end() && end->X <= x + reach) ++end;
    return {first, end};
}

bool CharacterManager::IsValid(const TroopController& unit, const Search& search) const {
    if (&unit == search.Ignored || !unit.IsTargetable() || !unit.IsAlive()) return false;
    if (!search.AllowFrozen && unit.Frozen()) return false;
    // Rejects a unit that has a mobility bit which the search doesn't allow: bits 11 against an
    // allowed 01 leave 10.
    if ((static_cast<int>(unit.Data.Mobility) & ~static_cast<int>(search.Mobility)) != 0) return false;
    const float x = unit.Owner()->Position().X;
    const bool isAhead = IsEnemyManager() ? x > search.X : x < search.X;
    return isAhead || search.AllowBehind || TroopHelper::IsBossOrStructure(unit);
}

// The last unit of a side, if that is a boss or structure: it is always a target.
Ref<TroopController> CharacterManager::OnlyBossOrStructure() const {
    if (_allCharacters.size() != 1 || !_allCharacters[0]) return nullptr;
    return TroopHelper::IsBossOrStructure(*_allCharacters[0]) ? _allCharacters[0] : nullptr;
}

// Searches from the place outwards. Of equally near units it takes the one that joined last.
Ref<TroopController> CharacterManager::GetNearest(const Search& search) {
    RefreshIndex();
    const CrowdEntry* nearest = nullptr;
    float best = std::numeric_limits<float>::infinity();
    // Returns false to end the walk in one direction, as distances only grow from there. An equal
    // distance goes on, since a later Index may still win.
    const auto look = [&](const CrowdEntry& entry) {
        const float distance = std::abs(entry.X - search.X);
        if (distance > best) return false;
        // `nearest` is read only when distances are equal, and by then it has been set, because
        // `best` starts at infinity.
        const bool isBetter = distance < best || entry.Index > nearest->Index;
        if (isBetter && entry.Unit && IsValid(*entry.Unit, search)) {
            nearest = &entry;
            best = distance;
        }
        return true;
    };
    const auto middle = std::ranges::lower_bound(_byX, search.X, {}, &CrowdEntry::X);
    // Bosses and structures are valid even behind the searcher, so as soon as the side has one,
    // both directions must be walked.
    const bool looksBack = search.AllowBehind || _hasBossOrStructure;
    if (looksBack || IsEnemyManager()) {
        for (auto right = middle; right != _byX.end() && look(*right); ++right) {
        }
    }
    if (looksBack || !IsEnemyManager()) {
        for (auto left = middle; left != _byX.begin() && look(*--left);) {
        }
    }
    return nearest ? nearest->Unit : OnlyBossOrStructure();
}

// Searches from the front backwards. Of equally far units it takes the one that joined first.
Ref<TroopController> CharacterManager::GetFurthestForward(const Search& search) {
    RefreshIndex();
    const CrowdEntry* furthest = nullptr;
    const auto look = [&](const CrowdEntry& entry) {
        // Once a valid unit is found, only others at exactly the same x are still compared.
        if (furthest && entry.X != furthest->X) return false;
        const bool isBetter = !furthest || entry.Index < furthest->Index;
        if (isBetter && entry.Unit && IsValid(*entry.Unit, search)) furthest = &entry;
        return true;
    };
    if (IsEnemyManager()) {
        std::all_of(_byX.begin(), _byX.end(), look);
    } else {
        std::all_of(_byX.rbegin(), _byX.rend(), look);
    }
    return furthest ? furthest->Unit : OnlyBossOrStructure();
}

// Where units appear

Vec2 CharacterManager::SpawnPosition(float y) const {
    // Lies at least half a unit outside the field: a left bound of -8 without wiggle gives -8.5.
    const float outwards = 0.5f + Random::Shared().Float(0, _spawnWiggleX);
    return {GetSideBound() + GetSideDirection() * outwards, y};
}

float CharacterManager::GetYSpawn() const { return Random::Shared().Float(_ySpawnRange.X, _ySpawnRange.Y); }

float CharacterManager::TrackSpawn(float y) {
    _lastSpawnY = y;
    _hasLastSpawn = true;
    return y;
}

float CharacterManager::GetYSpawnNearCenter() {
    return TrackSpawn(Random::Shared().Float(_nearCenterYSpawnRange.X, _nearCenterYSpawnRange.Y));
}

float CharacterManager::GetYSpawnAwayFromLast() {
    const float gap = _minDistanceFromLastSpawn;
    if (!_hasLastSpawn || gap <= 0) return TrackSpawn(GetYSpawn());
    const float lowest = _ySpawnRange.X, highest = _ySpawnRange.Y;
    // The free stretches on both sides of the last place. In a range from 0 to 4 with the last at
    // 1.5 and a gap of 1, they are 0.5 below and 1.5 above.
    const float below = std::max(_lastSpawnY - gap - lowest, 0.0f);
    const float above = std::max(highest - (_lastSpawnY + gap), 0.0f);
    // The gap fits on neither side, so the edge farther from the last place is taken.
    if (below + above <= 0)
        return TrackSpawn(_lastSpawnY - lowest > highest - _lastSpawnY ? lowest : highest);
    const float drawn = Random::Shared().Float(0, below + above);
    // One draw covers both stretches as if they were joined, so each counts by its length. In the
    // example above, 0.3 stays 0.3, and 1.2 becomes 2.5 + 0.7 = 3.2.
    return TrackSpawn(drawn < below ? lowest + drawn : _lastSpawnY + gap + (drawn - below));
}

}  // namespace ombrik
