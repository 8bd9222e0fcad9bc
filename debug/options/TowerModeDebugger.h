#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace ombrik {

struct TowerModeNakamaConfig;

// For developers: the tower at any floor. While there is no tower, a warning is all that happens.
class TowerModeDebugger {
public:
    static bool IsActive(std::string_view impossible);  // warns that this is impossible
    static void ResetSave();                            // also without a tower
    static void SetToLastCheckpoint();
    // That floor is won, and those below it; -1 for none.
    static void GoToFloor(int floor);
    static void GiveTicket();

    // Whether a text is a configuration of the tower. All that is wrong with it is logged at once.
    static bool TestJson(const std::string& text);
    static std::vector<std::string> Validate(const TowerModeNakamaConfig& configuration);
};

}  // namespace ombrik
