/*
 * Reads a table of semicolon-separated integers row by row into the object itself, until a row
 * reaches the player's mission. Each row overwrites the one before, so the object ends with the
 * values of the row at which the loop stopped.
 */
#include "persistence/local/Converter600.h"

#include <tuple>

#include "common/utility/StringExtensions.h"
#include "platform/content/Assets.h"
#include "platform/data/Describe.h"

namespace ombrik {

// The order is that of the table's columns.
DESCRIBE(Converter600, Chapter, Mission, TreeUpgrades, CommonAmount, UncommonAmount, RareAmount, EpicAmount,
         LegendaryAmount, CommonRank, CommonLevel, UncommonRank, UncommonLevel, RareRank, RareLevel, EpicRank,
         EpicLevel, LegendaryRank, LegendaryLevel, BlueCoinsMultiplier, GreenCoinsMultiplier, GemsMultiplier)

Converter600::Converter600(int currentChapter, int currentMission)
    : Converter600(currentChapter, currentMission, Assets::ReadText("persistence/Conversion.csv")) {}

Converter600::Converter600(int currentChapter, int currentMission, const std::string& table) {
    const std::vector<std::string> lines = StringExtensions::Split(table, '\n');
    for (std::size_t line = 1; line < lines.size(); ++line) {
        const std::vector<std::string> cells = StringExtensions::Split(lines[line], ';');
        Json row;
        for (std::size_t column = 0; const Member& member : StaticType().Members())
            row.Set(member.Name, StringExtensions::ToInt(cells.at(column++)));
        JsonReader().Read(*this, row);
        // Compares the chapter first, then the mission, so the rows have to be in ascending order.
        // For chapter 3, mission 5, the row 3;4 is passed over, while 3;5, 3;6 or 4;1 ends the
        // search.
        if (std::tie(Chapter, Mission) >= std::tie(currentChapter, currentMission)) return;
    }
}

}  // namespace ombrik
