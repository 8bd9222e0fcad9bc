#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "platform/core/Task.h"
#include "platform/data/DateTime.h"
#include "platform/data/Enumeration.h"

namespace ombrik::Tesker {

class CacheSystem;

// What a service has answered.
struct ConfigResponse {
    TimeSpan RequestDuration;
    bool HasTimeout = false;
    std::uint64_t PayloadSize = 0;
    std::int64_t ResponseCode = -1;  // -1 without an answer
    int TimeoutInMilliseconds = 5000;
    std::string Url;
    std::string Source;  // where the text comes from, for messages
    std::string ErrorMessage;
    std::string Text;  // empty after an error
};

struct ConfigText {
    std::string Source;  // for messages
    std::string Text;
};
// The texts from which a start may take its configuration, the best first: the answer, the last good one, and the one that
// comes with the game. An answer that can't be read must not take away what players had. None is empty.
std::vector<ConfigText> TextsToTry(const ConfigResponse& answer, const CacheSystem& last,
                                   std::string packaged);

class ConfigLoader {
public:
    // The time-out for devices that are in a test of remote values; 0: the usual one.
    static int SimulationTimeout;

    // Gives up after `timeout` milliseconds, 5 s by default, and at once without a network. Never raises.
    static Task<ConfigResponse> GetConfigAsync(std::string address, int timeout = -1);
};

// The address of the offers. The server is chosen in the constructor, the rest of the address at each request.
class OfferUrlHandler {
public:
    OfferUrlHandler();
    std::string GetURL() const;
    // Whether the device is in a test of remote values.
    static bool IsSimulation();

private:
    std::string _url;
};

class ShopUrlHandler {
public:
    ShopUrlHandler();
    std::string GetURL() const;

private:
    std::string _beforeShopId, _afterShopId;
};

}  // namespace ombrik::Tesker
