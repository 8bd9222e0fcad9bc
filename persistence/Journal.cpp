#include "persistence/Journal.h"

#include "platform/data/Describe.h"
#include "platform/system/Device.h"

namespace ombrik {

DESCRIBE(JournalEntry, Text, Version, SavedAt, Unsent, IsIdle, IsNew, Sent, Hash)
DESCRIBE(Journal, User, Records, Hash)

namespace {

std::string HashOf(const Journal& journal) {
    std::string text = journal.User;
    for (const auto& [key, entry] : journal.Records) text += '\n' + key + ' ' + entry.Hash;
    return Sha256Hex(text);
}

}  // namespace

void Journal::Seal() {
    for (auto& [key, entry] : Records)
        if (entry.Hash.empty() && entry.Text) entry.Hash = Sha256Hex(*entry.Text);
    Hash = HashOf(*this);
}

bool Journal::IsWhole() const { return Hash == HashOf(*this); }

}  // namespace ombrik
