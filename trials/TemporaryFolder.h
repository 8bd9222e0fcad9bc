#pragma once

#include <filesystem>
#include <string>

namespace ombrik {

// A folder of its own for the data of games, which is deleted with this object.
class TemporaryFolder {
public:
    // Raises an Error when there is no place for it.
    TemporaryFolder();
    ~TemporaryFolder();
    TemporaryFolder(const TemporaryFolder&) = delete;
    TemporaryFolder& operator=(const TemporaryFolder&) = delete;

    std::filesystem::path operator/(const std::string& name) const { return _path / name; }

private:
    std::filesystem::path _path;
};

}  // namespace ombrik
