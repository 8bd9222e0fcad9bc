#include "debug/tools/DebugVisualizer.h"

#include "common/TrustedTime.h"
#include "platform/data/Describe.h"
#include "platform/ui/Text.h"

namespace ombrik {

DESCRIBE(DebugVisualizer, _timeDisplay)

void DebugVisualizer::Update() {
    _timeDisplay->SetText(TrustedTime::ToText(TrustedTime::Timestamp(), "yyyy-MM-dd HH:mm:ss"));
}

}  // namespace ombrik
