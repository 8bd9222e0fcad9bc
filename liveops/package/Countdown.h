#pragma once

#include <memory>
#include <optional>
#include <string>

#include "platform/data/DateTime.h"
#include "platform/scene/Component.h"

namespace ombrik {
class Text;
}

namespace ombrik::Tesker {

class TimeConditions;

// Shows how long an offer will still be there.
class Countdown : public Component {
    DESCRIBED_CLASS(Countdown, Component)

public:
    void Init(bool display, std::shared_ptr<TimeConditions> activeTime);  // hidden if the offer has no end
    void Display(bool isShown);
    bool IsOver() const;  // false if it has no time

    void OnEnabled() override { _shownSeconds.reset(); }
    void Update() override;

private:
    std::string FormatOf(TimeSpan left) const;

    bool _useShortTxt = false;  // for developers' tools; not translated
    Ref<Text> _countdownText;
    Ref<SceneObject> _container;  // null: the whole object is hidden
    std::shared_ptr<TimeConditions> _activeTime;
    std::optional<std::int64_t> _shownSeconds;
};

}  // namespace ombrik::Tesker
