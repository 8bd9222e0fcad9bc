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

void MonthDiary::BeginVisit(int day, int level) {
    std::error_code isNew;
    const auto size = std::filesystem::file_size(_analytics, isNew);
    Write("visit", fmt::format("{} {} {}", day, isNew ? 0 : size, level));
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
        std::uintmax_t start = 0;
        int level = 0;
        stream >> _day >> start >> level;
        if (!days) return _visits.emplace_back(start, _day), void();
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
    ReadAnalytics(days);
    return days;
}

void MonthDiary::ReadAnalytics(std::map<int, Day>& days) const {
    std::ifstream stream(_analytics);
    auto visit = _visits.begin();
    std::uintmax_t place = 0;
    for (std::string line; std::getline(stream, line); place += line.size() + 1) {
        while (visit != _visits.end() && std::next(visit) != _visits.end() &&
               std::next(visit)->first <= place)
            ++visit;
        if (visit == _visits.end() || line.find("\"item_transaction\"") == std::string::npos) continue;
        try {
            const Json record = Json::Parse(line);
            const Json& values = *record.Find("properties");
            if (const Json* type = values.Find("Type"); !type || type->AsString() != "CURRENCY") continue;
            if (record.Find("name")->AsString() == "GoldCoin") continue;  // belongs to a run
            Day& day = days[visit->second];
            auto& side = values.Find("transactionType")->AsString() == "In" ? day.In : day.Out;
            side[record.Find("name")->AsString()][values.Find("placement")->AsString()] +=
                values.Find("nbUnits")->AsDouble();
        } catch (const JsonError&) {
            continue;  // the game was killed in the middle of it
        }
    }
}

}  // namespace ombrik
