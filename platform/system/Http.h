#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "platform/core/Task.h"

namespace ombrik {

using HttpHeaders = std::vector<std::pair<std::string, std::string>>;

// Cookies that answers have set, for the requests that share this store. May be used from any thread.
class HttpCookies {
public:
    HttpCookies();
    ~HttpCookies();
    HttpCookies(const HttpCookies&) = delete;
    HttpCookies& operator=(const HttpCookies&) = delete;

    // What a request to that address would send, such as "a=1;b=2".
    std::string TextFor(const std::string& url) const;

private:
    friend class HttpWorker;
    struct Store;
    std::unique_ptr<Store> _store;
};

// Goes out exactly as it stands here: nothing is added but the host, the length of the body and the cookies.
struct HttpRequest {
    std::string Method = "GET";
    std::string Url;                  // http or https; path and query are sent as they are
    HttpHeaders Headers;              // sent in this order
    std::optional<std::string> Body;  // none and an empty one differ
    int TimeoutMilliseconds = 0;      // for the whole exchange; 0: as long as it takes
    bool FollowRedirects = false;
    bool HeadersOnly = false;  // over as soon as the answer's headers are there
    std::shared_ptr<HttpCookies> Cookies;
};

enum class HttpOutcome {
    Answered,  // with whatever status
    TimedOut,
    Failed,  // no connection, a broken one, a certificate that is not trusted, or a malformed request
};

struct HttpResponse {
    HttpOutcome Outcome = HttpOutcome::Failed;
    int Status = 0;  // 0 without an answer
    HttpHeaders Headers;
    std::string Body;
    std::string ErrorText;  // empty unless there was no answer, or one with a status from 400

    bool IsSuccess() const { return Status >= 200 && Status < 300; }
    // The first header of that name in any letter case, or null.
    const std::string* FindHeader(std::string_view name) const;
};

// Such as "NotFound" for 404; the number itself when it has no name.
std::string HttpStatusName(int status);

// Sends requests, any number at once, on a thread of its own. Certificates are always checked.
class Http {
public:
    // Never fails: what went wrong stands in the response. Giving up waiting leaves the request to itself.
    static Task<HttpResponse> SendAsync(HttpRequest request);

    // The same with a completion, which is called once, on the main thread and never inside this call. It
    // owns what it needs, because the sender may be gone by then. From any thread.
    static void Send(HttpRequest request, std::function<void(HttpResponse)> completion);
};

}  // namespace ombrik
