/*
 * Turns bytes into Base64 text and back with OpenSSL's block functions. Since the decoder gives
 * padding back as zero bytes, the true length is worked out here.
 */
#include "platform/data/Base64.h"

#include <openssl/evp.h>

#include <algorithm>

#include "platform/core/Error.h"

namespace ombrik {
namespace {

unsigned char* Bytes(std::string& text) { return reinterpret_cast<unsigned char*>(text.data()); }
const unsigned char* Bytes(std::string_view text) {
    return reinterpret_cast<const unsigned char*>(text.data());
}

}  // namespace

std::string EncodeBase64(std::string_view bytes) {
    std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');  // the library ends it with a zero
    // Four bytes need (4 + 2) / 3 * 4 = 8 characters; the returned length leaves out the final
    // zero.
    text.resize(std::size_t(EVP_EncodeBlock(Bytes(text), Bytes(bytes), int(bytes.size()))));
    return text;
}

std::string DecodeBase64(std::string_view text) {
    std::string whole(text.substr(0, text.find_last_not_of('=') + 1));
    if (whole.find_first_of("= \t\r\n") != std::string::npos)  // which the library would pass over
        throw FormatError("This text is not Base64.");
    std::ranges::replace(whole, '-', '+');
    std::ranges::replace(whole, '_', '/');
    // Counted before the padding goes on: 7 characters hold 7 * 3 / 4 = 5 bytes, though the
    // decoder fills 6.
    const std::size_t size = whole.size() * 3 / 4;
    if (whole.size() % 4 == 1) throw FormatError("This Base64 text is cut off.");
    whole.resize((whole.size() + 3) / 4 * 4, '=');

    std::string bytes(whole.size(), '\0');
    if (EVP_DecodeBlock(Bytes(bytes), Bytes(std::string_view(whole)), int(whole.size())) < 0)
        throw FormatError("This text is not Base64.");
    bytes.resize(size);
    return bytes;
}

}  // namespace ombrik
