/*
 * Builds the board from a grid's data and takes it apart again. Initialize runs once, picks a
 * grid, has SpawnGrid build it and then raises BoardReports::Built. SpawnGrid clears the old board
 * and goes over the cells three times: to make the pegs, to set them up, and to put pieces and
 * gears on them. Centring starts in between but does its work a frame later. AllPegs and _scale
 * are shared by these steps, so both must be set before the first peg is made.
 */
#include "board/grid/GearGridController.h"

#include <algorithm>

#include "battlefield/stage/GameStateManager.h"
#include "board/BoardReports.h"
#include "board/grid/BoardLevel.h"
#include "board/grid/GearPeg.h"
#include "board/grid/GearSpinnerController.h"
#include "board/grid/ScriptableGridData.h"
#include "board/input/GearPlacementModule.h"
#include "board/modules/GearLockModule.h"
#include "board/modules/GearMergeModule.h"
#include "board/pieces/PurchaseableGemGearController.h"
#include "common/config/ABTestingHeroBuildingConfig.h"
#include "common/names/ItemNames.h"
#include "common/utility/MiscUtility.h"
#include "framework/RemoteConfigService.h"
#include "items/ItemService.h"
#include "items/definitions/ScriptableGear.h"
#include "items/gears/Gear.h"
#include "persistence/records/LocalSaves.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/Numbers.h"
#include "platform/data/Random.h"
#include "platform/data/Split.h"
#include "platform/scene/Scene.h"
#include "run/generation/ScriptableLevel.h"

