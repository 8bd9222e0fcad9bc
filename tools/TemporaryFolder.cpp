#include "tools/TemporaryFolder.h"

#include <cstdlib>

#include "platform/core/Error.h"

namespace ombrik {

// Uses memory if there is enough: the games save often, and would wait for the disk each time.
TemporaryFolder::TemporaryFolder() {
    const std::filesystem::path memory = "/dev/shm";
    constexpr std::uintmax_t plenty = 2'000'000'000;
    std::error_code isAbsent;
    const auto space = std::filesystem::space(memory, isAbsent);
    const bool isInMemory = !isAbsent && space.available > plenty;
    std::string name = (isInMemory ? memory : std::filesystem::temp_directory_path()) / "ombrik-XXXXXX";
    if (!mkdtemp(name.data())) throw Error("There is no place for temporary files.");
    _path = name;
}

TemporaryFolder::~TemporaryFolder() {
    std::error_code ignored;
    std::filesystem::remove_all(_path, ignored);
}

}  // namespace ombrik
