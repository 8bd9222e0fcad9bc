/*
 * Turns what the player has, given as words of text, into amounts that can be compared before and
 * after a deed. Also compares the records in memory with those in the journal on the device. For
 * that, each record becomes a set of lines, a path with its value, so that sets can be compared.
 */
#include "playtest/seen/Belongings.h"

#include <fmt/format.h>

#include <algorithm>
#include <iterator>
#include <sstream>

#include "persistence/JournalFile.h"
#include "persistence/RecordText.h"
#include "persistence/session/NakamaManager.h"
#include "platform/data/Json.h"
#include "platform/data/Type.h"
#include "trials/Possessions.h"

namespace ombrik {

namespace {

// Without what is empty: some lists get their entries at the first look.
void FindValues(const Json& json, const std::string& path, std::set<std::string>& values) {
    if (json.IsObject()) {
        for (const auto& [name, value] : json.AsObject())
            if (name != "$type") FindValues(value, path + "." + name, values);
    } else if (json.IsArray()) {
        // A list of 5 and 7 named A in the record K gives "K.A.0 5" and "K.A.1 7".
        for (std::size_t i = 0; i < json.AsArray().size(); ++i)
            FindValues(json.AsArray()[i], fmt::format("{}.{}", path, i), values);
    } else {
        values.insert(path + " " + json.ToText());
    }
}

std::set<std::string> ValuesOf(const ServerBaseData& record) {
    std::set<std::string> values;
    FindValues(Json::Parse(WriteRecord(record)), record.Key(), values);
    return values;
}

}  // namespace

Belongings ReadBelongings() {
    Belongings all;
    std::istringstream words(PossessionsNow());
    // The name ends at the first of the three signs, the amount follows the last "="; words with
    // the same name are added up.
    for (std::string word; words >> word;)
        all[word.substr(0, word.find_first_of("=[|"))] += std::stod(word.substr(word.rfind('=') + 1));
    return all;
}

std::vector<std::string> Differences(const Belongings& before, Belongings now) {
    // Creates a zero for a name that is gone, so its loss is told too: 5 before and nothing now
    // gives -5.
    for (const auto& [name, amount] : before) now[name] -= amount;
    std::vector<std::string> texts;
    for (const auto& [name, amount] : now)
        if (amount != 0) texts.push_back(fmt::format("{} {:+g}", name, amount));
    return texts;
}

std::set<std::string> ReadUnsaved() {
    const auto records = NakamaManager::Instance()->Data();
    records->SavePendingDataNow();
    const Journal saved = JournalFile(JournalFile::FindDevice().value()).Read().value();
    std::set<std::string> unsaved;
    for (const auto& [key, entry] : saved.Records) {
        const Type* type = Type::Find(key);
        const auto record = type ? records->GetData(*type) : nullptr;
        if (!record || !entry.Text) continue;
        const auto read = [&](const std::string& text) {
            return ValuesOf(*records->CreateFromRawData(key, text));
        };
        // Both texts take the same way through a record, so that only values differ. A changed
        // value appears twice, as it was and as it is.
        const auto before = read(*entry.Text), now = read(WriteRecord(*record));
        std::ranges::set_symmetric_difference(before, now, std::inserter(unsaved, unsaved.end()));
    }
    return unsaved;
}

}  // namespace ombrik
