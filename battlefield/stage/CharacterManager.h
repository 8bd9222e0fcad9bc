#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

#include "battlefield/units/ITeamAffiliated.h"
#include "items/balancing/Components.h"
#include "platform/core/Announcement.h"
#include "platform/data/Geometry.h"
#include "platform/scene/Component.h"

namespace ombrik {

class AudioSource;
class TroopController;
class TroopMovementController;

// Where a unit stood when the index of this frame was made.
struct CrowdEntry {
    Ref<TroopController> Unit;
    float X = 0, Y = 0;
    float Width = 0;
    int Index = 0;  // position in the order of joining; decides between equals
    bool Pushes = true;
    Ref<SceneObject> Object;                // of the unit
    Ref<TroopMovementController> Movement;  // null for units that can't move
};

// One of the two sides: its units, where they come in, and which of them are near a place.
class CharacterManager : public Component {
    DESCRIBED_CLASS(CharacterManager, Component)

public:
    Announcement<TroopController&> OnCharacterSpawned;
    Announcement<TroopController&> OnCharacterKilled;
    // The attacker, or null; the target.
    Announcement<Ref<ITeamAffiliated>, Ref<ITeamAffiliated>> CharacterHitted;

    // In the order in which they joined. The dead stay for 0.1 seconds. A loop that changes the list has to walk a
    // copy.
    const std::vector<Ref<TroopController>>& AllCharacters() const { return _allCharacters; }
    // Units whose x lies within that reach, by x. Good for this frame.
    std::span<const CrowdEntry> Near(float x, float reach);
    // Units whose edge may lie within that reach.
    std::span<const CrowdEntry> NearEdges(float x, float reach) {
        RefreshIndex();
        return Near(x, reach + _greatestWidth);
    }
    // The same from an index that may be one frame old. Empty when units have joined or gone since.
    std::optional<std::span<const CrowdEntry>> LastNearEdges(float x, float reach) const {
        if (_indexFrame == -1) return std::nullopt;
        return Between(x, reach + _greatestWidth);
    }
    // Call this after moving a unit by a jump: the index of this frame is made anew.
    void NoteTeleport() { _indexFrame = -1; }

    struct Search {
        float X = 0;
        TroopMobility Mobility = TroopMobility::All;
        bool AllowBehind = false;
        const TroopController* Ignored = nullptr;
        bool AllowFrozen = true;
    };
    Ref<TroopController> GetNearest(const Search& search);
    Ref<TroopController> GetFurthestForward(const Search& search);

    virtual void AddCharacterToList(TroopController& unit);
    void RegisterTroop(TroopController& unit);
    void UnregisterTroop(TroopController& unit);
    virtual void CharacterKilled(TroopController& unit);
    void RaiseOnHit(const Ref<ITeamAffiliated>& attacker, const Ref<ITeamAffiliated>& target) {
        CharacterHitted.Raise(attacker, target);
    }
    // Kills all units at once and empties the list; units that are kept live on, but leave the list too.
    void ClearNow(bool keepBossesAndStructures);
    virtual void OnFightFinished() { ResetLastSpawnTracking(); }

    // Just outside of the view, on the side's own edge.
    Vec2 GetSpawnPosition() { return SpawnPosition(GetYSpawn()); }
    Vec2 GetSpawnPositionAwayFromLast() { return SpawnPosition(GetYSpawnAwayFromLast()); }
    Vec2 GetSpawnPositionNearCenter() { return SpawnPosition(GetYSpawnNearCenter()); }
    float GetYSpawn() const;
    float GetYSpawnAwayFromLast();
    float GetYSpawnNearCenter();
    Vec2 YSpawnRange() const { return _ySpawnRange; }  // lowest and highest
    void SetSpawnRange(Vec2 range) { _ySpawnRange = range; }
    void SetNearCenterSpawnRange(Vec2 range) { _nearCenterYSpawnRange = range; }
    void ResetLastSpawnTracking() { _hasLastSpawn = false; }

    virtual float GetSideBound() const = 0;
    virtual float GetSideDirection() const = 0;  // 1 if the side's own edge is the right one, else -1
    virtual bool IsEnemyManager() const = 0;

    void LateUpdate() override;
    void OnDestroyed() override;

protected:
    virtual void Ignore(TroopController& unit);  // its death doesn't count any more
    void Forget(std::size_t index);              // also takes it from the list

    Ref<AudioSource> _successSource;

private:
    void RefreshIndex();
    std::span<const CrowdEntry> Between(float x, float reach) const;
    void PushApart();
    void WakeThoseAtTheirGoal();
    Vec2 SpawnPosition(float y) const;
    bool IsValid(const TroopController& unit, const Search& search) const;
    Ref<TroopController> OnlyBossOrStructure() const;
    float TrackSpawn(float y);

    std::vector<Ref<TroopController>> _allCharacters;
    Vec2 _ySpawnRange{-1, 1};
    Vec2 _nearCenterYSpawnRange{-0.3f, 0.3f};
    float _minDistanceFromLastSpawn = 0.5f;
    float _spawnWiggleX = 0.5f;
    float _lastSpawnY = 0;
    bool _hasLastSpawn = false;

    std::vector<CrowdEntry> _byX;
    float _greatestWidth = 0;
    bool _hasBossOrStructure = false;
    // Plain numbers of all units, for pushing them apart: the processor handles several at a time.
    struct Crowd {
        std::vector<float> X, Y, Reach;    // squared distance at which others push it
        std::vector<int> Pushes, CanPush;  // the second all bits or none
    } _crowd;
    std::vector<std::vector<CrowdEntry>> _replaced;  // replaced in this frame, but maybe still being read
    std::int64_t _indexFrame = -1, _replacedFrame = -1;
};

}  // namespace ombrik
