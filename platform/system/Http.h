#pragma once

#include <cstddef>
#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "platform/core/Error.h"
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
    std::string Url;                        // http or https; path and query are sent as they are
    HttpHeaders Headers;                    // sent in this order
    std::optional<std::string> Body;        // none and an empty one differ
    int TimeoutMilliseconds = 60'000;       // for the whole exchange; 0: as long as it takes
    std::size_t LargestAnswer = 1'000'000;  // in bytes; a longer one is an error
    bool FollowRedirects = false;
    bool HeadersOnly = false;  // over as soon as the answer's headers are there
    std::shared_ptr<HttpCookies> Cookies;
};

// Nobody has answered: there is no network, or the other side is down. That passes by itself.
class NoAnswerError : public Error {
public:
    using Error::Error;
};

// Logs what was caught around a request: as a warning if nobody has answered, else as an error that somebody has to mend.
void LogFailure(std::string_view message, const std::exception& caught);

enum class HttpOutcome {
    Answered,  // with whatever status
    TimedOut,
    Unreachable,  // no connection, or one that broke
    Failed,       // an answer that is too large, a certificate that is not trusted, or a malformed request
};

struct HttpResponse {
    HttpOutcome Outcome = HttpOutcome::Failed;
    int Status = 0;  // 0 without an answer
    HttpHeaders Headers;
    std::string Body;
    std::string ErrorText;  // empty unless there was no answer, or one with a status from 400

    bool IsSuccess() const { return Status >= 200 && Status < 300; }
    // Whether that is the network's fault, and passes by itself.
    bool IsLost() const { return Outcome == HttpOutcome::TimedOut || Outcome == HttpOutcome::Unreachable; }
    // Raises an Error unless there is an answer: a NoAnswerError if it is lost.
    void RequireAnswer() const;
    // The first header of that name in any letter case, or null.
    const std::string* FindHeader(std::string_view name) const;
};

// For a part of an address, such as a value of its query: whatever means something there is written as %20 and so on.
std::string EscapeForUrl(std::string_view text);
std::string UnescapeFromUrl(std::string_view text);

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

    // Whether an answer is still on its way to the main thread. For tools whose seeds repeat a game, whatever the network's
    // pace.
    static bool IsBusy();
};

}  // namespace ombrik
