#pragma once

#include <string>

#include "platform/data/Base64.h"

namespace ombrik {

// How the text of a record is written into its file on the device.
class INakamaStorageEncryptionHandler {
public:
    virtual ~INakamaStorageEncryptionHandler() = default;
    // Raises a FormatError for a damaged text.
    virtual std::string Decrypt(const std::string& text) const = 0;
    virtual std::string Encrypt(const std::string& text) const = 0;
};

class NakamaStorageBase64EncryptionHandler : public INakamaStorageEncryptionHandler {
public:
    std::string Decrypt(const std::string& text) const override { return DecodeBase64(text); }
    std::string Encrypt(const std::string& text) const override { return EncodeBase64(text); }
};

}  // namespace ombrik
