#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "platform/data/Described.h"
#include "platform/data/OrderedMap.h"

namespace ombrik {

// What the device knows of one record beside its text.
struct JournalEntry {
    DESCRIBED_RECORD(JournalEntry)
    std::optional<std::string> Text;  // earlier versions left it out once the record's own file held it
    std::string Version;              // of the server's copy that this one builds on
    std::int64_t SavedAt = 0;         // device time of the last real change, in UNIX seconds
    bool Unsent = false;
    bool IsIdle = false;  // all that is unsent was changed by the game itself
    bool IsNew = false;   // nothing was saved, or it is lost: the server's copy counts if there is one
    std::vector<std::string> Sent;  // hashes of the server's copy, and of the texts that were sent since
    std::string Hash;               // of Text
};

// What is on the disk, as one text that is replaced in one step: a killed game finds all records of a flush or none.
struct Journal {
    DESCRIBED_RECORD(Journal)
    std::string User;  // to whom the records belong
    OrderedMap<std::string, JournalEntry> Records;
    std::string Hash;  // of the owner, and of the names and hashes of all records

    // Sets all hashes that are missing. Each text has its own: if one is damaged, the others are still good.
    void Seal();
    // Whether owner and records are those that were sealed; their texts may still be damaged.
    bool IsWhole() const;
};

}  // namespace ombrik
