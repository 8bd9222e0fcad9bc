#pragma once

#include <string>
#include <string_view>

namespace ombrik {

// The machine and the user's settings on it. The version of the program stands in Build.h.
class Device {
public:
    static std::string PlatformName();      // "Linux"
    static std::string Language();          // two or three small letters, "en"
    static std::string Region();            // two capital letters, "US"; empty when the user has chosen none
    static std::string DecimalSeparator();  // "." or ","

    // A setting, not a measurement: the game server may live inside the program, and each request tells for
    // itself whether it got through. On by default.
    static bool IsInternetReachable();
    static void SetInternetReachable(bool reachable);

    static std::string Clipboard();
    static void SetClipboard(const std::string& text);

    // Whether the screen may go dark while nobody touches it.
    static void SetScreenSleepAllowed(bool allowed);

    // Shows a web page in the user's browser, or starts a letter. Other addresses are refused with an error
    // in the log. Without a window the address is only logged. Tells whether it was opened.
    static bool OpenAddress(const std::string& address);

    // A new random identifier of 36 small characters, hard to guess: "0b0e6a3c-....".
    static std::string NewUuid();
};

// The SHA-256 hash of the bytes as 64 small hexadecimal digits.
std::string Sha256Hex(std::string_view data);

}  // namespace ombrik
