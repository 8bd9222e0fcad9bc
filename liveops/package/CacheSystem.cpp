/*
 * Keeps one text in a file and turns ids into file names. The constructor may write a seed, and
 * later updates write only when the text differs from what is stored.
 */
#include "liveops/package/CacheSystem.h"

#include <fmt/format.h>

#include "platform/core/Log.h"
#include "platform/data/TextCase.h"

namespace ombrik::Tesker {

std::string FileNameOf(std::string_view id) {
    constexpr std::string_view own = "teskerlive";
    std::string name;
    for (std::size_t i = 0; i < id.size(); ++i) {
        // Unsigned, so that UTF-8 bytes above 127 don't compare as less than a blank and stay as
        // they are.
        const unsigned char c = id[i];
        const bool isFirstOfOwn = i == 0 && EqualIgnoringCase(id.substr(0, own.size()), own);
        // "../a" becomes "%2E.%2Fa". The percent sign is escaped too, so that an id can't imitate
        // the escaped form of another.
        if (c < ' ' || c == '/' || c == '\\' || c == '%' || (i == 0 && c == '.') || isFirstOfOwn)
            name += fmt::format("%{:02X}", c);
        else
            name += char(c);
    }
    // A lone "%" stands for the empty id; no other id gives it, since a real percent sign becomes
    // "%25".
    return name.empty() ? "%" : name;
}

CacheSystem::CacheSystem(std::string_view fileName, std::string_view seed)
    : _file(Files::Path("liveops") / fileName) {
    // Guarded, so that the game also starts with a full disk.
    if (!seed.empty() && !Files::Exists(_file))
        Guarded("the offers that come with the game", [&] { WriteCache(seed); });
}

std::string CacheSystem::ReadCache() const { return Files::Read(_file).value_or(""); }

void CacheSystem::WriteCache(std::string_view text) const { Files::Write(_file, text); }

void CacheSystem::UpdateCacheIfNeeded(std::string_view text) const {
    if (text.empty() || ReadCache() == text) return;
    Log::Information(fmt::format("TeskerLive data change at {}, updating the cache...", _file.string()));
    WriteCache(text);
}

void CacheSystem::DeleteCache() const {
    Log::Information(fmt::format("Cache file {} {}", _file.string(),
                                 Files::Delete(_file) ? "deleted." : "does not exist."));
}

void CacheSystem::Replace(std::string_view text) const { Files::Replace(_file, text); }

}  // namespace ombrik::Tesker
