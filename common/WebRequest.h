#pragma once

#include <functional>
#include <string>

#include "platform/core/Task.h"
#include "platform/system/Http.h"

namespace ombrik {

// Simple requests to web addresses. Success means that the answer has no error text; nothing is retried. Redirects are followed
// unless the request carries a header or content, which are only for the host that was asked.
class WebRequest {
public:
    using Callback = std::function<void(const HttpResponse&)>;

    // Calls one of the callbacks; either may be null. An error is also logged.
    static void Get(std::string url, Callback onSuccess, Callback onError);
    static void Put(std::string url, std::string content, Callback onSuccess, Callback onError);
    static void Post(std::string url, std::string content, Callback onSuccess, Callback onError);

    // The finished request, whatever its outcome: ask HadErrors.
    static Task<HttpResponse> GetAsync(std::string url);
    static Task<HttpResponse> PutAsync(std::string url, std::string content);
    static Task<HttpResponse> PostAsync(std::string url, std::string content);
    // Adds a header to every request. Ignored if the value is empty or has anything but letters, digits and blanks.
    static void SetRequestHeader(std::string name, std::string value);
    static bool HadErrors(const HttpResponse& response) { return !response.ErrorText.empty(); }
};

}  // namespace ombrik
