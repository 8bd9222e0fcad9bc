/*
 * Keeps whole files below one data folder and changes a file by writing a temporary neighbour,
 * syncing it and then giving it the final name. Relative paths are joined to DataFolder; an
 * absolute path replaces it in that join, so the methods can pass full paths to one another. The
 * chosen folder and the observer are shared by the whole program without a lock and are set before
 * other threads work with files. ClaimDataFolder comes after SetDataFolder and before the first
 * write, because it sweeps away temporary files. Failed system calls turn into a FileError through
 * Fail.
 */
#include "platform/system/Files.h"

#include <fcntl.h>
#include <fmt/format.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstdlib>
#include <utility>

namespace ombrik {

namespace {

// Must stay the last extension of a temporary name: ClaimDataFolder and List recognise leftovers
// by comparing extension() with it.
constexpr std::string_view TemporaryEnding = ".ombrik-new";

// A static inside a function is made at the first call, so the order in which source files are
// initialised does not matter. An empty path means that none was chosen.
Files::Path& ChosenDataFolder() {
    static Files::Path folder;
    return folder;
}

std::function<void(const Files::Path&)>& Observer() {
    static std::function<void(const Files::Path&)> observer;
    return observer;
}

void Announce(const Files::Path& changed) {
    if (Observer()) Observer()(changed);
}

// A relative XDG_DATA_HOME is passed over, as if it were not set, and HOME decides. With
// HOME=/home/a the result is /home/a/.local/share/ombrik.
Files::Path UserDataFolder() {
    const char* dataHome = std::getenv("XDG_DATA_HOME");
    if (dataHome && *dataHome == '/') return Files::Path(dataHome) / "ombrik";
    const char* home = std::getenv("HOME");
    if (home && *home) return Files::Path(home) / ".local/share/ombrik";
    throw FileError("There is no home folder to keep data in; choose a data folder with --data.");
}

[[noreturn]] void Fail(std::string_view action, const Files::Path& file, const std::error_code& reason) {
    throw FileError(fmt::format("Cannot {} \"{}\": {}.", action, file.string(), reason.message()));
}

// Has to be called before anything else that may change errno, such as a close or an unlink.
std::error_code LastError() { return {errno, std::generic_category()}; }
bool IsFull(const std::error_code& error) {
    return error == std::errc::no_space_on_device || error.value() == EDQUOT;
}

// Owns one descriptor and closes it at the end of the scope, also when an exception passes. Close
// gives the number up first, so the destructor cannot close it a second time, when another thread
// may already have been given the same number.
class Descriptor {
public:
    explicit Descriptor(int number) : _number(number) {}
    Descriptor(const Descriptor&) = delete;
    Descriptor& operator=(const Descriptor&) = delete;
    ~Descriptor() {
        if (_number >= 0) close(_number);
    }

    explicit operator bool() const { return _number >= 0; }
    int Number() const { return _number; }
    // Some file systems report only here that a write has failed.
    bool Close() { return close(std::exchange(_number, -1)) == 0; }

private:
    int _number;
};

// The temporary file is created for its owner alone, so normal access has to be worked out here as
// open would do it: with a mask of 022, 0666 becomes 0644.
mode_t ModeOf(FileAccess access) {
    if (access == FileAccess::OwnerOnly) return S_IRUSR | S_IWUSR;
    // The user's mask can only be read by setting it, and that belongs to all threads: read once.
    static const mode_t mask = [] {
        const mode_t current = umask(0);
        umask(current);
        return current;
    }();
    return 0666 & ~mask;
}

// One write may take less than it was given: of 1000 bytes it may take 600, and the next turn
// offers the remaining 400. An interruption by a signal is tried again. On false, errno still
// tells the reason.
bool WriteAll(int descriptor, std::string_view content) {
    while (!content.empty()) {
        const ssize_t written = write(descriptor, content.data(), content.size());
        if (written < 0 && errno == EINTR) continue;
        if (written < 0) return false;
        content.remove_prefix(written);
    }
    return true;
}

// A file beside `file` that has reached the disk and only needs its name. Goes with this object.
class TemporaryFile {
public:
    TemporaryFile(const Files::Path& file, std::string_view content, FileAccess access) {
        Announce(file);
        // "a.json" becomes "a.json.XXXXXX.ombrik-new", and mkostemps replaces the six X in place
        // with characters that make the name unique. The file lies in the same folder as its
        // target because rename and link do not work across file systems.
        _path = file.string() + ".XXXXXX" + std::string(TemporaryEnding);
        Descriptor descriptor(mkostemps(_path.data(), TemporaryEnding.size(), O_CLOEXEC));
        if (!descriptor) Fail("write", file, LastError());
        // The content is synced before the caller gives it the final name. Otherwise a power cut
        // could leave that name on a file whose bytes had not reached the disk.
        if (!WriteAll(descriptor.Number(), content) || fchmod(descriptor.Number(), ModeOf(access)) != 0 ||
            fsync(descriptor.Number()) != 0 || !descriptor.Close()) {
            // The reason is saved before unlink can change errno. The unlink is needed here
            // because the destructor does not run when the constructor throws.
            const std::error_code reason = LastError();
            unlink(_path.c_str());
            Fail("write", file, reason);
        }
    }
    TemporaryFile(const TemporaryFile&) = delete;
    TemporaryFile& operator=(const TemporaryFile&) = delete;
    // After a rename the temporary name is gone and this does nothing. After a link it takes away
    // the second name, and the content stays under the first.
    ~TemporaryFile() { unlink(_path.c_str()); }

