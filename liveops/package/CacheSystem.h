#pragma once

#include <string>
#include <string_view>

#include "platform/system/Files.h"

namespace ombrik::Tesker {

// A part of a file name for an id that a service has sent: it leads to no other folder, and to none of the package's own
// files.
std::string FileNameOf(std::string_view id);

// One text that the package keeps on the device, in the folder "liveops" of the game's data.
class CacheSystem {
public:
    // The seed is written when there is no such file yet.
    explicit CacheSystem(std::string_view fileName, std::string_view seed = {});

    // Raise a FileError for a file that can't be read or written.
    std::string ReadCache() const;  // empty when there is none
    void WriteCache(std::string_view text) const;
    // Unless the text is empty, or is there already.
    void UpdateCacheIfNeeded(std::string_view text) const;
    void DeleteCache() const;
    // Puts a damaged file out of the way.
    void SetAside() const;

private:
    Files::Path _file;
};

}  // namespace ombrik::Tesker
