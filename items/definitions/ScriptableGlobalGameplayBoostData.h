#pragma once

#include <string>
#include <vector>

#include "items/definitions/StatModifier.h"
#include "platform/content/Asset.h"
#include "platform/draw/Sprite.h"

namespace ombrik {

// A boost that helps in every battle for some time.
class ScriptableGlobalGameplayBoostData : public Asset {
    DESCRIBED_CLASS(ScriptableGlobalGameplayBoostData, Asset)

public:
    bool IsOffered = false;  // to players
    int DurationInSeconds = 0;
    std::string ID;  // of its timer
    std::string DescriptionLocalizationKey;
    std::string DescriptionLocalizationShortKey;
    Ref<Sprite> DisplaySprite;
    std::vector<StatModifierData> Modifiers;  // of the player's units
};

}  // namespace ombrik
