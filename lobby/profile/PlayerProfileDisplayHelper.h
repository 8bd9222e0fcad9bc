/*
 * Declares stateless helpers that each write one part of a profile into a widget of the caller.
 * They keep neither the widget nor the player, so callers must call them again after a change.
 */
#pragma once

#include <string>

#include "server_client/messages/Profiles.h"

namespace ombrik {

class Image;
class PlayerProfileConfigSO;
class Text;

// Shows profiles on all screens. Without data it shows that of this player.
class PlayerProfileDisplayHelper {
public:
    static void UpdateDeckPower(Text& text);
    static void UpdateAvatar(Image& image, const PlayerProfileConfigSO& config,
                             const PlayerData* player = nullptr);
    static void UpdateFrame(Image& image, const PlayerProfileConfigSO& config,
                            const PlayerData* player = nullptr);
    static void UpdateCountryFlag(Image& image, const PlayerProfileConfigSO& config,
                                  const PlayerData* player = nullptr);
    static void UpdateChapter(Text& text);
    // Also for chapters that don't come from the running game.
    static std::string ChapterText(const std::string& chapter);
};

}  // namespace ombrik
