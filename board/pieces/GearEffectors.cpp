/*
 * Applies an effect to the gears of one row or column while the game is in a chosen phase.
 * InformationReceived reads five values, brings the index into range and subscribes to phase
 * changes; the callback then reverts, moves and applies as the new phase demands. The base class
 * decides when and where, its subclasses decide what happens to the pegs: one registers a
 * production modifier with spawners, the other puts ice around gears. The index of the line
 * doubles as the wear of the piece, so SetWear can put it back on a given line.
 */
#include <algorithm>

#include "battlefield/stage/GameStateManager.h"
#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "board/grid/GearSpinnerController.h"
#include "board/grid/IWorn.h"
#include "board/modules/GearLockModule.h"
#include "board/pieces/BoardPiece.h"
#include "board/pieces/IceGearController.h"
#include "board/production/GearSpawnerController.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/Numbers.h"
#include "platform/data/Random.h"
#include "platform/data/Suggestion.h"

namespace ombrik {

namespace {

// Reads an enumerator by its name or number.
template <class E>
std::optional<E> ReadEnum(const std::string& text, std::initializer_list<std::string_view> names) {
    // The names must stand in the order of the enumerators, which have to count up from 0. With
    // {"Column", "Row"} both "Row" and "1" give the enumerator 1. Text that is no number matches
    // by name alone, since an empty ParseInt result equals no value.
    int value = 0;
    for (const std::string_view name : names) {
        if (text == name || ParseInt(text) == value) return static_cast<E>(value);
        ++value;
    }
    return std::nullopt;
}

std::optional<GameState> ReadState(const std::string& text) {
    if (const auto named = EnumFromName<GameState>(text)) return named;
    const auto number = ParseInt(text);
    // The cast itself would take any number, so a number has to belong to an enumerator of
    // GameState first.
    return number && EnumerationOf(GameState{}).Find(static_cast<std::int64_t>(*number))
               ? std::optional(static_cast<GameState>(*number))
               : std::nullopt;
}

}  // namespace

// Does something to all gears of a row or a column in one phase of the game, and may move to another row or column in
// another.
class GearEffectorController : public Component, public ICustomGearInformationReceiver, public IWorn {
    DESCRIBED_CLASS(GearEffectorController, Component)

public:
    enum class EffectorDirection { Column, Row };
    enum class EffectorMotion { None, Random, Increment, Deincrement };

    void InformationReceived(const std::vector<std::string>& information, GearPeg&, bool) override {
        // A refused piece returns before it subscribes, so phase changes don't reach it.
        if (!Read(information)) return Refuse(information);
        WrapIndex();
        GameStateManager::Instance()->OnStateChanged.Add(this, [this](GameState state) {
            // The order matters: the revert needs the pegs of the old line, so it comes before the
            // move, and the new line is the one that gets the effect. If both phases are the same,
            // the piece moves first and then applies.
            if (state != _effectorApplication) RevertEffect(GetCurrentPegs());
            if (state == _effectorMotionApplication) MovePosition();
            if (state == _effectorApplication) ApplyEffect(GetCurrentPegs());
        });
    }
    static std::string GenerateCustomInformation(EffectorDirection direction, GameState application,
                                                 EffectorMotion motion, GameState motionApplication,
                                                 int index) {
        // Writes the values in the order in which Read expects them, as numbers, which ReadEnum
        // and ReadState accept as well as names. Row, Increment and index 2 give "1,...,2,...,2",
        // with the two phases in between.
        return Format("{0},{1},{2},{3},{4}", static_cast<int>(direction), static_cast<int>(application),
                      static_cast<int>(motion), static_cast<int>(motionApplication), index);
    }
    std::vector<Ref<GearPeg>> GetCurrentPegs() const {
        const auto board = GearGridController::Instance();
        return _effectorDirection == EffectorDirection::Row ? board->GetAllPegsInRow(_attachmentIndex)
                                                            : board->GetAllPegsInColumn(_attachmentIndex);
    }
    int Wear() const override { return _attachmentIndex; }
    void SetWear(int wear) override {
        // Reverts while the index still names the old line. The new one may come from a board of
        // another size, so it is wrapped before any pegs are fetched with it.
        RevertEffect(GetCurrentPegs());
        _attachmentIndex = wear;
        WrapIndex();
        if (GameStateManager::Instance()->CurrentGameState() == _effectorApplication)
            ApplyEffect(GetCurrentPegs());
    }

protected:
    virtual void ApplyEffect(const std::vector<Ref<GearPeg>>& pegs) = 0;
    // Also called when nothing has been applied, as on a change between two other phases, so an
    // override has to cope with that.
    virtual void RevertEffect(const std::vector<Ref<GearPeg>>& pegs) = 0;

private:
    // Direction, the phase of its effect, its motion, the phase in which it moves, and the row or column.
    bool Read(const std::vector<std::string>& information) {
        if (information.size() != 5) return false;
        const auto direction = ReadEnum<EffectorDirection>(information[0], {"Column", "Row"});
        const auto application = ReadState(information[1]);
        const auto motion =
            ReadEnum<EffectorMotion>(information[2], {"None", "Random", "Increment", "Deincrement"});
        const auto motionApplication = ReadState(information[3]);
        const auto index = ParseInt(information[4]);
        // The fields are written after all five values have been read, so a bad one leaves none of
        // them half changed.
        if (!direction || !application || !motion || !motionApplication || !index) return false;
        _effectorDirection = *direction;
        _effectorApplication = *application;
        _effectorMotion = *motion;
        _effectorMotionApplication = *motionApplication;
        _attachmentIndex = *index;
        return true;
    }
    void Refuse(const std::vector<std::string>& information) {
        auto words = EnumerationOf(GameState{}).Names();
        words.insert(words.end(), {"Column", "Row", "None", "Random", "Increment", "Deincrement"});
        // Finds the first word that is neither a number nor a known name, to suggest a similar
        // one. If there is none, as when just the count is wrong, the suggestion stays empty.
        const auto wrong = std::ranges::find_if(information, [&](const std::string& word) {
            return !ParseInt(word) && std::ranges::find(words, word) == words.end();
        });
        BoardPiece::Refuse(*this, information,
                           "Information validation failed: {0} | {1} | {2} | Expected 5 Values!",
                           wrong == information.end() ? "" : DidYouMean(*wrong, words));
    }
    void MovePosition() {
        // A random move may land on the line where the piece already is. With None the index stays
        // as it was.
        if (_effectorMotion == EffectorMotion::Random)
            _attachmentIndex = Random::Shared().Below(NumberOfPlaces());
        if (_effectorMotion == EffectorMotion::Increment) ++_attachmentIndex;
        if (_effectorMotion == EffectorMotion::Deincrement) --_attachmentIndex;
        WrapIndex();
    }
    void WrapIndex() {
        // At least 1, because a board without lines would otherwise cause a division by zero
        // below.
        const int count = std::max(NumberOfPlaces(), 1);
        // The remainder of a negative number is negative in C++, hence the second step. With 5
        // lines, -1 becomes -1 + 5 = 4, and 5 becomes 0, so motion goes round at both ends.
        _attachmentIndex = (_attachmentIndex % count + count) % count;
    }
    int NumberOfPlaces() const {
        const auto board = GearGridController::Instance();
        return _effectorDirection == EffectorDirection::Row ? board->NumberRows() : board->NumberColumns();
    }

