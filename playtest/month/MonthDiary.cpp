#include "playtest/month/MonthDiary.h"

#include <fmt/format.h>

#include <sstream>

#include "platform/data/JsonReader.h"

namespace ombrik {

MonthDiary::MonthDiary(std::filesystem::path file, std::filesystem::path analytics)
    : _file(std::move(file)), _analytics(std::move(analytics)) {
    std::ifstream stream(_file);
    for (std::string word, rest; stream >> word && stream.ignore() && std::getline(stream, rest);)
        Take(word, rest, nullptr);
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
    Take(word, rest, nullptr);
}

void MonthDiary::Take(const std::string& word, const std::string& rest, std::map<int, Day>* days) {
    std::istringstream stream(rest);
    if (word == "visit") {
        int level = 0;
        stream >> _day >> level;
        if (!days) return _visits.push_back(_day);
        ++(*days)[_day].Visits;
        (*days)[_day].Level = level;
    } else if (word == "did" && !days) {
        std::int64_t ticks = 0;
        std::string name;
        stream >> ticks;
        std::getline(stream >> std::ws, name);
        Deed& deed = _deeds.try_emplace(name, Deed{.FirstDay = _day}).first->second;
        ++deed.Times;
        deed.Last = DateTime::FromTicks(ticks);
    } else if (word == "minute" && days) {
        ++(*days)[_day].Minutes;
    } else if (word == "level" && days) {
        stream >> (*days)[_day].Level;
    }
}

std::map<int, MonthDiary::Day> MonthDiary::ReadDays() const {
    std::map<int, Day> days;
    MonthDiary reader = *this;
    std::ifstream stream(_file);
    for (std::string word, rest; stream >> word && stream.ignore() && std::getline(stream, rest);)
        reader.Take(word, rest, &days);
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
