/*
 * Describes the look of each rarity and puts its name and other texts into its colours. The Order
 * is not among the described fields, since the item service assigns it from the list of rarities.
 */
#include "items/RaritySO.h"

#include "common/localization/Localization.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/draw/Material.h"
#include "platform/scene/SceneObject.h"
#include "platform/sound/AudioClip.h"

namespace ombrik {

DESCRIBE(RarityColors, TextColor, RarityTextColor, CardColor, BackgroundColor, BackgroundGlowColor,
         OutlineColor, VFXColor, MeteorColor, MeteorTrailColor, MeteorSparksColor, GearIconColor,
         OuterGlowColor)
DESCRIBE(CardPopUpRarityColors, DarkGradient, LightGradient, InfoAreaLightColor, InfoAreaDarkColor, GlowColor,
         Bar1Color, Bar2Color, HalftoneColor, IconOutlineColor, IconGearViewOutlineColor)
DESCRIBE(RaritySO, Id, LocalizationKey, Colors, CardPopUpColors, Stars, StarPrefab, CardHeaderMaterial,
         CardRevealAudioClip, GearIconDisplayOutlineColor, GearBackgroundMaterial, CardBg, GxpCardBg,
         RewardBG, SpawnerChargingVfxPrefab, SpawnerPopVfxPrefab)

std::string RaritySO::LocalizedName() const { return Localization::GetTranslation(LocalizationKey); }

std::string RaritySO::RawLocalizedName() const { return Localization::GetRawTranslation(LocalizationKey); }

// Uses RarityTextColor, while the member ColorString uses TextColor, so the name of a rarity can
// differ in colour from other texts. The call is qualified because that member hides the free
// function inside the class.
std::string RaritySO::ColoredLocalizedName() const {
    return ombrik::ColorString(Colors.RarityTextColor, LocalizedName());
}

std::string RaritySO::ColorString(std::string_view value) const {
    return ombrik::ColorString(Colors.TextColor, value);
}

// The result works only in texts that read rich text tags; elsewhere players would see the tag
// itself.
std::string ColorString(Color color, std::string_view value) {
    return Format("<color={0}>{1}</color>", color.ToText(false), value);
}

}  // namespace ombrik
