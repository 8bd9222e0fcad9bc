#include "persistence/Journal.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(JournalEntry, Text, Version, SavedAt, Unsent, IsNew, Sent)
DESCRIBE(Journal, User, Records)

}  // namespace ombrik
