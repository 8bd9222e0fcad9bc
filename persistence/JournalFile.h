#pragma once

#include <cstdint>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

#include "persistence/INakamaStorageEncryptionHandler.h"
#include "persistence/Journal.h"
#include "platform/system/Files.h"

namespace ombrik {

// Where records lie on the device: Journal.json, which is replaced in one step, and behind it a mirror file for each
// record, so that no single damaged file costs anything. May be used from any thread.
class JournalFile {
public:
    // These two are no records and never leave the device, but are
    // written with the records. The first lies beside the folder.
    static constexpr const char* LocalSave = "SaveFileV2.es3";
    static constexpr const char* LocalValues = "LocalValues";

    using Codec = std::unique_ptr<const INakamaStorageEncryptionHandler>;
    explicit JournalFile(const std::string& deviceId,
                         Codec codec = std::make_unique<NakamaStorageBase64EncryptionHandler>());
    static bool Exists(const std::string& deviceId);
    // For a device that has lost its id: finds the id whose records lie here. If there are several, the one
    // that was played last. Empty if there are none.
    static std::optional<std::string> FindDevice();

    // Empty if there is no journal, or a damaged one, which is then renamed.
    std::optional<Journal> Read() const;
    // The last writes have failed, so that the server may have newer records than the journal.
    bool IsBehind() const;
    std::optional<std::string> ReadMirror(const std::string& key) const;
    // Stores a text that can't be read in a file of its own.
    void SetAside(const std::string& key, const std::string& text, const std::string& reason) const;

    struct Image {
        std::int64_t Number = 0;  // a journal with a lower one never replaces a newer journal
        Journal Content;
        std::vector<std::string> Keys;  // records whose texts are also written to their mirror files
    };
    struct Result {
        bool IsSafe = false;            // the journal is on the disk, where the next start finds it
        std::vector<std::string> Keys;  // records whose mirror files are written, too
    };
    Result Write(const Image& image);

    // Deletes the folder, and writes nothing from then on. First it empties the journal, so that no record comes back if the
    // rest fails. The local save belongs to no account: `localSave` is its text if only the journal has that.
    void Clear(const std::string* localSave);

private:
    Files::Path MirrorOf(const std::string& key) const;
    bool WriteMirror(const std::string& key, const std::string& text) const;

    const Files::Path _folder;
    const Codec _encryptionHandler;  // of mirror files
    std::mutex _mutex;               // one writer at a time
    std::int64_t _lastNumber = 0;
    bool _isFindable = false;  // the device's id, which names the folder, is on the disk
    bool _isCleared = false;
};

}  // namespace ombrik
