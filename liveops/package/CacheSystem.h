#pragma once

#include <string>
#include <string_view>

#include "platform/system/Files.h"

namespace ombrik::Tesker {

// Makes an id that a service has sent safe as part of a file name: it can't lead to another folder, nor to
// one of the package's own files.
std::string FileNameOf(std::string_view id);

// One text that the package keeps on the device, in the folder "liveops" of the game's data.
class CacheSystem {
public:
    // The seed is written if the file doesn't exist.
    explicit CacheSystem(std::string_view fileName, std::string_view seed = {});

    // Raise a FileError for a file that can't be read or written.
    std::string ReadCache() const;  // empty when there is none
    void WriteCache(std::string_view text) const;
    // Does nothing if the text is empty or already in the file.
    void UpdateCacheIfNeeded(std::string_view text) const;
    void DeleteCache() const;
    // Writes what could be read of a damaged file, which is kept under another name.
    void Replace(std::string_view text) const;

private:
    Files::Path _file;
};

}  // namespace ombrik::Tesker
