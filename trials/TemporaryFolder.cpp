#include "trials/TemporaryFolder.h"

#include <signal.h>
#include <unistd.h>

#include <cerrno>
#include <cstdlib>

#include "platform/core/Error.h"

namespace ombrik {

namespace {

constexpr const char* Beginning = "ombrik-of-";  // then the process that made the folder

// A tool that was killed leaves its folder, often in memory.
void RemoveAbandoned(const std::filesystem::path& parent) {
    std::error_code error, ignored;
    for (std::filesystem::directory_iterator entry(parent, error), end; !error && entry != end;
         entry.increment(error)) {
        const std::string name = entry->path().filename();
        if (!name.starts_with(Beginning)) continue;
        const int maker = std::atoi(name.c_str() + std::char_traits<char>::length(Beginning));
        if (maker > 0 && kill(maker, 0) != 0 && errno == ESRCH)
            std::filesystem::remove_all(entry->path(), ignored);
    }
}

}  // namespace

// Uses memory if there is enough: the games save often, and would wait for the disk each time.
TemporaryFolder::TemporaryFolder() {
    const std::filesystem::path memory = "/dev/shm";
    constexpr std::uintmax_t plenty = 2'000'000'000;
    std::error_code isAbsent;
    const auto space = std::filesystem::space(memory, isAbsent);
    const bool isInMemory = !isAbsent && space.available > plenty;
    const std::filesystem::path parent = isInMemory ? memory : std::filesystem::temp_directory_path();
    RemoveAbandoned(parent);
    std::string name = parent / (Beginning + std::to_string(getpid()) + "-XXXXXX");
    if (!mkdtemp(name.data())) throw Error("There is no place for temporary files.");
    _path = name;
}

TemporaryFolder::~TemporaryFolder() {
    std::error_code ignored;
    std::filesystem::remove_all(_path, ignored);
}

}  // namespace ombrik
