/*
 * Writes the warning for a remote text that failed to parse, naming the record and the member at
 * fault.
 */
#include "common/config/JsonText.h"

#include "platform/core/Log.h"

namespace ombrik {

void LogUnreadableText(const IRemoteConfig& record, const std::string& text, const Error& error) {
    std::string name = record.GetType().Name();
    const auto* origin = static_cast<const Described*>(&record);
    for (const Member& member : record.GetType().Members()) {
        // Compares addresses, not contents, so the text must be the record's own member; for a
        // copy the warning names just the record.
        if (member.In(origin) == &text) name += "." + member.Name;
    }
    Log::Warning("The remote text " + name + " cannot be read: " + error.what());
}

}  // namespace ombrik