namespace ombrik {
namespace {

// Larger boards have smaller pegs. The curve is made for up to six more pegs; even larger boards are scaled to fit.
float ScaleFor(int columns, int rows) {
    // A board of 8 by 5 has two columns and one row more than 6 by 4, so `more` is 2 and the scale
    // is 1 - 0.4094 + 0.1448 - 0.0264 = 0.709.
    constexpr int lastOfCurve = 6;
    const int more = std::max({0, columns - 6, rows - 4});
    const auto beyond = static_cast<float>(std::min(more, lastOfCurve));
    const float scale = 1 - 0.2047f * beyond + 0.0362f * beyond * beyond - 0.0033f * beyond * beyond * beyond;
    if (more <= lastOfCurve) return scale;
    // The curve ends at 0.3622 and stays there until the plain ratio is smaller: 16 columns would
    // allow 0.375 and keep 0.3622, while 20 columns get 6 / 20 = 0.3.
    return std::min({scale, 6 / static_cast<float>(columns), 4 / static_cast<float>(rows)});
}

}  // namespace

void GearGridController::OnEnabled() {
    if (!_didInitialize) StartRoutine(BuildWhenReady());
}

// If somebody calls Initialize during these waits, the call at the end returns at once.
Routine GearGridController::BuildWhenReady() {
    co_await wait::EndOfFrame();
    co_await wait::Until(
        [] { return !GameStateManager::IsLobby(GameStateManager::Instance()->CurrentGameState()); });
    Initialize();
}

void GearGridController::Initialize() {
    if (_didInitialize) return;
    // Set before anything is built, because the building itself comes back here: Clear asks
    // GetAllGearsOnBoard, which calls Initialize. Set later, that would recurse without end.
    _didInitialize = true;
    // The flag serves one build only. ChooseGrid gets it as an argument, since the member is
    // already false by then.
    const bool isResuming = std::exchange(_isResuming, false);
    const auto [level, index, gearPower, gemGear] = BoardLevel::Present();
    _hidesLowProductionOnFirstWave = level && ScriptableLevel::HidesLowProductionOnFirstWave(index);
    _customLevelGrid = ChooseGrid(level, isResuming);
    // A null grid means that the level has none to offer. Only the default grid gets spinners at
    // random places; a level's own grid has to bring its spinners in its data.
    if (_customLevelGrid) {
        SpawnGrid(*_customLevelGrid);
    } else if (defaultGridData) {
        SpawnGrid(*defaultGridData);
        SpawnSpinners(level ? level->NumberOfSpinners : 0);
    }
    BoardReports::Built.Raise(*this);
    // The gem gear is added only to a new board, not when a run goes on.
    if (isResuming || gemGear == NoItem) return;
    if (const auto gear = GetItemService()->TryGet(gemGear).As<ombrik::ScriptableGear>())
        TrySpawnCustomGear(*gear);
}

void GearGridController::SetResumeGridIndex(int gridIndex) {
    _resumeGridIndex = gridIndex;
    _isResuming = true;
}

// The level's grid, drawn at random if it has several, or else the default one.
Ref<ScriptableGridData> GearGridController::ChooseGrid(const Ref<ScriptableLevel>& level, bool isResuming) {
    if (!level) return nullptr;
    const auto& grids = level->CustomLevelGrids;
    // An override beats both the random draw and the index to resume. If it isn't one of the
    // level's grids, the used index is -1 although a grid is returned.
    if (const auto wanted = level->GetGridDataOverride(BoardLevel::Present().Index)) {
        const auto known = std::ranges::find(grids, wanted);
        _usedGridIndex = known == grids.end() ? -1 : static_cast<int>(known - grids.begin());
        _resumeGridIndex = -1;
        return wanted;
    }
    const int count = static_cast<int>(grids.size());
    // An index that no longer fits the level is dropped: with three grids, 2 is resumed, but 3
    // leads to a new draw. Without any grids the index stays -1 and the result is null.
    const bool isKnown = isResuming && _resumeGridIndex >= 0 && _resumeGridIndex < count;
    _usedGridIndex = isKnown ? _resumeGridIndex : count > 0 ? Random::Shared().Below(count) : -1;
    if (!isKnown) _resumeGridIndex = -1;
    return _usedGridIndex < 0 ? nullptr : grids[static_cast<std::size_t>(_usedGridIndex)];
}

// Draws places without repeating one. It ends early when there are fewer free places than
// spinners, so `count` is an upper limit.
void GearGridController::SpawnSpinners(int count) {
    std::vector<Ref<GearPeg>> places;
    std::ranges::copy_if(AllPegs, std::back_inserter(places),
                         [](const auto& peg) { return peg && peg->CanSpawnSpinner && !peg->GearDisplay(); });
    for (; count > 0 && !places.empty(); --count) {
        const auto place = places.begin() + Random::Shared().Below(static_cast<int>(places.size()));
        const auto spinner = Instantiate(_spinnerPrefab);
        spinner->Initialize();
        spinner->Owner()->MoveToScene(Owner()->GetScene());
        Place(*spinner, *place);
        // Only now, since Place was given a reference to this very element of the vector.
        places.erase(place);
    }
}

double GearGridController::AuthoredGearPower() const { return BoardLevel::Present().GearPower; }

void GearGridController::Clear() {
    // Gears go before pegs, because Remove finds a gear's cage through the peg it stands on.
    for (const auto& gear : GetAllGearsOnBoard()) Remove(*gear);
    for (const auto& peg : AllPegs) {
        if (!peg) continue;
        if (peg->Drawn.Piece) Destroy(peg->Drawn.Piece);
        Destroy(peg->Owner());
    }
    // Takes back the factor that SpawnGrid multiplied in, so that scales don't pile up from board
    // to board. This needs the old _scale, hence SpawnGrid calls Clear before it computes the new
    // one. On the first build the factor is 1.
    _pegSpawningTransform->SetLocalScale(_pegSpawningTransform->LocalScale() / _scale);
    BoardHasChanged();
}

void GearGridController::Remove(GearController& gear) {
    // The cage must be looked up while the gear still has its peg, so before the holder is set to
    // null.
    if (const auto cage = gear.CurrentPeg()->Owner()->GetComponentInChildren<PurchaseableGemGearController>())
        Destroy(cage->Owner());
    gear.SetCurrentGearHolder(nullptr);
    Destroy(gear.Owner());
}

void GearGridController::SpawnGrid(const ScriptableGridData& data) {
    Clear();
    _source = data.Source;
    const auto& cells = data.AllPegGears;
    const int columns = cells.Columns(), rows = cells.Rows();
    _scale = ScaleFor(columns, rows);
    // Sized before the first SpawnPeg, which reads the number of columns and rows from here to
    // tell inner cells from the border.
    AllPegs = Grid<Ref<GearPeg>>(columns, rows);
    const auto forEachCell = [&](auto action) {
        for (int y = 0; y < rows; ++y) {
            for (int x = 0; x < columns; ++x) action(Cell{x, y}, cells[{x, y}]);
        }
    };
    forEachCell([&](Cell cell, const PegGears& content) {
        if (content.PegObject) AllPegs[cell] = SpawnPeg(content, cell);
    });
    // Safe to start this early, as the routine waits a frame before it measures anything. By then
    // the scale below is applied.
    StartRoutine(CenterPegs());
    forEachCell([&](Cell cell, const PegGears& content) {
        const auto& peg = AllPegs[cell];
        if (!peg) return;
        // A chessboard pattern: cell (2, 1) rests at rotationOffsetPer and (2, 2) at 0, so
        // neighbours to each side differ by half a step.
        peg->SetDefaultRotation(rotationOffsetPer * static_cast<float>((cell.X + cell.Y) % 2));
        peg->OnGearChanged.Add(this, &GearGridController::GearChanged);
        GiveInformation(peg->Owner(), content.PegInformation, *peg);
        if (peg->Owner()->IsEnding()) AllPegs[cell] = nullptr;  // it couldn't read its text
    });
    // SpawnPeg sets the pegs out at full spacing, and scaling their parent then draws them
    // together. It comes before the gears are placed, so that they jump to where the pegs have
    // ended up.
    _pegSpawningTransform->SetLocalScale(_pegSpawningTransform->LocalScale() * _scale);
    forEachCell([&](Cell cell, const PegGears& content) {
        if (AllPegs[cell]) Place(content, AllPegs[cell]);
    });
}

Ref<GearPeg> GearGridController::SpawnPeg(const PegGears& data, Cell cell) {
    const float spacing =
        GetRemoteConfiguration<ABTestingHeroBuildingConfig>()->Enable ? _offsetPerPegAB : _offsetPerPeg;
    const auto object = Instantiate(data.PegObject, _pegSpawningTransform);
    // Rows count downwards, so Y is subtracted. With a spacing of 1.4131, cell (2, 1) lies 2.8262
    // to the right and 1.4131 below the prefab's own position.
    object->SetPosition(object->Position() +
                        Vec3{spacing * static_cast<float>(cell.X), -spacing * static_cast<float>(cell.Y), 0});
    const auto peg = object->GetComponent<GearPeg>();
    peg->Cell = cell;
    const bool isInside =
        cell.X > 0 && cell.Y > 0 && cell.X < NumberColumns() - 1 && cell.Y < NumberRows() - 1;
    // Spinners keep off the border and never get two places side by side. On a board of 6 by 4
    // that leaves (1, 1), (3, 1), (2, 2) and (4, 2).
    peg->CanSpawnSpinner = isInside && (cell.X + cell.Y) % 2 == 0;
    peg->SetScaleMultiplier(peg->ScaleMultiplier() * _scale);
    peg->Drawn.PegWord = data.PegWord;
    return peg;
}

// If the object can't read its text, the error names its cell.
void GearGridController::GiveInformation(const Ref<SceneObject>& object, const std::string& information,
                                         GearPeg& peg) const {
    const auto receiver = object->GetComponent<ICustomGearInformationReceiver>();
    if (!receiver) return;
    object->SetName(Format("{0} ({1})", object->Name(), NameOfCell(peg.Cell)));
    auto texts = Split(information, ',');
    std::ranges::transform(texts, texts.begin(), Trim);
    receiver->InformationReceived(texts, peg, false);
}

std::string GearGridController::NameOfCell(Cell cell) const {
    return Format("{0}row {1}, cell {2}", _source.empty() ? "" : _source + ", ", cell.Y + 1, cell.X + 1);
}

// A ScriptableGear in the data wins over GearObject, which is then not made. With GearObject and a
// Gear id, both are made in this order, and the result is that of the id, even if PlaceGear
// returns null.
Ref<GearController> GearGridController::Place(const PegGears& data, const Ref<GearPeg>& peg) {
    Ref<GearController> placed;
    if (data.GearObject && !data.ScriptableGear) placed = PlaceObject(data, peg);
    auto definition = data.ScriptableGear;
    if (!definition && data.Gear != ItemNames::UNDEFINED)
        definition = GetItemService()->Get<ombrik::ScriptableGear>(data.Gear);
    return definition ? PlaceGear(*definition, data, peg) : placed;
}

// Null when the object is no gear.
Ref<GearController> GearGridController::PlaceObject(const PegGears& data, const Ref<GearPeg>& peg) {
    const auto object = Instantiate(data.GearObject);
    object->MoveToScene(Owner()->GetScene());
    const auto gear = object->GetComponent<GearController>();
    if (gear) {
        gear->Initialize();
        gear->DrawnAs = data.PieceWord;
        Equip(*gear, data, peg);
    }
    GiveInformation(object, data.GearInformation, *peg);
    if (!gear) {
        // An object that is no gear is noted on its peg, which is how Clear finds it to destroy
        // it.
        peg->Drawn.PieceWord = data.PieceWord;
        peg->Drawn.Piece = object;
        // Read after the object has received its text, so that a gear it may have put on the peg
        // by then is noted as well.
        peg->Drawn.PieceGear = peg->GearDisplay();
    }
    return gear;
}

Ref<GearController> GearGridController::PlaceGear(const ombrik::ScriptableGear& definition,
                                                  const PegGears& data, const Ref<GearPeg>& peg) {
    // Both refusals are logged with the cell's name and leave the rest of the board to be built as
    // usual.
    if (peg->GearDisplay()) {
        Log::Error(Format("{0}: {1} has no place beside the gear that is there.", NameOfCell(peg->Cell),
                          NameOf(definition.Id)),
                   this);
        return nullptr;
    }
    if (!definition.HasGearController()) {
        Log::Error(
            Format("{0}: {1} has no template for the board.", NameOfCell(peg->Cell), NameOf(definition.Id)),
            this);
        return nullptr;
    }
    const auto gear = definition.InstantiateGear(nullptr);
    gear->Owner()->MoveToScene(Owner()->GetScene());
    Equip(*gear, data, peg);
    GiveInformation(gear->Owner(), data.GearInformation, *peg);
    return gear;
}

void GearGridController::Equip(GearController& gear, const PegGears& data, const Ref<GearPeg>& peg) {
    // A power of 0 means that the level sets none, and the gear keeps its own.
    if (const double power = AuthoredGearPower()) gear.SetPower(power);
    Place(gear, peg);
    if (data.MergeTier > gear.MergeModule().GetMaxMergeTier())
        Log::Error(
            Format("{0}: {1} has no tier {2}.", NameOfCell(peg->Cell), NameOf(gear.gearName), data.MergeTier),
            this);
    gear.MergeModule().InitializeMergeTier(data.MergeTier);
    gear.LockModule().AddLock(this, data.LockType, true, true);
}

void GearGridController::Place(GearController& gear, const Ref<GearPeg>& peg) {
    gear.SetCurrentGearHolder(peg);
    // Must follow the new holder, since that is where the gear jumps to.
    gear.PlacementModule().JumpToPosition();
}

// Their mean comes to the middle of the board, as far as none of them leaves its frame.
Routine GearGridController::CenterPegs() {
    constexpr Vec2 room{3.75f, 2.25f};  // for the middles of pegs, to each side
    co_await wait::NextFrame();
    std::vector<Ref<SceneObject>> pegs;
    Vec2 sum, least{1e9f, 1e9f}, most{-1e9f, -1e9f};
    for (const auto& peg : AllPegs) {
        if (!peg) continue;
        const Vec2 place = Vec2::Of(peg->Owner()->Position());
        sum += place;
        least = {std::min(least.X, place.X), std::min(least.Y, place.Y)};
        most = {std::max(most.X, place.X), std::max(most.Y, place.Y)};
        pegs.push_back(peg->Owner());
    }
    // Also keeps the mean below from dividing by zero.
    if (pegs.empty()) co_return;
    const Vec2 middle = Vec2::Of(_middleTargetPositionForPegsTransform->Position());
    const Vec2 mean = sum / static_cast<float>(pegs.size());
    // Works on one axis. With middle 0, room 3.75 and pegs from -1 to 6 whose mean is 2, the move
    // may lie between -2.75 and -2.25. The wanted -2 is cut to -2.25, and the pegs end up from
    // -3.25 to 3.75.
    const auto way = [](float middle, float mean, float least, float most, float room) {
        const float lowest = middle - room - least, highest = middle + room - most;
        // Pegs that span more than the frame can't fit, and std::clamp mustn't be given crossed
        // limits. They then stick out equally: from 0 to 8 they move by -4.
        return lowest > highest ? (lowest + highest) / 2 : std::clamp(middle - mean, lowest, highest);
    };
    const Vec3 move{way(middle.X, mean.X, least.X, most.X, room.X),
                    way(middle.Y, mean.Y, least.Y, most.Y, room.Y), 0};
    for (const auto& peg : pegs) peg->SetPosition(peg->Position() + move);
}

Routine GearGridController::RecenterPegs() {
    co_await CenterPegs();  // their gears move with them
    GearChanged(nullptr);
}

void GearGridController::RemovePeg(Cell index) {
    const auto peg = TryGetPegFromIndex(index);
    if (!peg) return;
    if (const auto gear = peg->GearDisplay()) {
        gear->SetCurrentGearHolder(nullptr);
        Destroy(gear->Owner());
    }
    // The cell is emptied and the state raised before GearChanged, so that gears which look at
    // their neighbours or ask for a chain find the board without this peg. The local reference
    // still holds the peg for the Destroy.
    AllPegs[index] = nullptr;
    Destroy(peg->Owner());
    BoardHasChanged();
    GearChanged(nullptr);
}

}  // namespace ombrik
