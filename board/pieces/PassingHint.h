#pragma once

#include <string>

#include "platform/motion/Tween.h"
#include "platform/scene/Component.h"

namespace ombrik {

// A sentence about a piece of the board, shown for some seconds on the frame between board and shop, where it
// covers neither. Only one is shown at a time: a new one replaces it.
class PassingHint : public Component {
    DESCRIBED_CLASS(PassingHint, Component)

public:
    static bool IsAnyShown();  // questions don't count
    // Shows a text that no piece has in its template.
    static void Say(const std::string& text);
    // Takes away a text that is no longer true. Others stay.
    static void Withdraw(const std::string& text);
    // Called in each frame with a question, that stands there while nothing else is said. An empty one takes it away.
    static void Ask(const std::string& question);

    void OnEnabled() override;
    void LateUpdate() override;

private:
    void TakePlace();

    float _seconds = 5;
    Ref<SceneObject> _about;  // the piece, which nods meanwhile; may be null
    Tween _end;
    bool _isQuestion = false;
};

}  // namespace ombrik
