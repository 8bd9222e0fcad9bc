#pragma once

#include "items/balancing/Components.h"
#include "platform/content/Asset.h"
#include "platform/data/Geometry.h"
#include "platform/draw/Sprite.h"

namespace ombrik {

// What sort of fighter a gear releases.
class ClassSO : public Asset {
    DESCRIBED_CLASS(ClassSO, Asset)

public:
    std::string Name() const override;  // for players

    ombrik::Color Color;
    Ref<Sprite> Icon;
    ombrik::TargetCategory TargetCategory{};

private:
    std::string _locaKey;
};

}  // namespace ombrik
