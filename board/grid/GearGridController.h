#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "board/grid/GearChains.h"
#include "board/grid/GearSteps.h"
#include "board/grid/LockType.h"
#include "common/utility/Singleton.h"
#include "platform/core/Announcement.h"

namespace ombrik {

class GearPeg;
class ScriptableGridData;
class ScriptableLevel;
struct PegGears;
struct SerializedGridGear;
struct SerializedWear;
class SpriteRenderer;

// A peg or a gear that takes a text of its own from the board's data.
class ICustomGearInformationReceiver {
public:
    virtual ~ICustomGearInformationReceiver() = default;
    virtual void InformationReceived(const std::vector<std::string>& information, GearPeg& targetPeg,
                                     bool allowMovement) = 0;
};

// The board of a run: its pegs, the gears on them, and the chains through which steps of rotation go.
//
// Gears are told of each change, and do costly work once, after the frame. Chains are found once for each
// state of the board and shared by their gears. So a change or a step takes time linear in the gears.
class GearGridController : public Singleton<GearGridController> {
    DESCRIBED_CLASS(GearGridController, Singleton<GearGridController>)

public:
    Announcement<Ref<GearController>> OnGearChangedOnBoard;  // null when one has gone
    // Whether the gear has begun to ask for highlighted pegs, or ended.
    Announcement<GearController&, bool> OnAnyGearDragStateChanged;

    // Builds the board. Happens by itself at the start of a run, if nobody calls this earlier.
    void Initialize();
    bool DidInitialize() const { return _didInitialize; }

    Grid<Ref<GearPeg>> AllPegs;  // by column and row; null where there is none
    int NumberColumns() const { return AllPegs.Columns(); }
    int NumberRows() const { return AllPegs.Rows(); }
    float Scale() const { return _scale; }        // of its pegs and gears: those of large boards are smaller
    Ref<GearPeg> TryGetPegFromIndex(Cell index);  // or null
    std::vector<Ref<GearPeg>> GetAllPegs();
    std::vector<Ref<GearController>> GetAllGearsOnBoard();
    void ForEachGear(const std::function<void(GearController&)>& action) const;
    std::vector<Ref<GearPeg>> GetAllPegsInColumn(int column) const;
    std::vector<Ref<GearPeg>> GetAllPegsInRow(int row) const;
    std::vector<Ref<GearPeg>> GetOffsetPegs(const GearPeg& peg, const std::vector<Cell>& offsets) const;
    Ref<GearPeg> TryGetNearestPeg(Vec2 position);  // null when it is too far away
    int GetFreeSpaceCount() const { return static_cast<int>(GetFreePegs().size()); }
    bool HasProduction();

    int GetCurrentGridIndex() const { return _usedGridIndex; }
    void SetResumeGridIndex(int gridIndex);  // for a run that goes on; call it before Initialize
    Ref<ScriptableGridData> CustomLevelGrid() const { return _customLevelGrid; }
    Ref<ScriptableGridData> FirstDrawing() const {
        return _customLevelGrid ? _customLevelGrid : defaultGridData;
    }
    bool HidesLowProductionNow() const;  // a new player's first fight goes without the warning
    int NumberOfCustomGearsSpawned() const { return _numberOfCustomGearsSpawned; }
    float RotationDegreesPerTick() const { return 2 * rotationOffsetPer; }

    // Replaces the whole board.
    void SpawnGrid(const ScriptableGridData& data);
    // For pegs that break off during a run.
    void RemovePeg(Cell index);
    Routine RecenterPegs();
    // Puts a gear onto its peg at once.
    static void Place(GearController& gear, const Ref<GearPeg>& peg);
    // Null when the cell holds no gear.
    Ref<GearController> Place(const PegGears& data, const Ref<GearPeg>& peg);
    // These put a gear onto the board that the player has to buy for diamonds.
    void TrySpawnCustomGear(const ombrik::ScriptableGear& gear);
    void TrySpawnCustomGear(const std::string& gearGUID);
    void SpawnCustomObjectToBoard(const Ref<SceneObject>& go,
                                  const std::vector<std::string>& customInformation, Cell position);
    // Puts the gear onto a free peg beside a chain that produces. With `force` any free peg will do.
    bool TryPlaceGearRandomly(const Ref<GearController>& gearDisplay, bool force);
    bool TryFindValidPegForPlacement(GearController& gearDisplay, int startRow, bool force);
    bool CheckAdjacentPegsForSpawner(int x, int y, const Ref<GearController>& gearDisplay = nullptr);
    bool TryRandomForcePlacement(GearController& gearDisplay);

    // Tells all gears of a change that matters to neighbours.
    void GearChanged(Ref<GearController> gear);
    // Compute anew what depends on the power of spinners, or only the production of spawners.
    void UpdateAllProduction();
    void UpdateAllSpawners();
    // Call this whenever something changes a chain: a holder, a lock, a freeze, a blocked side, a score.
    static void BoardHasChanged() { ++_state; }

