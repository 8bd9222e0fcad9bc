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

// The classic first level: there is a lesson before each of its first four fights. A lesson sets the shop's
// offers, allows a single move on the board, waits for it, and releases everything at the end. Its panel has
// a page for each move.
//
// If the board isn't as the lesson expects, the lesson ends and the player plays on.
class ACoreLesson : public ATutorialStep {
    DESCRIBED_CLASS(ACoreLesson, ATutorialStep)

public:
    void CleanUp(TutorialSystem& system) override;

protected:
    Routine WaitForStore();  // waits until a shop opens
    // Gives the player coins, and locks shop and board until the offers are there.
    Routine Begin(int coins);
    void ShowPanel(Vec3 offsetAB);
    static void PlacePanel(const Ref<SceneObject>& panel, Vec3 offsetAB);  // `offsetAB` is for siege towers
    void NextPage() const;
    // Shows a finger on the way from `gear` to the peg, until the peg's gear has changed and `isOver` is true.
    Routine Drag(Ref<TutorialSystem> system, std::function<Ref<GearController>()> gear, Ref<GearPeg> target,
                 std::function<bool()> isOver);
    Routine BuyFor(Ref<TutorialSystem> system, Ref<GearPeg> target);  // the gear in the first slot
    Routine Move(Ref<TutorialSystem> system, Ref<GearController> gear, Ref<GearPeg> target);
    // Locks everything but the fight button, and waits until the player has pressed it.
    Routine Fight(Ref<TutorialSystem> system, std::string step, std::string property);
    void End();
    void GiveUp();  // unlocks everything, including the shop

    static Ref<GearPeg> PegAt(Cell cell);
    static Ref<GearController> Offer();  // the gear in the first slot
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

// The player places a gear, and fights.
class CoreFirstStep : public ACoreLesson {
    DESCRIBED_CLASS(CoreFirstStep, ACoreLesson)

public:
    Routine Execute(Ref<TutorialSystem> system) override;

private:
    Ref<SceneObject> _root;  // moves with the board
    Vec3 _offset{}, _offsetAB{};
    Cell _targetPegIndex;
};

// The player places a gear, which changes places with the old one.
class CoreSecondStep : public ACoreLesson {
    DESCRIBED_CLASS(CoreSecondStep, ACoreLesson)

public:
    Routine Execute(Ref<TutorialSystem> system) override;

private:
    Vec3 _offsetAB{};
    Cell _targetPegIndex, _swapPegIndex;
};

// The player places a gear, and moves the caveman next to it.
class CoreThirdStep : public ACoreLesson {
    DESCRIBED_CLASS(CoreThirdStep, ACoreLesson)

public:
    Routine Execute(Ref<TutorialSystem> system) override;

private:
    Vec3 _offsetAB{}, _offsetABMove{};
    Cell _targetPegIndex, _swapPegIndex, _endingPositionPegIndex;
};

// The player merges two gears, and rerolls the shop.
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
