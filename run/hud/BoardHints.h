#pragma once

#include <string>
#include <vector>

#include "platform/scene/Component.h"

namespace ombrik {

class GearController;
class GearDeadzone;

// Gives players short hints at the right moment and not too often; the gear that one is about nods meanwhile. They tell
// why a gear gets no strength and that each one slows its spinner, how gears are read, put aside and sold, what raging
// enemies do, and what hearts are lost to. Lessons have none, and what the board refuses it explains itself, see PieceText. A
// question that the level asks stays until the player has decided, or until the second fight begins.
class BoardHints : public Component {
    DESCRIBED_CLASS(BoardHints, Component)

public:
    void OnFirstFrame() override;
    void Update() override;
    void LateUpdate() override;

private:
    void JudgeLastMove();
    void JudgeOthers();
    bool IsOneMore() const;
    void SuggestSomething();
    // A gear that it is about nods. Returns false if the player has seen this hint `mostTimes` already.
    bool Tell(const std::string& key, int mostTimes, const Ref<GearController>& gear = nullptr);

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

}  // namespace ombrik
