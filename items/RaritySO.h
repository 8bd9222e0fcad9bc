#pragma once

#include "platform/content/Asset.h"
#include "platform/data/Geometry.h"
#include "platform/draw/Sprite.h"

namespace ombrik {

class AudioClip;
class Material;
class SceneObject;

struct RarityColors {
    DESCRIBED_RECORD(RarityColors)
    Color TextColor, RarityTextColor, CardColor, BackgroundColor, BackgroundGlowColor, OutlineColor, VFXColor,
        MeteorColor, MeteorTrailColor, MeteorSparksColor, GearIconColor, OuterGlowColor;
};

struct CardPopUpRarityColors {
    DESCRIBED_RECORD(CardPopUpRarityColors)
    Color DarkGradient, LightGradient, InfoAreaLightColor, InfoAreaDarkColor, GlowColor, Bar1Color, Bar2Color,
        HalftoneColor, IconOutlineColor, IconGearViewOutlineColor;
};

// How rare an item is. The item service gives each rarity its order, 0 for the lowest: the row of every table that
// goes by rarity.
class RaritySO : public Asset {
    DESCRIBED_CLASS(RaritySO, Asset)

public:
    std::string LocalizedName() const;
    std::string RawLocalizedName() const;
    std::string ColoredLocalizedName() const;
    // In its text colour.
    std::string ColorString(std::string_view value) const;

    std::string Id;
    std::string LocalizationKey;
    static constexpr int Epic = 3, Legendary = 4;
    int Order = 0;  // from 0, the common one
    RarityColors Colors;
    CardPopUpRarityColors CardPopUpColors;
    int Stars = 0;
    Ref<SceneObject> StarPrefab;
    Ref<Material> CardHeaderMaterial;  // colours the head of a gear's popup
    Ref<AudioClip> CardRevealAudioClip;
    Color GearIconDisplayOutlineColor;
    Ref<Material> GearBackgroundMaterial;  // of gears in the look for new players
    Ref<Sprite> CardBg;
    Ref<Sprite> GxpCardBg;
    Ref<SceneObject> RewardBG;
    Ref<SceneObject> SpawnerChargingVfxPrefab;
    Ref<SceneObject> SpawnerPopVfxPrefab;
};

inline auto operator<=>(const RaritySO& a, const RaritySO& b) { return a.Order <=> b.Order; }

std::string ColorString(Color color, std::string_view value);

}  // namespace ombrik
