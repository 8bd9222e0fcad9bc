/*
 * Writes records as JSON text and reads them back. Reading parses the text, corrects its numbers,
 * fills the record one member at a time and ends with a read step of the type itself. Errors in
 * single members are collected, so that one bad value doesn't cost the rest; a text that can't be
 * parsed raises instead.
 */
#include "persistence/RecordText.h"

#include "persistence/ServerBaseData.h"
#include "persistence/records/RecordBounds.h"
#include "platform/core/Log.h"
#include "platform/data/JsonReader.h"

namespace ombrik {

std::string WriteRecord(const ServerBaseData& record) {
    return JsonWriter(RecordForm).Write(record).ToText();
}

bool IsReadable(const std::optional<std::string>& text) {
    try {
        Json::Parse(text.value_or("")).AsObject();
        return true;
    } catch (const Error&) {
        return false;
    }
}

std::vector<std::string> ReadRecord(ServerBaseData& record, std::string_view text) {
    std::vector<std::string> problems;
    JsonReader reader({.ReplaceRecords = true, .Problems = &problems}, record.Key());
    Json json = Json::Parse(text);
    if (const std::string changes = KeepWithinBounds(record.Key(), json); !changes.empty())
        Log::Warning(record.Key() + ": " + changes);
    const Type& type = record.GetType();
    for (const auto& [name, value] : json.AsObject()) {
        try {
            reader.PopulateMember(static_cast<Described*>(&record), type, name, value);
        } catch (const Error&) {
            // Called inside the handler because it may rethrow the error at hand. If it only notes
            // it, the loop goes on with the next member.
            reader.NoteOrRethrow();
        }
    }
    try {
        type.Read(static_cast<Described*>(&record));
    } catch (const Error& error) {
        problems.push_back(error.what());
    }
    return problems;
}

}  // namespace ombrik
