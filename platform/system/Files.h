#pragma once

#include <filesystem>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/Error.h"

namespace ombrik {

// A file could not be read or written. The message names the file and the reason.
class FileError : public Error {
public:
    using Error::Error;
};

enum class FileAccess { Normal, OwnerOnly };

// Reads and writes whole files. Relative paths lie in the data folder, where everything that the game keeps
// on the device has its place. What cannot be done raises a FileError. May be used from any thread.
class Files {
public:
    using Path = std::filesystem::path;

    // "ombrik" in the user's folder for program data, unless another one was chosen.
    static Path DataFolder();
    // Before anything reads or writes: at the start of the program or of a test.
    static void SetDataFolder(const Path& folder);
    // Makes the data folder and keeps it for this program until that ends: two games would overwrite each
    // other's progress. Raises a FileError for the second one. What a killed game has left half written goes. On a disk
    // without room for a single file the game begins all the same.
    static void ClaimDataFolder();

    // The content; none when there is no such file.
    static std::optional<std::string> Read(const Path& file);

    // Puts the content in place of the old one in one step: whatever happens meanwhile, a reader finds either
    // of them whole. Makes the folders above that are missing.
    static void Write(const Path& file, std::string_view content, FileAccess access = FileAccess::Normal);
    // The same for a file that must not be there yet; tells whether it was written.
    static bool Create(const Path& file, std::string_view content, FileAccess access = FileAccess::Normal);

    static bool Exists(const Path& fileOrFolder);
    // The files and folders in it, by name; none when it is missing.
    static std::vector<Path> List(const Path& folder);
    static void MakeFolder(const Path& folder);

    // A missing one is no failure; the result tells whether there was one.
    static bool Delete(const Path& file);
    static bool DeleteFolder(const Path& folder);  // with all that is in it

    // Renames a damaged file, so that a new one can take its place and nothing is lost. Returns the new name.
    static Path SetAside(const Path& file);
    // The same with the new content, for a file of which a part can still be read: at no moment there is neither of them.
    static Path Replace(const Path& file, std::string_view content);

    // For tests that end the program in the middle of its work: called before each step that changes the disk, on
    // the thread that takes it. Set it while nothing is written; an empty one ends it.
    static void Observe(std::function<void(const Path& changed)> observer);
};

}  // namespace ombrik
