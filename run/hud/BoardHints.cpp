#include <algorithm>
#include <cmath>
#include <string>
#include <vector>

#include "board/grid/BoardText.h"
#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "board/grid/GearSpinnerController.h"
#include "board/input/GearDeadzone.h"
#include "board/input/GearInputController.h"
#include "board/modules/GearLockModule.h"
#include "board/modules/GearPurchaseModule.h"
#include "board/modules/GearScoreModule.h"
#include "board/modules/GearVisualModule.h"
#include "board/pieces/PassingHint.h"
#include "board/production/GearSpawnerController.h"
#include "common/localization/Localization.h"
#include "framework/popups/PopupSystem.h"
#include "persistence/PlayerLevel.h"
#include "persistence/local/LocalValues.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/input/Input.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Component.h"
#include "platform/scene/SceneObject.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/bookkeeping/GameWorldStatsManager.h"
#include "run/generation/FightDetail.h"
#include "run/generation/ScriptableLevel.h"
#include "run/rules/GameplayService.h"
#include "run/rules/IMode.h"
#include "run/shop/PurchaseShopController.h"
#include "tutorial/TutorialSystem.h"

namespace ombrik {

namespace {

constexpr double PauseBetweenHints = 12;  // seconds
constexpr int Often = 3;

bool CanTell() {
    const auto lessons = TutorialSystem::Instance();
    if (NakamaManager::ReloadingGame()) return false;
    return PurchaseShopController::IsStoreFullyOpen() && !(lessons && lessons->IsTutorialRunning());
}

bool TouchesSpinner(const GearController& gear) {
    const auto board = GearGridController::Instance();
    const auto around = GearGridControllerHelpers::GetAdjacentGears(board->AllPegs, *gear.CurrentPeg());
    return std::ranges::any_of(
        around, [](const auto& other) { return other && other->template As<GearSpinnerController>(); });
}

Ref<GearController> FirstOffer() {
    for (const auto& gear : PurchaseShopController::OpenShop()->GetCurrentGearsInSlots()) {
        if (gear) return gear;
    }
    return nullptr;
}

// Whether something is sold for coins, and the player has too few for all of it.
bool IsBroke() {
    const int coins = GameWorldStatsManager::Instance()->Coins();
    bool isAnyTooDear = false;
    for (const auto& gear : PurchaseShopController::OpenShop()->GetCurrentGearsInSlots()) {
        if (!gear) continue;
        const GearPurchaseModule& purchase = gear->PurchaseModule();
        if (purchase.RewardedADButtonForPurchase || purchase.GemCost > 0) continue;
        if (purchase.CurrentCost() <= coins) return false;
        isAnyTooDear = true;
    }
    return isAnyTooDear;
}

Ref<GearController> FindOnBoard(bool isFrozen) {
    for (const auto& gear : GearGridController::Instance()->GetAllGearsOnBoard()) {
        if (!gear->As<GearSpinnerController>() && gear->LockModule().IsFrozen() == isFrozen) return gear;
    }
    return nullptr;
}

// What the level asks the player to decide. Empty once he has, or in the second fight.
std::string OpenQuestion() {
    const auto level = CurrentMode()->GetLevelOn();
    const bool isUndecided = GameProgressManager::Instance()->FightIndex() < 2 &&
                             !BoardText::IsDecided(*GearGridController::Instance(), level->hintAbout);
    return isUndecided ? level->hintKey : "";
}

bool BeastsCome() {
    const auto& fight = GameProgressManager::Instance()->CurrentFight();
    return fight && std::ranges::any_of(fight->Enemies, &EnemyDetail::IsBeast);
}

constexpr float HardlyAnything = 0.03f;

bool StandsStill(GearController& gear) {
    const auto spawner = gear.As<GearSpawnerController>();
    return spawner && spawner->IsActiveProducer() && spawner->RoundedDisplayValue() < HardlyAnything;
}

std::vector<Ref<GearController>> FindWorkingSpawners() {
    auto gears = GearGridController::Instance()->GetAllGearsOnBoard();
    std::erase_if(gears, [](const auto& gear) {
        return !gear->template As<GearSpawnerController>() || StandsStill(*gear);
    });
    return gears;
}

bool HasFlywheel(const GearChain& chain) {
    return std::ranges::any_of(chain.Gears, [](const auto& gear) {
        return gear->GearType() == GearType::Producer && gear->ScoreModule().ScoreValue() > 0;
    });
}

std::string WhyStandsStill(const GearController& spawner) {
    const GearChain& chain =
        GearGridController::Instance()->ChainOf(*spawner.CurrentPeg(), ChainKind::Turning);
    const std::size_t pushes = chain.Contacts.size();
    return pushes == 0                         ? "l_hint_no_spinner"
           : pushes == 1 && HasFlywheel(chain) ? "l_hint_shared"
                                               : "l_hint_no_number";
}

// The value that counts how often a hint was given. Bosses and the tower count anew: the campaign's may be long ago.
std::string NameOfCount(const std::string& key) {
    const GameplayMode mode = CurrentMode()->Kind();
    return "told_" + key +
           (mode == GameplayMode::Default ? ""
            : mode == GameplayMode::Boss  ? "_boss"
                                          : "_tower");
}

}  // namespace

// Gives players short hints at the right moment and not too often; the gear that one is about nods meanwhile. They tell
// why a gear gets no strength and that each one slows its spinner, how gears are read, put aside and sold, what raging
// enemies do, and what hearts are lost to. Lessons have none, and what the board refuses it explains itself, see PieceText. A
// question that the level asks stays until the player has decided, or until the second fight begins.
class BoardHints : public Component {
    DESCRIBED_CLASS(BoardHints, Component)

public:
    void OnFirstFrame() override {
        const auto board = GearGridController::Instance();
        board->OnGearChangedOnBoard.Add(this, [this](const Ref<GearController>& gear) {
            if (!_judgement.empty())
                PassingHint::Withdraw(Localization::GetTranslation(std::exchange(_judgement, "")));
            _changedAt = Clock::UnscaledTime();
            if (!gear) _goneAt = _changedAt;
            if (!gear || !CanTell()) return;
            _placed = gear;
            _placedAt = Clock::UnscaledTime();
            _change = 0;
        });
        GearSpawnerController::OnAnyProductionFeedback.Add(this, [this](float change) { _change += change; });
        const auto hand = board->Owner()->GetComponent<GearInputController>();
        hand->OnGearHeld.Add(this, [](GearController&) {
            LocalValues::SetInt(NameOfCount("l_hint_hold"), 1);  // the player knows how to do it
        });
    }
    void Update() override {
        const bool isChanged = _placed || _judgedAt < _changedAt;
        if (!isChanged && Clock::UnscaledTime() < _quietUntil) return;
        if (!CanTell()) {
            _placed = nullptr;
            _working.clear();
            _judgedAt = -1;
            _quietUntil = Clock::UnscaledTime() + 2;  // the shop opens first
        } else if (isChanged) {
            constexpr double untilAllIsComputed = 0.3;
            if (Clock::UnscaledTime() - _changedAt <= untilAllIsComputed) return;
            if (_placed) JudgeLastMove();
            if (!Input::IsPointerHeld()) JudgeOthers();
        } else {
            SuggestSomething();
        }
    }
    // Late, since a tween ends the sentence before: so the question follows in the same frame.
    void LateUpdate() override {
        const std::string question = CanTell() ? OpenQuestion() : "";
        PassingHint::Ask(question.empty() ? "" : Localization::GetTranslation(question));
    }

private:
    void JudgeLastMove() {
        const auto gear = std::exchange(_placed, nullptr);
        const auto peg = gear->CurrentPeg();
        if (!peg || gear->As<GearSpinnerController>()) return;
        constexpr float worse = -0.005f;
        if (StandsStill(*gear)) {
            _judgement = WhyStandsStill(*gear);
        } else if (_change < worse && IsOneMore() && TouchesSpinner(*gear)) {
            _judgement = "l_hint_shared";
        }
        if (!_judgement.empty()) Tell(_judgement, Often, gear);
    }
    // Tells if the last move has stopped a spawner elsewhere on the board.
    void JudgeOthers() {
        _judgedAt = Clock::UnscaledTime();
        const auto before = std::exchange(_working, FindWorkingSpawners());
        if (!_judgement.empty()) return;
        const auto stopped = std::ranges::find_if(
            before, [](const auto& gear) { return gear && gear->CurrentPeg() && StandsStill(*gear); });
        if (stopped == before.end()) return;
        _judgement = WhyStandsStill(**stopped);
        Tell(_judgement, Often, *stopped);
    }
    // Whether the placed gear is an additional one, and wasn't moved there or merged.
    bool IsOneMore() const {
        constexpr double together = 0.2;
        return std::abs(_goneAt - _placedAt) > together;
    }
    void SuggestSomething() {
        constexpr int lastLevel = 6;  // players of higher levels know all this
        _quietUntil = Clock::UnscaledTime() + 1;
        // A popup would hide the hint, and most are given only once.
        if (PassingHint::IsAnyShown() || Input::IsPointerHeld() || !PopupSystem::Current()->IsEmpty()) return;
        const auto offer = FirstOffer();
        if (BeastsCome() && Tell("l_hint_beasts", 2)) return;
        if (GameWorldStatsManager::Instance()->DamageLastTurn() > 0 && Tell("l_hint_hearts", 1)) return;
        const std::string question = OpenQuestion();
        if (offer && !question.empty() && Tell(question, 1, offer)) return;
        if (PlayerLevel() < 1 || PlayerLevel() > lastLevel) return;
        if (offer && Tell("l_hint_hold", 1, offer)) return;
        const auto frozen = FindOnBoard(true);
        if (frozen && Tell("l_frozenGearHint", 1, frozen)) return;
        const auto gear = IsBroke() ? FindOnBoard(false) : nullptr;
        if (gear && Tell("l_hint_sell", 1, gear)) return;
        if (!Tell("l_hint_aside", 1)) return;
        Tween::CompleteAll(_deadzone->Owner());
        Tween::Scale(_deadzone->Owner(), {0.1f, 0.1f, 0}, 2).AsPunch(4, 1);
    }
    // A gear that it is about nods. Returns false if the player has seen this hint `mostTimes` already.
    bool Tell(const std::string& key, int mostTimes, const Ref<GearController>& gear = nullptr) {
        const int told = LocalValues::GetInt(NameOfCount(key));
        if (told >= mostTimes) return false;
        LocalValues::SetInt(NameOfCount(key), told + 1);
        _quietUntil = Clock::UnscaledTime() + PauseBetweenHints;
        PassingHint::Say(Localization::GetTranslation(key));
        if (gear)
            for (float delay = 0; delay < 2; delay += 0.5f) gear->VisualModule().TriggerBoop(delay);
        return true;
    }

    Ref<GearDeadzone> _deadzone;
    Ref<GearController> _placed;  // not checked yet
    std::string _judgement;       // what was said about the last move: the next one may change it
    double _placedAt = 0;
    std::vector<Ref<GearController>> _working;  // spawners that got strength when the player last let go
    double _changedAt = 0;
    double _judgedAt = -1;
    double _goneAt = -1;  // the time at which the last gear has left its peg
    float _change = 0;    // of the production that spawners promise, since that time
    double _quietUntil = 0;
};
DESCRIBE(BoardHints, _deadzone)

}  // namespace ombrik
