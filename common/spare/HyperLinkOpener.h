#pragma once

#include "platform/scene/Component.h"
#include "platform/ui/PointerEvents.h"

namespace ombrik {

// Opens the links of its text: <link="https://...">.
class HyperLinkOpener : public Component, public IPointerClickHandler {
    DESCRIBED_CLASS(HyperLinkOpener, Component)

public:
    void OnPointerClick(const PointerEvent& event) override;
};

}  // namespace ombrik
