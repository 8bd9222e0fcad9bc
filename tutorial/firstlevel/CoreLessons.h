#pragma once

#include <string>
#include <vector>

#include "board/grid/Cell.h"
#include "platform/data/Json.h"
#include "tutorial/ATutorialStep.h"
#include "tutorial/firstlevel/TutorialBoardLock.h"
#include "tutorial/firstlevel/TutorialHints.h"

namespace ombrik {

class Animator;
class PurchaseShopController;
class ScriptableGear;

namespace FTUE {

// The classic first level: a lesson before each of its first four fights. Each offers gears of its own,
// leaves one move on the board, waits for it, and hands everything back at the end. Its panel has a page for
// each move.
//
// Cells that aren't as the lesson needs them end it: the player plays on.
class ACoreLesson : public ATutorialStep {
    DESCRIBED_CLASS(ACoreLesson, ATutorialStep)

public:
    void CleanUp(TutorialSystem& system) override;

protected:
    Routine WaitForStore();  // that opens from now on
    // Pays the player, and closes all of shop and board until the offers are there.
    Routine Begin(int coins);
    void ShowPanel(Vec3 offsetAB);
    static void PlacePanel(const Ref<SceneObject>& panel, Vec3 offsetAB);  // only beside siege towers
    void NextPage() const;
    // Until that peg has got another gear, or `isOver`. A finger leads there from what `gear` gives.
    Routine Drag(Ref<TutorialSystem> system, std::function<Ref<GearController>()> gear, Ref<GearPeg> target,
                 std::function<bool()> isOver);
    // Locks all, and lets the player begin the fight.
    Routine Fight(Ref<TutorialSystem> system, std::string step, std::string property);
    void End();
    void GiveUp();  // the player does what he likes, also with the shop

    static Ref<GearPeg> PegAt(Cell cell);
    static Ref<GearController> Offer();  // the first one
    static std::string NameOn(const Ref<GearPeg>& peg);
    static void Track(const std::string& step, const Json& properties);
    static void TrackWave(const std::string& step);

    Ref<SceneObject> _rootTuto;
    Ref<Animator> _animator;
    std::vector<Ref<ScriptableGear>> _forcedOffers;
    TutorialDragHint _hint;
    TutorialFingerHint _buttonHint;
    TutorialBoardLock _board;
    Ref<PurchaseShopController> _shop;
};

// Place a gear, and fight.
class CoreFirstStep : public ACoreLesson {
    DESCRIBED_CLASS(CoreFirstStep, ACoreLesson)

public:
    Routine Execute(Ref<TutorialSystem> system) override;

private:
    Ref<SceneObject> _root;  // goes along with the board
    Vec3 _offset{}, _offsetAB{};
    Cell _targetPegIndex;
};

// Place a gear, and let it change places with the old one.
class CoreSecondStep : public ACoreLesson {
    DESCRIBED_CLASS(CoreSecondStep, ACoreLesson)

public:
    Routine Execute(Ref<TutorialSystem> system) override;

private:
    Vec3 _offsetAB{};
    Cell _targetPegIndex, _swapPegIndex;
};

// Place a gear, and move the caveman to it.
class CoreThirdStep : public ACoreLesson {
    DESCRIBED_CLASS(CoreThirdStep, ACoreLesson)

public:
    Routine Execute(Ref<TutorialSystem> system) override;

private:
    Vec3 _offsetAB{}, _offsetABMove{};
    Cell _targetPegIndex, _swapPegIndex, _endingPositionPegIndex;
};

// Merge two gears, and reroll the shop.
class CoreFourthStep : public ACoreLesson {
    DESCRIBED_CLASS(CoreFourthStep, ACoreLesson)

public:
    Routine Execute(Ref<TutorialSystem> system) override;

private:
    Vec3 _offsetAB{};
    Cell _mergePegIndex;
};

}  // namespace FTUE

}  // namespace ombrik
