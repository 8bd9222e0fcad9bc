/*
 * Looks up secrets by key, where a value left in the preferences replaces the one in the store.
 */
#include "persistence/session/Secrets.h"

#include "platform/system/Preferences.h"
#include "platform/system/ProtectedStore.h"

namespace ombrik {

std::string ReadSecret(std::string_view key) {
    const std::string older = Preferences::GetText(key);
    if (!older.empty()) {
        // Copied before it is deleted: if Set throws, the preferences still have it.
        ProtectedStore::Set(key, older);
        Preferences::Delete(key);
    }
    return ProtectedStore::Get(key).value_or("");
}

}  // namespace ombrik