    EffectorDirection _effectorDirection{};
    GameState _effectorApplication{};
    EffectorMotion _effectorMotion{};
    GameState _effectorMotionApplication{};
    int _attachmentIndex = 0;
};
DESCRIBE(GearEffectorController)

class GearEffectorBoostController : public GearEffectorController {
    DESCRIBED_CLASS(GearEffectorBoostController, GearEffectorController)

protected:
    void ApplyEffect(const std::vector<Ref<GearPeg>>& pegs) override {
        for (const auto& peg : pegs) {
            const auto spawner = peg->GearDisplay().As<GearSpawnerController>();
            // Registered under this piece, which is the key that RevertEffect hands back to remove
            // it. Pegs without a spawner are passed over.
            if (spawner) spawner->AddExternalProductionModifier(this, _productionMultiplierAddition);
        }
    }
    void RevertEffect(const std::vector<Ref<GearPeg>>& pegs) override {
        for (const auto& peg : pegs) {
            const auto spawner = peg->GearDisplay().As<GearSpawnerController>();
            if (spawner) spawner->RemoveExternalProductionMultiplier(this);
        }
    }

private:
    float _productionMultiplierAddition = 0.5f;
};
DESCRIBE(GearEffectorBoostController, _productionMultiplierAddition)

class GearEffectorFreezeController : public GearEffectorController {
    DESCRIBED_CLASS(GearEffectorFreezeController, GearEffectorController)

protected:
    void ApplyEffect(const std::vector<Ref<GearPeg>>& pegs) override {
        for (const auto& peg : pegs) {
            const auto gear = peg->GearDisplay();
            // Empty pegs and spinners get no ice, nor do gears that are frozen already. So a
            // second call without a revert in between adds no second layer.
            if (!gear || gear->As<GearSpinnerController>() || gear->LockModule().IsFrozen()) continue;
            _allIceGears.push_back(IceGearController::Freeze(_iceGearPrefab, *gear));
        }
    }
    // Goes by the remembered ice instead of the pegs, so it also thaws gears that have left the
    // line since.
    void RevertEffect(const std::vector<Ref<GearPeg>>&) override {
        // The list is emptied before the loop, so a repeated revert finds nothing to do. Ice that
        // has broken meanwhile is skipped, and destroying the rest lifts the freeze in
        // IceGearController::OnDestroyed.
        for (const auto& ice : std::exchange(_allIceGears, {})) {
            if (ice) Destroy(ice->Owner());
        }
    }

private:
    Ref<IceGearController> _iceGearPrefab;
    std::vector<Ref<IceGearController>> _allIceGears;
};
DESCRIBE(GearEffectorFreezeController, _iceGearPrefab)

}  // namespace ombrik
