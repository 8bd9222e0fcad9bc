/*
 * Adds the options with which developers read and change the game's clock. Whatever changes the
 * time looks up DebugClock() at that moment; while it is null, the time is still shown but stays
 * as it is. A typed time waits in a field of the table until its button hands it to Apply, which
 * parses and sets it. The other buttons move the clock forward or reset it, then log the time.
 */
#include "debug/options/OptionTable.h"
#include "framework/Realtime.h"
#include "platform/core/Log.h"
#include "platform/data/DateTime.h"
#include "platform/data/Format.h"

namespace ombrik {

namespace {

constexpr const char* TimeInputFormat = "yyyy-MM-dd HH:mm";

// Null if there was no developers' access at the start. Then the clock can't be changed.
CheatTimeSource* DebugClock() { return dynamic_cast<CheatTimeSource*>(&Realtime::Source()); }

std::string CurrentTimeDisplay() {
    const DateTime now = Realtime::UtcNow();
    return now.ToText(TimeInputFormat) + " (" + NameOf(now.DayOfWeek()) + ")";
}

void LogCurrentTime() { Log::Information("[TimeCheats] Game time is now: " + CurrentTimeDisplay()); }

// Without a clock, or with text that doesn't fit TimeInputFormat, it warns and leaves the time
// unchanged. "2030-01-31 18:05" fits.
void Apply(const std::string& input) {
    auto* clock = DebugClock();
    if (!clock) return Log::Warning("[TimeCheats] The clock can only be changed after a start with access.");
    const auto time = DateTime::TryParse(input, TimeInputFormat);
    if (!time) return Log::Warning(std::string("[TimeCheats] Invalid format. Use: ") + TimeInputFormat);
    clock->SetManualTime(*time);
    LogCurrentTime();
}

}  // namespace

void AddTimeOptions(OptionTable& table) {
    table.In("Time");
    table
        .Value<std::string>(
            "TimeMode", [] { return NameOf(DebugClock() ? DebugClock()->Mode() : TimeMode::Server); },
            [](const std::string& mode) {
                // Any text other than the name of Manual selects Server.
                if (DebugClock())
                    DebugClock()->SetMode(mode == NameOf(TimeMode::Manual) ? TimeMode::Manual
                                                                           : TimeMode::Server);
            })
        .Named("Mode", 0)
        .Of({NameOf(TimeMode::Server), NameOf(TimeMode::Manual)});
    // The button keeps the handle of this field, not its text, so Apply gets what the field holds
    // when the button is pressed.
    const auto manualTime = table.Field<std::string>("ManualTimeInput", "");
    table.Named("Manual UTC (yyyy-MM-dd HH:mm)", 1);
    table.Button("ApplyManualTime", [manualTime] { Apply(*manualTime); }).Named("Apply Manual Time", 2);
    table.Value<std::string>("CurrentTimeDisplay", CurrentTimeDisplay).Named("Current Game Time (UTC)", 3);
    int place = 10;
    for (const auto& [member, hours] :
         {std::pair("TimeAdd1Hour", 1), {"TimeAdd4Hours", 4}, {"TimeAdd8Hours", 8}, {"TimeAdd24Hours", 24}}) {
        // Copies the hours, because the button is used after the loop has ended.
        const auto forward = [hours = hours] {
            if (DebugClock()) DebugClock()->FastForward(TimeSpan::FromHours(hours));
            LogCurrentTime();
        };
        // The places run from 10 to 13, after the time at 3 and before the reset at 99.
        table.Button(member, forward).Named(Format(hours == 1 ? "+{0} Hour" : "+{0} Hours", hours), place++);
    }
    const auto reset = [] {
        if (DebugClock()) DebugClock()->Reset();
        LogCurrentTime();
    };
    table.Button("TimeReset", reset).Named("Reset to Server Time", 99);
}

}  // namespace ombrik
