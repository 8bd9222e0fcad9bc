/*
 * Fills the texts and images that show a profile: power, avatar, frame, flag and chapter. The
 * picture methods take a player or null. Null stands for the local profile, and if that isn't
 * loaded either, the image stays as it was. Ids from the profile are looked up in the config,
 * where a usual avatar or frame steps in for an id that finds nothing. Power and chapter take no
 * player, as they come from the running game's own service and data.
 */
#include "lobby/profile/PlayerProfileDisplayHelper.h"

#include "common/localization/Localization.h"
#include "common/names/ItemNames.h"
#include "framework/BaseGameContext.h"
#include "items/NumberExtension.h"
#include "items/gears/GearService.h"
#include "lobby/profile/PlayerProfileConfigSO.h"
#include "persistence/players/PlayerProfileManager.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"

namespace ombrik {

namespace {

// The result may be null and is only borrowed from the manager, so callers use it at once and
// don't keep it.
const PlayerData* OrLocal(const PlayerData* player) {
    if (player) return player;
    const auto& local = NakamaManager::Instance()->PlayerProfileManager()->PlayerProfile();
    return local ? &*local : nullptr;
}

// Somebody may have an item of a later version, or none. The image may still show that of the player before him.
void ShowIcon(Image& image, const Ref<PlayerProfileItemSO>& item, const Ref<PlayerProfileItemSO>& usual) {
    // The usual item replaces a missing item, not a missing icon: an item without an icon leaves
    // the image alone.
    const auto& shown = item ? item : usual;
    if (shown && shown->Icon) image.SetSprite(shown->Icon);
}

}  // namespace

void PlayerProfileDisplayHelper::UpdateDeckPower(Text& text) {
    const auto gears = BaseGameContext::TryGet<GearService>();
    // The context may have no GearService, so it is only tried for.
    text.SetText(gears ? NumberExtension::Format(gears->GetTotalPower(), 1) : "0");
}

void PlayerProfileDisplayHelper::UpdateAvatar(Image& image, const PlayerProfileConfigSO& config,
                                              const PlayerData* player) {
    // The assignment in the condition is intended: it swaps null for the local player and tests
    // the result in one step.
    if ((player = OrLocal(player)))
        ShowIcon(image, config.GetAvatarById(player->AvatarID.value_or("")),
                 config.GetAvatarById(PlayerProfileItemSO::AvatarIdOf(ItemNames::GearCaveman)));
}

void PlayerProfileDisplayHelper::UpdateFrame(Image& image, const PlayerProfileConfigSO& config,
                                             const PlayerData* player) {
    if ((player = OrLocal(player)))
        ShowIcon(image, config.GetFrameById(player->FrameID.value_or("")),
                 config.GetFrameById("frame_default"));
}

void PlayerProfileDisplayHelper::UpdateCountryFlag(Image& image, const PlayerProfileConfigSO& config,
                                                   const PlayerData* player) {
    if (!(player = OrLocal(player))) return;
    const auto flag = config.GetCountryFlag(player->CountryCode.value_or(""));
    // There is no usual flag as there is for avatars. The object is hidden instead, so that the
    // flag of another player doesn't stay, and a later call with a flag shows it again.
    image.Owner()->SetActive(bool(flag));
    if (flag) image.SetSprite(flag);
}

std::string PlayerProfileDisplayHelper::ChapterText(const std::string& chapter) {
    return Localization::GetTranslation("l_chapter") + " " + chapter;
}

void PlayerProfileDisplayHelper::UpdateChapter(Text& text) {
    // Without GameParams the text keeps what it had.
    if (const auto params = GetData<GameParams>())
        text.SetText(ChapterText(std::to_string(params->Chapter())));
}

}  // namespace ombrik
