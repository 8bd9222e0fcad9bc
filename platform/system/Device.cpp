/*
 * Answers questions about the machine and passes requests on to it, through SDL, ICU and OpenSSL.
 * Where a call needs the desktop, it first asks Display whether there is a window: without one the
 * clipboard is a string of this program, and addresses and the screen saver are left alone.
 * Whether the internet can be reached is not measured here but is a flag that callers set. Random
 * identifiers and hashes share one function that writes bytes as text.
 */
#include "platform/system/Device.h"

#include <SDL.h>
#include <fmt/format.h>
#include <openssl/evp.h>
#include <unicode/dcfmtsym.h>
#include <unicode/locid.h>
#include <unistd.h>

#include <array>
#include <atomic>
#include <cerrno>
#include <system_error>

#include "platform/core/Error.h"
#include "platform/core/Log.h"
#include "platform/draw/Display.h"
#include "platform/scene/Engine.h"

namespace ombrik {

namespace {

// Atomic, so that one thread may set it while another reads it.
std::atomic<bool> isInternetReachable = true;
const ResetHook resetHook([] { isInternetReachable = true; });

// The clipboard of a program without a window.
std::string& OwnClipboard() {
    static std::string text;
    return text;
}

std::string Hexadecimal(const unsigned char* bytes, std::size_t size) {
    std::string text;
    // Two digits for each byte, also for small ones: 10 becomes "0a". The fixed length of the
    // results depends on it.
    for (std::size_t index = 0; index < size; ++index) text += fmt::format("{:02x}", bytes[index]);
    return text;
}

}  // namespace

std::string Device::PlatformName() { return SDL_GetPlatform(); }

std::string Device::Language() { return icu::Locale::getDefault().getLanguage(); }

std::string Device::Region() {
    const icu::Locale locale = icu::Locale::getDefault();
    // POSIX stands for the lack of a locale.
    const bool isChosen = locale.getVariant() != std::string_view("POSIX");
    return isChosen ? locale.getCountry() : "";
}

std::string Device::DecimalSeparator() {
    UErrorCode status = U_ZERO_ERROR;
    const icu::DecimalFormatSymbols symbols(status);
    std::string separator;
    // ICU keeps its text in UTF-16, while the strings here are UTF-8.
    symbols.getSymbol(icu::DecimalFormatSymbols::kDecimalSeparatorSymbol).toUTF8String(separator);
    return separator;
}

bool Device::IsInternetReachable() { return isInternetReachable; }
void Device::SetInternetReachable(bool reachable) { isInternetReachable = reachable; }

std::string Device::Clipboard() {
    if (Display::IsHeadless()) return OwnClipboard();
    char* text = SDL_GetClipboardText();
    // SDL allocates the text and leaves it to the caller, so it is copied and then given back with
    // SDL_free. Null is read as an empty clipboard.
    const std::string copy = text ? text : "";
    SDL_free(text);
    return copy;
}

void Device::SetClipboard(const std::string& text) {
    if (Display::IsHeadless()) {
        OwnClipboard() = text;
    } else if (SDL_SetClipboardText(text.c_str()) != 0) {
        Log::Warning(fmt::format("The text did not reach the clipboard: {}", SDL_GetError()));
    }
}

void Device::SetScreenSleepAllowed(bool allowed) {
    if (Display::IsHeadless()) return;
    if (allowed) {
        SDL_EnableScreenSaver();
    } else {
        SDL_DisableScreenSaver();
    }
}

bool Device::OpenAddress(const std::string& address) {
    const auto isScheme = [&](std::string_view scheme) {
        return SDL_strncasecmp(address.c_str(), scheme.data(), scheme.size()) == 0;
    };
    if (!isScheme("http://") && !isScheme("https://") && !isScheme("mailto:")) {
        Log::Error(fmt::format("Only web pages and letters are opened, not \"{}\".", address));
        return false;
    }
    // Comes after the check of the scheme, so that a wrong address is reported as an error even
    // without a window.
    if (Display::IsHeadless()) {
        Log::Information(fmt::format("Without a window \"{}\" is not opened.", address));
        return false;
    }
    // Starts the system's own opener with the address as its one argument, without a shell.
    if (SDL_OpenURL(address.c_str()) == 0) return true;
    Log::Error(fmt::format("Cannot open \"{}\": {}", address, SDL_GetError()));
    return false;
}

std::string Device::NewUuid() {
    std::array<unsigned char, 16> bytes;
    if (getentropy(bytes.data(), bytes.size()) != 0) {
        throw std::system_error(errno, std::generic_category(), "The system gives no random numbers");
    }
    // The upper four bits become 4 and the lower ones stay random: 0xab turns into 0x4b.
    bytes[6] = (bytes[6] & 0x0f) | 0x40;  // version 4: random
    // Sets the upper two bits to 10, the variant of standard UUIDs: 0xff turns into 0xbf, and the
    // digit here is 8, 9, a or b.
    bytes[8] = (bytes[8] & 0x3f) | 0x80;
    std::string text = Hexadecimal(bytes.data(), bytes.size());
    // From back to front, since each hyphen moves what follows it. The 32 digits become groups of
    // 8, 4, 4, 4 and 12.
    for (const int place : {20, 16, 12, 8}) text.insert(place, 1, '-');
    return text;
}

std::string Sha256Hex(std::string_view data) {
    // SHA-256 gives 32 bytes, hence 64 digits in the result.
    std::array<unsigned char, 32> hash;
    if (EVP_Digest(data.data(), data.size(), hash.data(), nullptr, EVP_sha256(), nullptr) != 1) {
        throw Error("The hash cannot be computed.");
    }
    return Hexadecimal(hash.data(), hash.size());
}

}  // namespace ombrik