    const char* Path() const { return _path.c_str(); }

private:
    std::string _path;
};

// A file is safe once its name is too, which the folder holds.
void SyncFolderOf(const Files::Path& file) {
    const Descriptor folder(open(file.parent_path().c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC));
    // A folder that cannot be opened or synced is no failure: by now the new file already has its
    // name.
    if (folder) fsync(folder.Number());
}

}  // namespace

Files::Path Files::DataFolder() {
    const Path& chosen = ChosenDataFolder();
    return chosen.empty() ? UserDataFolder() : chosen;
}

// Made absolute at once, so that a later change of the working directory does not move the data.
void Files::SetDataFolder(const Path& folder) { ChosenDataFolder() = std::filesystem::absolute(folder); }

void Files::ClaimDataFolder() {
    const Path folder = DataFolder();
    std::error_code error;
    std::filesystem::create_directories(folder, error);
    // Returns before MakeFolder, which would turn the full disk into a FileError. Other errors are
    // left for MakeFolder to meet again and report.
    if (IsFull(error)) return;
    MakeFolder(folder);
    const Path file = folder / ".lock";
    const int lock = open(file.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    if (lock < 0 && IsFull(LastError())) return;
    if (lock < 0) Fail("open", file, LastError());
    // Does not wait for the lock. Only a lock held elsewhere stops the game; after another failure
    // of flock it goes on.
    if (flock(lock, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK) {
        close(lock);
        throw FileError(fmt::format(
            "Another game is running on \"{}\". Close it first, or choose another folder with --data.",
            folder.string()));
    }
    // The file stays open, because the lock belongs to it. The system releases it even if the program is killed.

    using Entries = std::filesystem::recursive_directory_iterator;
    // The sweep comes after the lock, since before it the temporary files could belong to a game
    // that is still running. An error ends the sweep without a report.
    const auto options = std::filesystem::directory_options::skip_permission_denied;
    for (Entries entry(folder, options, error), end; !error && entry != end; entry.increment(error)) {
        if (entry->path().extension() == TemporaryEnding) unlink(entry->path().c_str());
    }
}

std::optional<std::string> Files::Read(const Path& file) {
    const Path path = DataFolder() / file;
    const Descriptor descriptor(open(path.c_str(), O_RDONLY | O_CLOEXEC));
    if (!descriptor) {
        // ENOTDIR means that a part of the path above is a plain file, so this file cannot exist
        // either.
        if (errno == ENOENT || errno == ENOTDIR) return std::nullopt;
        Fail("read", path, LastError());
    }
    struct stat status {};
    if (fstat(descriptor.Number(), &status) != 0) Fail("read", path, LastError());

    // The size is only a first guess, and the end is known when read returns 0. For a file of 10
    // bytes the first read fills the text, the text grows to 4106, the next read returns 0, and
    // the text is cut back to 10. An empty file gives an empty text, not nullopt.
    std::string content(status.st_size, '\0');
    std::size_t size = 0;
    while (true) {
        if (size == content.size()) content.resize(size + 4096);  // it has grown, or does not tell its size
        const ssize_t count = read(descriptor.Number(), content.data() + size, content.size() - size);
        if (count < 0 && errno == EINTR) continue;
        if (count < 0) Fail("read", path, LastError());
        if (count == 0) break;
        size += count;
    }
    content.resize(size);
    return content;
}

void Files::Write(const Path& file, std::string_view content, FileAccess access) {
    const Path path = DataFolder() / file;
    MakeFolder(path.parent_path());
    const TemporaryFile temporary(path, content, access);
    Announce(path);
    // Rename replaces an old file in one step. If it fails, the old file stays and the destructor
    // of the temporary one cleans up.
    if (rename(temporary.Path(), path.c_str()) != 0) Fail("write", path, LastError());
    SyncFolderOf(path);
}

bool Files::Create(const Path& file, std::string_view content, FileAccess access) {
    const Path path = DataFolder() / file;
    MakeFolder(path.parent_path());
    const TemporaryFile temporary(path, content, access);
    Announce(path);
    // Unlike rename, link refuses a name that is taken. Of two callers at the same moment one gets
    // true and the other false, and the existing content is not touched.
    if (link(temporary.Path(), path.c_str()) == 0) return true;
    if (errno != EEXIST) Fail("create", path, LastError());
    return false;
}

bool Files::Exists(const Path& fileOrFolder) {
    std::error_code error;
    // An error while looking, such as a folder that may not be searched, counts as not there.
    return std::filesystem::exists(DataFolder() / fileOrFolder, error);
}

std::vector<Files::Path> Files::List(const Path& folder) {
    const Path path = DataFolder() / folder;
    std::error_code error;
    std::vector<Path> entries;
    for (std::filesystem::directory_iterator entry(path, error), end; !error && entry != end;
         entry.increment(error)) {
        // What a crash may have left of a write is none of the game's files.
        if (entry->path().extension() != TemporaryEnding) entries.push_back(entry->path());
    }
    // The entries are full paths, which Read and Delete accept as they are. A missing folder gives
    // an empty list; other errors raise, so that a partial list is not taken for the whole.
    if (error && error != std::errc::no_such_file_or_directory) Fail("list", path, error);
    std::ranges::sort(entries);
    return entries;
}

void Files::MakeFolder(const Path& folder) {
    const Path path = DataFolder() / folder;
    std::error_code error;
    std::filesystem::create_directories(path, error);
    if (error) Fail("make the folder", path, error);
}

bool Files::Delete(const Path& file) {
    const Path path = DataFolder() / file;
    Announce(path);
    if (unlink(path.c_str()) == 0) return true;
    // A folder given here ends in a FileError, since unlink does not remove folders.
    if (errno != ENOENT && errno != ENOTDIR) Fail("delete", path, LastError());
    return false;
}

bool Files::DeleteFolder(const Path& folder) {
    const Path path = DataFolder() / folder;
    std::error_code error;
    Announce(path);
    // Counts what it removed, the folder included, so a missing folder gives 0 and the result is
    // false.
    const auto count = std::filesystem::remove_all(path, error);
    if (error) Fail("delete the folder", path, error);
    return count > 0;
}

void Files::Observe(std::function<void(const Path& changed)> observer) { Observer() = std::move(observer); }

namespace {

// A name for a damaged file that no other has.
Files::Path NameAside(const Files::Path& path) {
    Files::Path aside;
    // The first turn makes a name without a check, the later ones run while that name is taken.
    // "save.json" becomes "save.damaged-1.json", and if that exists, "save.damaged-2.json".
    for (int number = 1; number == 1 || Files::Exists(aside); ++number) {
        aside = path;
        aside.replace_filename(
            fmt::format("{}.damaged-{}{}", path.stem().string(), number, path.extension().string()));
    }
    return aside;
}

}  // namespace

Files::Path Files::SetAside(const Path& file) {
    const Path path = DataFolder() / file;
    const Path aside = NameAside(path);
    Announce(path);
    if (rename(path.c_str(), aside.c_str()) != 0) Fail("set aside", path, LastError());
    return aside;
}

Files::Path Files::Replace(const Path& file, std::string_view content) {
    const Path path = DataFolder() / file;
    const Path aside = NameAside(path);
    Announce(path);
    // The link gives the old content a second name, and Write then replaces the first. If the
    // program ends in between, both names still lead to the old content.
    if (link(path.c_str(), aside.c_str()) != 0) Fail("set aside", path, LastError());
    Write(file, content);
    return aside;
}

}  // namespace ombrik
