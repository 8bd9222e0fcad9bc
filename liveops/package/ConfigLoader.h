#pragma once

#include <cstdint>
#include <string>

#include "platform/core/Task.h"
#include "platform/data/DateTime.h"
#include "platform/data/Enumeration.h"

namespace ombrik::Tesker {

// What a service has answered.
struct ConfigResponse {
    TimeSpan RequestDuration;
    bool HasTimeout = false;
    std::uint64_t PayloadSize = 0;
    std::int64_t ResponseCode = -1;  // without an answer
    int TimeoutInMilliseconds = 5000;
    std::string Url;
    std::string Source;  // where the text comes from, for messages
    std::string ErrorMessage;
    std::string Text;  // empty after an error
};

class ConfigLoader {
public:
    // For devices that are in a test of remote values; 0: the usual one.
    static int SimulationTimeout;

    // Gives up after so many milliseconds, by default 5 s, and at once without a network. Never fails.
    static Task<ConfigResponse> GetConfigAsync(std::string address, int timeout = -1);
};

// The address of the offers. Which server it is gets settled when this is made, the rest at each request.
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
