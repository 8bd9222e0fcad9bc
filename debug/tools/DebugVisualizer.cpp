#include "common/TrustedTime.h"
#include "platform/data/Describe.h"
#include "platform/scene/Component.h"
#include "platform/ui/Text.h"

namespace ombrik {

// Shows developers the trusted time, which sessions and saves go by.
class DebugVisualizer : public Component {
    DESCRIBED_CLASS(DebugVisualizer, Component)

public:
    void Update() override {
        _timeDisplay->SetText(TrustedTime::ToText(TrustedTime::Timestamp(), "yyyy-MM-dd HH:mm:ss"));
    }

private:
    Ref<Text> _timeDisplay;
};
DESCRIBE(DebugVisualizer, _timeDisplay)

}  // namespace ombrik
