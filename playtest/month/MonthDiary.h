#pragma once

#include <filesystem>
#include <fstream>
#include <map>
#include <sstream>
#include <string>
#include <vector>

#include "platform/data/DateTime.h"

namespace ombrik {

// What a player has done in a month. It is kept in a file, since each visit is a process of its own.
class MonthDiary {
public:
    // Reads `file`. In `analytics` the game reports everything that the player gets and pays.
    MonthDiary(std::filesystem::path file, std::filesystem::path analytics);

    void BeginVisit(int day, int level);
    void NoteMinute() { Write("minute", ""); }
    void NoteLevel(int level) { Write("level", std::to_string(level)); }
    void NoteTry(int level) { Write("try", std::to_string(level)); }
    void NoteErrand(const std::string& name, DateTime when);

    // How often the player has tried to win this level. The game's own count begins anew with each boss that is beaten.
    int TriesOf(int level) const { return level == _triedLevel ? _tries : 0; }

    struct Deed {
        int FirstDay = 0, Times = 0;
        DateTime Last;
    };
    const std::map<std::string, Deed>& Deeds() const { return _deeds; }

    struct Day {
        int Level = 0, Minutes = 0;
        // Amounts by currency, such as "Diamonds", and by where they came from or went to.
        std::map<std::string, std::map<std::string, double>> In, Out;
    };
    // Days by their numbers, from 1.
    std::map<int, Day> ReadDays() const;

private:
    void Write(const char* word, const std::string& rest);
    void Note(const std::string& word, std::istringstream& rest);  // a line, for Deeds
    std::filesystem::path ReportsOf(std::size_t visit) const;      // of an earlier visit, from 1
    static void ReadReports(const std::filesystem::path& file, Day& day);

    std::filesystem::path _file, _analytics;
    std::map<std::string, Deed> _deeds;
    std::vector<int> _visits;  // the day of each visit
    int _triedLevel = -1, _tries = 0;
};

}  // namespace ombrik