    // One step of rotation from that peg's spinner into the chain beside it. Returns how many gears it reached.
    int RotatePeg(GearPeg& peg, const Ref<GearPeg>& previousPeg, bool clockwise, Cell offset);
    // The same, beginning with the gear on that peg.
    int RotatePeg(GearPeg& peg, const Ref<GearPeg>& previousPeg, bool clockwise);
    // All meshing gears that hang together, whether locked or not, the start first.
    std::vector<Ref<GearPeg>> CollectAllChainPegs(const GearPeg& startPeg);
    // The chain of the gear on that peg. The reference is valid until the board changes.
    GearChain& ChainOf(const GearPeg& peg, ChainKind kind);
    // Each spinner with each gear beside it. Empty when one is asked for that isn't among these gears.
    std::vector<SpinnerContact> GetAllPegsAroundSpinners(const Ref<GearController>& mustFindGear = nullptr);

    // All pegs that take gears are highlighted while at least one gear asks for it.
    void AddHighlighter(const Ref<GearController>& gearController);
    void RemoveHighlighter(const Ref<GearController>& gearController);

    // Warns when all spawners produce too little.
    void RefreshGlobalLowProductionState();
    void EvaluateLowProductionGlobalState(float threshold);
    void ResetLowProductionGlobalState();

    void ActivateSpeedBurst(float duration, float speedMultiplier);
    void MuteGearRotation(bool mute) const;
    void SetAllGearsVisible(bool visible) const;
    void FadeGrid(float alpha, float duration) const;
    void TweenBeltAlpha(float alpha, float duration) const;

    // For an unfinished run. Gears that a piece of the board holds stay there.
    std::vector<SerializedGridGear> GetSerializedGridState() const;
    void RestoreGearsFromSnapshot(const std::vector<SerializedGridGear>& gears);
    // The same for a gear that isn't on the board. One that can't be made is null, with an error in the log.
    static SerializedGridGear Serialize(GearController& gear);
    Ref<GearController> Restore(const SerializedGridGear& kept, const Ref<IGearHolder>& holder);
    // What BoardText doesn't write: how far the pieces and gears are.
    std::vector<SerializedWear> GetWear() const;
    void SetWear(const std::vector<SerializedWear>& wear);
    // Of one that is put aside.
    static void SetWear(const GearController& gear, const SerializedGridGear& kept);

    void OnEnabled() override;

    float rotationOffsetPer = 22.3f;  // half a step, in degrees: the pegs' resting angles differ by it
    Ref<ScriptableGridData> defaultGridData;  // when the level has none

private:
    Routine BuildWhenReady();
    Ref<ScriptableGridData> ChooseGrid(const Ref<ScriptableLevel>& level, bool isResuming);
    void Clear();
    Ref<GearPeg> SpawnPeg(const PegGears& data, Cell cell);
    static void Remove(GearController& gear);
    Ref<SceneObject> ObjectOf(const std::string& word) const;
    void SpawnSpinners(int count);
    Routine CenterPegs();
    double AuthoredGearPower() const;
    void GiveInformation(const Ref<SceneObject>& object, const std::string& information, GearPeg& peg) const;
    std::string NameOfCell(Cell cell) const;
    bool IsFree(const Ref<GearPeg>& peg) const;
    std::vector<Ref<GearPeg>> GetFreePegs() const;
    Ref<GearController> PlaceObject(const PegGears& data, const Ref<GearPeg>& peg);
    Ref<GearController> PlaceGear(const ombrik::ScriptableGear& definition, const PegGears& data,
                                  const Ref<GearPeg>& peg);
    void Equip(GearController& gear, const PegGears& data, const Ref<GearPeg>& peg);

    float _nearestPegDistanceChecker = 2.5f;
    float _offsetPerPeg = 1.4131f;
    float _offsetPerPegAB = 1.4131f;
    Ref<SceneObject> _pegSpawningTransform;
    Ref<SceneObject> _middleTargetPositionForPegsTransform;
    Ref<GearSpinnerController> _spinnerPrefab;
    Ref<SceneObject> _gemGearPrefab;
    Ref<SpriteRenderer> _beltRenderer;

    std::vector<Ref<GearController>> _allHighlighters;
    std::string _source;  // of its data
    float _scale = 1;
    int _usedGridIndex = -1;
    int _resumeGridIndex = -1;
    bool _isResuming = false;
    Ref<ScriptableGridData> _customLevelGrid;
    bool _didInitialize = false;
    int _numberOfCustomGearsSpawned = 0;
    bool _hidesLowProductionOnFirstWave = false;
    bool _wasAllSpawnersLow = false;

    static inline int _state = 0;  // of the board: another one after each change
    struct KnownChains {
        int State = -1;
        std::unique_ptr<GearChains> Chains;
    };
    KnownChains _chains[2];
    std::unique_ptr<GearSteps> _steps;
    int _stateOfSteps = -1;
};

// Searches over the pegs of a board.
class GearGridControllerHelpers {
public:
    // Below, above, right and left.
    static std::vector<Ref<GearController>> GetAdjacentGears(const Grid<Ref<GearPeg>>& allPegs,
                                                             const GearPeg& peg);
    // Free pegs that touch no gear.
    static bool TryGetAllAvailablePositions(const Grid<Ref<GearPeg>>& allPegs,
                                            std::vector<Cell>& foundPositions);
    static std::optional<Cell> TryPegIndexForDiamondGear(const Grid<Ref<GearPeg>>& allPegs);
};

}  // namespace ombrik
