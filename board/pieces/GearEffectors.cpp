#include "board/pieces/GearEffectors.h"

#include <algorithm>

#include "board/grid/GearPeg.h"
#include "board/grid/GearSpinnerController.h"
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

DESCRIBE(GearEffectorController)
DESCRIBE(GearEffectorBoostController, _productionMultiplierAddition)
DESCRIBE(GearEffectorFreezeController, _iceGearPrefab)

namespace {

// Reads an enumerator by its name or number.
template <class E>
std::optional<E> ReadEnum(const std::string& text, std::initializer_list<std::string_view> names) {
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
    return number && EnumerationOf(GameState{}).Find(static_cast<std::int64_t>(*number))
               ? std::optional(static_cast<GameState>(*number))
               : std::nullopt;
}

}  // namespace

void GearEffectorController::InformationReceived(const std::vector<std::string>& information, GearPeg&,
                                                 bool) {
    if (information.size() == 5) {
        const auto direction = ReadEnum<EffectorDirection>(information[0], {"Column", "Row"});
        const auto application = ReadState(information[1]);
        const auto motion =
            ReadEnum<EffectorMotion>(information[2], {"None", "Random", "Increment", "Deincrement"});
        const auto motionApplication = ReadState(information[3]);
        const auto index = ParseInt(information[4]);
        if (direction && application && motion && motionApplication && index) {
            _effectorDirection = *direction;
            _effectorApplication = *application;
            _effectorMotion = *motion;
            _effectorMotionApplication = *motionApplication;
            _attachmentIndex = *index;
            WrapIndex();
            GameStateManager::Instance()->OnStateChanged.Add(this, [this](GameState state) {
                if (state != _effectorApplication) RevertEffect(GetCurrentPegs());
                if (state == _effectorMotionApplication) MovePosition();
                if (state == _effectorApplication) ApplyEffect(GetCurrentPegs());
            });
            return;
        }
    }
    auto words = EnumerationOf(GameState{}).Names();
    words.insert(words.end(), {"Column", "Row", "None", "Random", "Increment", "Deincrement"});
    const auto wrong = std::ranges::find_if(information, [&](const std::string& word) {
        return !ParseInt(word) && std::ranges::find(words, word) == words.end();
    });
    BoardPiece::Refuse(*this, information,
                       "Information validation failed: {0} | {1} | {2} | Expected 5 Values!",
                       wrong == information.end() ? "" : DidYouMean(*wrong, words));
}

std::string GearEffectorController::GenerateCustomInformation(EffectorDirection direction,
                                                              GameState application, EffectorMotion motion,
                                                              GameState motionApplication, int index) {
    return Format("{0},{1},{2},{3},{4}", static_cast<int>(direction), static_cast<int>(application),
                  static_cast<int>(motion), static_cast<int>(motionApplication), index);
}

std::vector<Ref<GearPeg>> GearEffectorController::GetCurrentPegs() const {
    const auto board = GearGridController::Instance();
    return _effectorDirection == EffectorDirection::Row ? board->GetAllPegsInRow(_attachmentIndex)
                                                        : board->GetAllPegsInColumn(_attachmentIndex);
}

int GearEffectorController::NumberOfPlaces() const {
    const auto board = GearGridController::Instance();
    return _effectorDirection == EffectorDirection::Row ? board->NumberRows() : board->NumberColumns();
}

void GearEffectorController::WrapIndex() {
    const int count = std::max(NumberOfPlaces(), 1);
    _attachmentIndex = (_attachmentIndex % count + count) % count;
}

void GearEffectorController::SetWear(int wear) {
    RevertEffect(GetCurrentPegs());
    _attachmentIndex = wear;
    WrapIndex();
    if (GameStateManager::Instance()->CurrentGameState() == _effectorApplication)
        ApplyEffect(GetCurrentPegs());
}

void GearEffectorController::MovePosition() {
    if (_effectorMotion == EffectorMotion::Random)
        _attachmentIndex = Random::Shared().Below(NumberOfPlaces());
    if (_effectorMotion == EffectorMotion::Increment) ++_attachmentIndex;
    if (_effectorMotion == EffectorMotion::Deincrement) --_attachmentIndex;
    WrapIndex();
}

void GearEffectorBoostController::ApplyEffect(const std::vector<Ref<GearPeg>>& pegs) {
    for (const auto& peg : pegs) {
        const auto spawner = peg->GearDisplay().As<GearSpawnerController>();
        if (spawner) spawner->AddExternalProductionModifier(this, _productionMultiplierAddition);
    }
}

void GearEffectorBoostController::RevertEffect(const std::vector<Ref<GearPeg>>& pegs) {
    for (const auto& peg : pegs) {
        const auto spawner = peg->GearDisplay().As<GearSpawnerController>();
        if (spawner) spawner->RemoveExternalProductionMultiplier(this);
    }
}

void GearEffectorFreezeController::ApplyEffect(const std::vector<Ref<GearPeg>>& pegs) {
    for (const auto& peg : pegs) {
        const auto gear = peg->GearDisplay();
        if (!gear || gear->As<GearSpinnerController>() || gear->LockModule().IsFrozen()) continue;
        _allIceGears.push_back(IceGearController::Freeze(_iceGearPrefab, *gear));
    }
}

void GearEffectorFreezeController::RevertEffect(const std::vector<Ref<GearPeg>>&) {
    for (const auto& ice : std::exchange(_allIceGears, {})) {
        if (ice) Destroy(ice->Owner());
    }
}

}  // namespace ombrik
