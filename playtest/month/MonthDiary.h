#pragma once

#include <filesystem>
#include <fstream>
#include <map>
#include <string>
#include <vector>

#include "platform/data/DateTime.h"

namespace ombrik {

// What one player has done in his month. It outlives his games, however they end.
class MonthDiary {
public:
    // What he has done so far is read first. The game reports there what it gives and takes.
    MonthDiary(std::filesystem::path file, std::filesystem::path analytics);

    void BeginVisit(int day, int level);
    void NoteMinute() { Write("minute", ""); }
    void NoteLevel(int level) { Write("level", std::to_string(level)); }
    void NoteErrand(const std::string& name, DateTime when);

    struct Deed {
        int FirstDay = 0, Times = 0;
        DateTime Last;
    };
    const std::map<std::string, Deed>& Deeds() const { return _deeds; }

    struct Day {
        int Level = 0, Minutes = 0, Visits = 0;
        // "Diamonds" and where it came from or went to: how much.
        std::map<std::string, std::map<std::string, double>> In, Out;
    };
    // By their numbers, from 1.
    std::map<int, Day> ReadDays() const;

private:
    void Write(const char* word, const std::string& rest);
    void Take(const std::string& word, const std::string& rest, std::map<int, Day>* days);
    std::filesystem::path ReportsOf(std::size_t visit) const;  // an earlier one, from 1
    static void ReadReports(const std::filesystem::path& file, Day& day);

    std::filesystem::path _file, _analytics;
    std::map<std::string, Deed> _deeds;
    std::vector<int> _visits;  // their days
    int _day = 0;
};

}  // namespace ombrik
