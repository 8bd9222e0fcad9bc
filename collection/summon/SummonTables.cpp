/*
 * Turns the two remote tables of the summons into one modifier for each usable banner line. The
 * timers go into a map by banner first, so that a banner can look up its hours while it is built.
 */
#include "collection/summon/SummonTables.h"

#include <map>

#include "common/config/JsonText.h"
#include "common/config/RemoteTable.h"

namespace ombrik {

DESCRIBE(ABGachaBanner, CSV)
DESCRIBE(ABGachaTimers, RVApparitionLevel, RVPerPeriod, HideRVIfNotClicked, CSV)

void ABGachaBanner::OnRead() {
    try {
        // Built just for its exceptions and dropped at once: a table that can't be read is logged
        // and replaced by the built-in one here.
        CSVGachaDataProvider(CSV, "");
    } catch (const Error& error) {
        LogUnreadableText(*this, CSV, error);
        CSV = ABGachaBanner().CSV;
    }
}

CSVGachaDataProvider::CSVGachaDataProvider(const std::string& banners, const std::string& timers) {
    std::map<std::string, std::pair<int, int>> hours;  // until the next free one, and the next for a video
    for (const RemoteTableLine& line : ReadRemoteTable(timers)) {
        if (line.Size() == 3) hours[line.Text(0)] = {line.IntOr(1, -1), line.IntOr(2, -1)};
    }
    for (const RemoteTableLine& line : ReadRemoteTable(banners)) {
        // Nine cells are the id, two prices, five rates and the pity. The card rates need 14 cells
        // and stay 0 otherwise.
        if (line.Size() < 9) continue;
        GachaBannerModifier banner{line.Text(0), line.Int(1), line.Int(2)};
        for (std::size_t i = 0; i < 5; ++i) banner.RarityProbabilityModifiers[i] = line.Float(3 + i);
        banner.PitySystemNbSummons = line.Int(8);
        for (std::size_t i = 0; i < 5 && line.Size() >= 14; ++i)
            banner.GxpCardProbabilityModifiers[i] = line.Float(9 + i);
        // Without a line in the timers both hours keep -1, which changes nothing.
        if (const auto found = hours.find(banner.BannerID); found != hours.end())
            std::tie(banner.FreeSummonIntervalHours, banner.RVSummonIntervalHours) = found->second;
        _gachaBannerModifiers.push_back(std::move(banner));
    }
}

}  // namespace ombrik
