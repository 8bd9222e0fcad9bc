#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace ombrik {

struct TowerModeNakamaConfig;

// For developers: goes to any floor of the tower. While there is no tower, it only logs a warning.
class TowerModeDebugger {
public:
    static bool IsActive(std::string_view impossible);  // if not, logs that `impossible` can't be done
    static void ResetSave();                            // also without a tower
    static void SetToLastCheckpoint();
    // Marks that floor and all below it as won; -1 for none.
    static void GoToFloor(int floor);
    static void GiveTicket();

    // Whether the text is a valid configuration of the tower. All mistakes are logged at once.
    static bool TestJson(const std::string& text);
    static std::vector<std::string> Validate(const TowerModeNakamaConfig& configuration);
};

}  // namespace ombrik
