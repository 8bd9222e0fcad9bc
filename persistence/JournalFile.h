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
    // These are no records and never leave the device, but travel with them. The first lies beside the folder.
    static constexpr const char* LocalSave = "SaveFileV2.es3";
    static constexpr const char* LocalValues = "LocalValues";

    using Codec = std::unique_ptr<const INakamaStorageEncryptionHandler>;
    explicit JournalFile(const std::string& deviceId,
                         Codec codec = std::make_unique<NakamaStorageBase64EncryptionHandler>());
    static bool Exists(const std::string& deviceId);
    // For a device that doesn't know its id any more: the one whose records lie here. With several, the last that was
    // played. None when there are no records.
    static std::optional<std::string> FindDevice();

    // None when there is no journal, or a damaged one, which is set aside.
    std::optional<Journal> Read() const;
    // The last writes have failed, so the server may have later records than the journal.
    bool IsBehind() const;
    std::optional<std::string> ReadMirror(const std::string& key) const;
    // Keeps a text that can't be read as a file of its own.
    void SetAside(const std::string& key, const std::string& text, const std::string& reason) const;

    struct Image {
        std::int64_t Number = 0;  // an older one never replaces a newer one
        Journal Content;
        std::vector<std::string> Keys;  // whose texts shall also go to their mirror files
    };
    struct Result {
        bool IsSafe = false;            // the journal is on the disk, and the next start finds it
        std::vector<std::string> Keys;  // whose mirror files are too
    };
    Result Write(const Image& image);

    // Deletes the folder, and writes nothing any more. The first step counts for all records, however little of the
    // rest is done. What only the journal has and no account owns goes to its own file before.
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
