#pragma once

#include <string>

#include "platform/core/Announcement.h"
#include "platform/scene/Component.h"

namespace ombrik {

class GearController;
class GearDeadzone;

// Tells new players in a sentence what they would hardly find out by themselves: over what it is about, when it matters, and
// not often. That a gear gets nothing, that spinners share, how gears are read, put aside and sold. Lessons go before it.
class BoardHints : public Component {
    DESCRIBED_CLASS(BoardHints, Component)

public:
    void OnFirstFrame() override;
    void Update() override;

private:
    void JudgeLastMove();
    bool IsOneMore() const;
    void SuggestSomething();
    // Returns false when it has been told often enough.
    bool Tell(const std::string& key, int mostTimes, const Ref<SceneObject>& place);

    Ref<SceneObject> _hintPrefab;
    Ref<GearDeadzone> _deadzone;
    Ref<GearController> _placed;  // and not judged yet
    double _placedAt = 0;
    double _goneAt = -1;  // when the last gear has left its peg
    float _change = 0;    // of what the spawners promise, since then
    double _quietUntil = 0;
};

}  // namespace ombrik
