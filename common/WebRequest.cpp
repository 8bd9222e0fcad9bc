/*
 * Builds HTTP requests and sends them either with callbacks or as a task that hands back the bare
 * response. Both ways go through Build, which adds the one shared header, so a header set later
 * affects only requests built after it. Only the callback way looks at the outcome: Send sorts it
 * with HadErrors and logs a failure, while a caller of the Async methods has to do both.
 */
#include "common/WebRequest.h"

#include <fmt/format.h>

#include <algorithm>
#include <cctype>

#include "platform/core/Log.h"
#include "platform/scene/Engine.h"

namespace ombrik {

namespace {

// A single slot: setting a second header replaces the first, whatever its name.
std::pair<std::string, std::string> requestHeader;
const ResetHook reset([] { requestHeader = {}; });

// Takes the bytes as unsigned char because std::isalnum is undefined for negative values. The
// limit of 128 keeps bytes of UTF-8 letters out in every locale: "abc 1" passes, "a-b" does not.
bool IsPlain(const std::string& value) {
    return !value.empty() && std::ranges::all_of(value, [](unsigned char c) {
        return c < 128 && (std::isalnum(c) || c == ' ');
    });
}

HttpRequest Build(std::string method, std::string url, std::string content) {
    HttpRequest request;
    request.Method = std::move(method);
    request.Url = std::move(url);
    // Tested at each build and not when the header is set, so an unfit value is stored but never
    // sent.
    if (IsPlain(requestHeader.second)) request.Headers.push_back(requestHeader);
    if (request.Method != "GET") {
        request.Headers.emplace_back("Content-Type", "application/json");
        request.Body = std::move(content);
    }
    // Has to come after both additions above, since it reads their result: a GET without the
    // shared header follows redirects, a PUT or POST never does because of its Content-Type.
    request.FollowRedirects = request.Headers.empty();  // they would go to the other host, too
    return request;
}

void Send(HttpRequest request, WebRequest::Callback onSuccess, WebRequest::Callback onError) {
    // Copied because the request is moved away in the next statement, while the log message still
    // needs the address.
    std::string url = request.Url;
    Http::Send(std::move(request), [url, onSuccess, onError](const HttpResponse& response) {
        if (!WebRequest::HadErrors(response)) {
            if (onSuccess) onSuccess(response);
            return;
        }
        const std::string message = fmt::format("{} {}\n{}", url, response.Status, response.ErrorText);
        // A lost response is only worth a warning; onError is called in both cases.
        response.IsLost() ? Log::Warning(message) : Log::Error(message);
        if (onError) onError(response);
    });
}

}  // namespace

void WebRequest::Get(std::string url, Callback onSuccess, Callback onError) {
    Send(Build("GET", std::move(url), {}), std::move(onSuccess), std::move(onError));
}
void WebRequest::Put(std::string url, std::string content, Callback onSuccess, Callback onError) {
    Send(Build("PUT", std::move(url), std::move(content)), std::move(onSuccess), std::move(onError));
}
void WebRequest::Post(std::string url, std::string content, Callback onSuccess, Callback onError) {
    Send(Build("POST", std::move(url), std::move(content)), std::move(onSuccess), std::move(onError));
}

Task<HttpResponse> WebRequest::GetAsync(std::string url) {
    return Http::SendAsync(Build("GET", std::move(url), {}));
}
Task<HttpResponse> WebRequest::PutAsync(std::string url, std::string content) {
    return Http::SendAsync(Build("PUT", std::move(url), std::move(content)));
}
Task<HttpResponse> WebRequest::PostAsync(std::string url, std::string content) {
    return Http::SendAsync(Build("POST", std::move(url), std::move(content)));
}

void WebRequest::SetRequestHeader(std::string name, std::string value) {
    requestHeader = {std::move(name), std::move(value)};
}

}  // namespace ombrik
