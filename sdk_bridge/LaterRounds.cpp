#include "sdk_bridge/LaterRounds.h"

#include <fmt/format.h>

#include <algorithm>

#include "common/config/Tables.h"
#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"

namespace ombrik {

DESCRIBE(LaterRounds, (Boards, "boards"), (DeckPower, "deckPower"), (EnemyPower, "enemyPower"))

namespace {

// The array of that name, empty if there is none: it may be a text already.
Json::Array RowsOf(const Json& tables, const char* name) {
    const Json* table = tables.Find(name);
    return table && table->IsArray() ? table->AsArray() : Json::Array();
}

}  // namespace

void LaterRounds::AddTo(Json& remoteItems) const {
    constexpr const char* record = "ABDifficultyByLevel";
    const Json* own = remoteItems.Find(record);
    if (!own || Boards <= 0) return;
    Json tables = *own;
    const auto decks = TableThrough(DeckPower);
    const auto enemies = TableThrough<double>(EnemyPower);
    const int levels = static_cast<int>(std::min(decks.size(), enemies.size()));

    int written = 0;
    for (const char* name : {"MinimumGearPower", "MaximumGearPower"}) {
        Json::Array rows = RowsOf(tables, name);
        written = static_cast<int>(rows.size());
        if (written < Boards) return;
        for (int level = written; level < levels; ++level) {
            const int same = written - Boards + (level - written) % Boards;  // in the last written round
            rows.push_back(RoundToInt(rows[same].AsDouble() * enemies[level] / enemies[same]));
        }
        tables.Set(name, std::move(rows));
    }
    Json::Array required = RowsOf(tables, "RequiredPlayerPower");
    for (int level = static_cast<int>(required.size()); level < levels; ++level)
        required.push_back(decks[level]);
    tables.Set("RequiredPlayerPower", std::move(required));

    // As the text that the game reads: numbers are slow to write, so each row's are written once for all its rounds.
    constexpr const char* multipliers = "LevelSpecificWavePowerMultiplerJson";
    const Json::Array rows = RowsOf(tables, multipliers);
    const auto levelOf = [](const Json& row) { return row.At("Level").AsInteger(); };
    std::string text;
    for (const Json& row : rows) {
        const auto values = row.At("Values").ToText();
        for (auto level = levelOf(row); level < levels; level += Boards) {
            text += fmt::format(R"({}{{"Level":{},"Values":{}}})", text.empty() ? '[' : ',', level, values);
            const auto next = level + Boards;
            if (next < written || std::ranges::find(rows, next, levelOf) != rows.end()) break;  // has its own
        }
    }
    if (!text.empty()) tables.Set(multipliers, text + ']');
    remoteItems.Set(record, std::move(tables));
}

}  // namespace ombrik
