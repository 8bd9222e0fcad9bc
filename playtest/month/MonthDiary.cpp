#include "playtest/month/MonthDiary.h"

#include <fmt/format.h>

#include "platform/data/JsonReader.h"

namespace ombrik {

namespace {

// Each line is a word and what belongs to it:
//     visit 3 12                       on the third day, after 12 won levels
//     did 638460000000000000 boss      an errand, and when
//     try 12                           to win the next level, after 12 won ones
//     minute                           has passed
//     level 13                         is what the player has now
template <class Take>
void ForEachLine(const std::filesystem::path& file, const Take& take) {
    std::ifstream stream(file);
    for (std::string word, rest; stream >> word && stream.ignore() && std::getline(stream, rest);)
        take(word, std::istringstream(rest));
}

}  // namespace

MonthDiary::MonthDiary(std::filesystem::path file, std::filesystem::path analytics)
    : _file(std::move(file)), _analytics(std::move(analytics)) {
    ForEachLine(_file, [this](const std::string& word, std::istringstream rest) { Note(word, rest); });
}

// Renames the reports of the last visit, because the game deletes old ones when its file is full.
void MonthDiary::BeginVisit(int day, int level) {
    std::error_code hasNone;
    if (!_visits.empty()) std::filesystem::rename(_analytics, ReportsOf(_visits.size()), hasNone);
    Write("visit", fmt::format("{} {}", day, level));
}

void MonthDiary::NoteErrand(const std::string& name, DateTime when) {
    Write("did", fmt::format("{} {}", when.Ticks(), name));
}

void MonthDiary::Write(const char* word, const std::string& rest) {
    std::ofstream(_file, std::ios::app) << word << ' ' << rest << '\n';
    std::istringstream stream(rest);
    Note(word, stream);
}

void MonthDiary::Note(const std::string& word, std::istringstream& rest) {
    if (word == "visit") {
        int day = 0;
        rest >> day;
        _visits.push_back(day);
    } else if (word == "try") {
        int level = 0;
        rest >> level;
        _tries = TriesOf(level) + 1;
        _triedLevel = level;
    } else if (word == "did") {
        std::int64_t ticks = 0;
        std::string name;
        rest >> ticks;
        std::getline(rest >> std::ws, name);
        Deed& deed = _deeds.try_emplace(name, Deed{.FirstDay = _visits.back()}).first->second;
        ++deed.Times;
        deed.Last = DateTime::FromTicks(ticks);
    }
}

std::map<int, MonthDiary::Day> MonthDiary::ReadDays() const {
    std::map<int, Day> days;
    int today = 0;
    ForEachLine(_file, [&](const std::string& word, std::istringstream rest) {
        if (word == "visit") rest >> today;
        if (word == "visit" || word == "level") rest >> days[today].Level;
        if (word == "minute") ++days[today].Minutes;
    });
    for (std::size_t visit = 1; visit <= _visits.size(); ++visit)
        ReadReports(visit < _visits.size() ? ReportsOf(visit) : _analytics, days[_visits[visit - 1]]);
    return days;
}

std::filesystem::path MonthDiary::ReportsOf(std::size_t visit) const {
    return _file.string() + std::to_string(visit);
}

void MonthDiary::ReadReports(const std::filesystem::path& file, Day& day) {
    std::ifstream stream(file);
    for (std::string line; std::getline(stream, line);) {
        if (line.find("\"item_transaction\"") == std::string::npos) continue;
        try {
            const Json record = Json::Parse(line);
            const Json& values = *record.Find("properties");
            if (const Json* type = values.Find("Type"); !type || type->AsString() != "CURRENCY") continue;
            if (record.Find("name")->AsString() == "GoldCoin") continue;  // coins that only count in a run
            auto& side = values.Find("transactionType")->AsString() == "In" ? day.In : day.Out;
            side[record.Find("name")->AsString()][values.Find("placement")->AsString()] +=
                values.Find("nbUnits")->AsDouble();
        } catch (const JsonError&) {
            continue;  // the last line is incomplete if the game was killed
        }
    }
}

}  // namespace ombrik
