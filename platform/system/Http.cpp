/*
 * Sends HTTP requests with libcurl on one background thread and hands the results to the main
 * thread. Http::Send wraps the request and its completion in an HttpTransfer and queues it at the
 * HttpWorker, whose thread prepares a handle, drives it and calls Complete or Fail. Both end in
 * Report, which posts the completion to MainThread. Senders and the worker share the queue of new
 * transfers under a mutex and the counter underWay; a cookie store brings its own lock. A request
 * that cannot be prepared also comes back as a response, not as an exception at the sender.
 */
#include "platform/system/Http.h"

#include <curl/curl.h>
#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <atomic>
#include <map>
#include <mutex>
#include <new>
#include <thread>

#include "platform/core/Log.h"
#include "platform/data/Split.h"
#include "platform/data/TextCase.h"
#include "platform/system/MainThread.h"

namespace ombrik {

namespace {

// Counts a transfer from Send until its response is posted. IsBusy can therefore be false while
// the last completion still waits on the main thread.
std::atomic<int> underWay = 0;

struct EasyDeleter {
    void operator()(CURL* handle) const { curl_easy_cleanup(handle); }
};
using EasyHandle = std::unique_ptr<CURL, EasyDeleter>;

struct ListDeleter {
    void operator()(curl_slist* list) const { curl_slist_free_all(list); }
};
using TextList = std::unique_ptr<curl_slist, ListDeleter>;

// Text that the library has allocated goes back through curl_free, not through delete or free.
struct TextDeleter {
    void operator()(char* text) const { curl_free(text); }
};
using LibraryText = std::unique_ptr<char, TextDeleter>;

// The library returns the head of the list, which is the same pointer unless the list was empty.
// So the old owner must let go before reset, which would otherwise free the list it is about to
// keep. On failure the old list is still whole and still owned.
void Append(TextList& list, const std::string& text) {
    curl_slist* longer = curl_slist_append(list.get(), text.c_str());
    if (!longer) throw std::bad_alloc();
    list.release();
    list.reset(longer);
}

void InitializeLibrary() {
    // The static runs the initialisation once, even if several threads arrive together. Later
    // calls look at the same stored result, so a failed start is reported again.
    static const CURLcode result = curl_global_init(CURL_GLOBAL_DEFAULT);
    if (result != CURLE_OK) throw Error("The HTTP library does not start.");
}

// Separates a timeout and a broken or missing connection from failures of other kinds. A malformed
// address, for example, gives Failed.
HttpOutcome OutcomeOf(CURLcode failure) {
    switch (failure) {
        case CURLE_OPERATION_TIMEDOUT:
            return HttpOutcome::TimedOut;
        case CURLE_COULDNT_RESOLVE_PROXY:
        case CURLE_COULDNT_RESOLVE_HOST:
        case CURLE_COULDNT_CONNECT:
        case CURLE_SSL_CONNECT_ERROR:
        case CURLE_SEND_ERROR:
        case CURLE_RECV_ERROR:
        case CURLE_GOT_NOTHING:
        case CURLE_PARTIAL_FILE:
            return HttpOutcome::Unreachable;
        default:
            return HttpOutcome::Failed;
    }
}

// A line break would begin a header, or a request, that nobody meant to send.
void RefuseLineBreaks(std::string_view text) {
    // The length 3 is given because the set includes a zero character, at which a view made from
    // the plain literal would end. A zero matters because the library reads these texts as C
    // strings and would cut them there.
    if (text.find_first_of(std::string_view("\r\n\0", 3)) != std::string_view::npos) {
        throw InvalidArgumentError("The method or a header of the request contains a line break.");
    }
}

}  // namespace

// A cookie jar that several transfers use at once. The library calls Lock and Unlock around its
// access and gets the address of this object for it, so a Store must stay where it was made. The
// destructor body runs before Mutex is destroyed, which curl_share_cleanup still locks.
struct HttpCookies::Store {
    Store() : Share(curl_share_init()) {
        curl_share_setopt(Share, CURLSHOPT_USERDATA, this);
        curl_share_setopt(Share, CURLSHOPT_LOCKFUNC, &Lock);
        curl_share_setopt(Share, CURLSHOPT_UNLOCKFUNC, &Unlock);
        curl_share_setopt(Share, CURLSHOPT_SHARE, CURL_LOCK_DATA_COOKIE);
    }
    ~Store() { curl_share_cleanup(Share); }

    static void Lock(CURL*, curl_lock_data, curl_lock_access, void* store) {
        static_cast<Store*>(store)->Mutex.lock();
    }
    static void Unlock(CURL*, curl_lock_data, void* store) { static_cast<Store*>(store)->Mutex.unlock(); }

    std::mutex Mutex;
    CURLSH* Share;
};

// One exchange, from Send to its completion.
class HttpTransfer {
public:
    HttpTransfer(HttpRequest request, std::function<void(HttpResponse)> completion)
        : _request(std::move(request)), _completion(std::move(completion)) {}

    // Runs on the worker's thread. The library keeps plain pointers to the error buffer, the body,
    // the header list and this object, so the transfer must neither move nor go before its handle;
    // the worker holds it by unique_ptr. An exception from here is turned into a response by
    // HttpWorker::Begin.
    CURL* Prepare(CURLSH* cookies) {
        _handle.reset(curl_easy_init());
        if (!_handle) throw std::bad_alloc();
        Set(CURLOPT_ERRORBUFFER, _errorText.data());
        // Keeps the library from using signals for its timeouts, which does not work in a program
        // with several threads.
        Set(CURLOPT_NOSIGNAL, 1L);
        Set(CURLOPT_QUICK_EXIT, 1L);  // a slow name server must not hold up the other requests
        // The library knows other schemes too, such as file. The next line sets the same limit for
        // addresses that a redirect names.
        Set(CURLOPT_PROTOCOLS_STR, "http,https");
        Set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
        Set(CURLOPT_URL, _request.Url.c_str());
        // Sends "/a/../b" as it stands; the library would otherwise shorten it to "/b".
        Set(CURLOPT_PATH_AS_IS, 1L);
        Set(CURLOPT_FOLLOWLOCATION, _request.FollowRedirects ? 1L : 0L);
        // One redirect more ends the transfer with an error, which OutcomeOf reports as Failed.
        Set(CURLOPT_MAXREDIRS, 30L);
        // To the library 0 means no limit on the time, and a negative number is treated as 0 here.
        Set(CURLOPT_TIMEOUT_MS, static_cast<long>(std::max(_request.TimeoutMilliseconds, 0)));
        Set(CURLOPT_HEADERFUNCTION, &OnHeader);
        Set(CURLOPT_HEADERDATA, this);
        Set(CURLOPT_WRITEFUNCTION, &OnBody);
        Set(CURLOPT_WRITEDATA, this);
        if (cookies) {
            Set(CURLOPT_SHARE, cookies);
            Set(CURLOPT_COOKIEFILE, "");
        }
        SetMethodAndBody();
        SetHeaders();
        return _handle.get();
    }

    // Each ends the transfer: the response goes to the main thread.
    void Complete(CURLcode result) {
        // Comes first: OnBody has broken the transfer off, and the library's own text would speak
        // only of a failed write. The query is left out of the message, so "/x?id=1" appears as
        // "/x".
        if (_isTooLarge) {
            Fail(HttpOutcome::Failed,
                 fmt::format("{} answers with more than {} bytes.",
                             _request.Url.substr(0, _request.Url.find('?')), _request.LargestAnswer));
            return;
        }
        // After OnHeader has ended a transfer on purpose, the library reports an error too, but
        // the answer is complete as far as it was asked for.
        if (result != CURLE_OK && !_endedAfterHeaders) {
            const std::string text = _errorText[0] ? _errorText.data() : curl_easy_strerror(result);
            Fail(OutcomeOf(result), text);
            return;
        }
        _response.Outcome = HttpOutcome::Answered;
        _response.Status = Status();
        // An error status is still an answer: a 404 keeps its headers and body, has the outcome
        // Answered and the text "HTTP 404 NotFound".
        if (_response.Status >= 400) {
            _response.ErrorText =
                fmt::format("HTTP {} {}", _response.Status, HttpStatusName(_response.Status));
        }
        Report(std::move(_response));
    }
    // Builds a fresh response, so what had been received before the failure is dropped.
    void Fail(HttpOutcome outcome, std::string text) {
        Report({.Outcome = outcome, .ErrorText = std::move(text)});
    }

    const HttpRequest& Request() const { return _request; }

private:
    void Report(HttpResponse response) {
        // The completion is moved out, so a transfer can report once. The round is compared on the
        // main thread when the turn comes: if it has changed since the transfer was made, the
        // completion is dropped without a call.
        MainThread::Post(
            [completion = std::move(_completion), response = std::move(response), round = _round]() mutable {
                if (completion && round == MainThread::Round()) completion(std::move(response));
            });
        // Counted down after the post. The other way round, IsBusy could say false while the
        // response was not yet in the queue.
        --underWay;
    }

    // The library's function takes variable arguments and reads them by the type that the option
    // expects. Nothing converts them, so callers must pass exactly that type: 1L rather than 1,
    // and curl_off_t for the large size.
    void Set(CURLoption option, auto value) {
        const CURLcode result = curl_easy_setopt(_handle.get(), option, value);
        if (result != CURLE_OK) throw Error(curl_easy_strerror(result));
    }

    void SetMethodAndBody() {
        const std::string& method = _request.Method;
        RefuseLineBreaks(method);
        // Without a body, POST and PUT get an empty one, so that they go the same way as those
        // with content and announce a length of 0.
        if (!_request.Body && (method == "POST" || method == "PUT")) _request.Body.emplace();
        if (_request.Body) {
            const std::string& body = *_request.Body;
            // The size is given so that a body may contain zero bytes. The library does not copy
            // the body, which therefore stays in _request until the transfer ends.
            Set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(body.size()));
            Set(CURLOPT_POSTFIELDS, body.c_str());
            // Setting the fields makes the request a POST. For other methods just the word in the
            // request line is exchanged.
            if (method != "POST") Set(CURLOPT_CUSTOMREQUEST, method.c_str());
        } else if (method == "HEAD") {
            // Tells the library that no body follows. With the word HEAD alone it would wait for
            // the bytes that Content-Length announces.
            Set(CURLOPT_NOBODY, 1L);
        } else if (method != "GET") {
            Set(CURLOPT_CUSTOMREQUEST, method.c_str());
        }
    }

    void SetHeaders() {
        // A name without a value takes away what the library would add.
        for (const char* unwanted : {"Accept:", "Content-Type:", "Expect:"}) Append(_headers, unwanted);
        for (const auto& [name, value] : _request.Headers) {
            RefuseLineBreaks(name);
            RefuseLineBreaks(value);
            // With a colon and no value the library would leave the header out. Its form for an
            // empty header is a semicolon: "X-Note;" is sent as "X-Note:".
            Append(_headers, value.empty() ? name + ";" : name + ": " + value);
        }
        Set(CURLOPT_HTTPHEADER, _headers.get());
    }

    int Status() const {
        long status = 0;
        curl_easy_getinfo(_handle.get(), CURLINFO_RESPONSE_CODE, &status);
        return static_cast<int>(status);
    }

    // Gets each header line, also those of interim answers and of redirects that are followed.
    static std::size_t OnHeader(const char* data, std::size_t, std::size_t size, void* transfer) {
        HttpTransfer& self = *static_cast<HttpTransfer*>(transfer);
        // Trimming takes off the line end, so the blank line that closes a block of headers
        // becomes empty here.
        const std::string_view line = TrimView({data, size});
        HttpHeaders& headers = self._response.Headers;
        const auto colon = line.find(':');
        // A status line begins a new answer and drops the headers of the one before. After a
        // redirect that was followed, the response holds the headers of the last answer.
        if (line.starts_with("HTTP/")) {
            headers.clear();
        } else if (colon != std::string_view::npos) {
            // Split at the first colon, so a value may contain more of them: "Location: /a:b"
            // gives "Location" and "/a:b".
            headers.emplace_back(TrimView(line.substr(0, colon)), TrimView(line.substr(colon + 1)));
        } else if (line.empty() && self._request.HeadersOnly && self.IsFinalAnswer()) {
            // Returning less than size makes the library stop with an error. The flag lets
            // Complete tell this from a real failure.
            self._endedAfterHeaders = true;
            return 0;  // ends the transfer
        }
        return size;
    }
    // False for interim answers such as 100 and for a redirect that the library is about to
    // follow. A 304, or a 302 without a Location, is final, since nothing comes after it.
    bool IsFinalAnswer() const {
        const int status = Status();
        const bool isFollowed =
            _request.FollowRedirects && status >= 300 && status < 400 && _response.FindHeader("Location");
        return status >= 200 && !isFollowed;
    }

    static std::size_t OnBody(const char* data, std::size_t, std::size_t size, void* transfer) {
        HttpTransfer& self = *static_cast<HttpTransfer*>(transfer);
        // Checked before the bytes are added, so the body does not grow past the limit. With a
        // limit of 100 and 90 bytes held, 10 more are accepted, while 20 more would make 110 and
        // end the transfer.
        self._isTooLarge = self._response.Body.size() + size > self._request.LargestAnswer;
        if (self._isTooLarge) return 0;  // ends the transfer
        self._response.Body.append(data, size);
        return size;
    }

    HttpRequest _request;
    std::function<void(HttpResponse)> _completion;
    // Taken when the transfer is made, on the thread that calls Send, and compared in Report.
    int _round = MainThread::Round();
    HttpResponse _response;
    bool _endedAfterHeaders = false, _isTooLarge = false;
    // Starts with a zero, by which Complete sees whether the library has written a message of its
    // own.
    std::array<char, CURL_ERROR_SIZE> _errorText{};
    TextList _headers;
    EasyHandle _handle;  // last, because it refers to what is above
};

// The thread that drives all transfers.
class HttpWorker {
public:
    static HttpWorker& Instance() {
        static HttpWorker worker;
        return worker;
    }

    // May be called from any thread. The wake-up is not lost if the worker is not waiting yet: its
    // next poll then returns at once and Begin finds the transfer.
    void Start(std::unique_ptr<HttpTransfer> transfer) {
        {
            std::lock_guard lock(_mutex);
            _new.push_back(std::move(transfer));
        }
        curl_multi_wakeup(_multi);
    }

private:
    HttpWorker() {
        InitializeLibrary();
        _multi = curl_multi_init();
        if (!_multi) throw std::bad_alloc();
        // Started last, because Run uses _multi from its first turn.
        _thread = std::thread([this] { Run(); });
    }
    // At the end of the program. The open transfers still report, to a queue that nobody runs any more and
    // that is never freed: what their completions hold must not be destroyed this late.
    ~HttpWorker() {
        // The flag is set before the wake-up, so that the thread sees it when poll returns. After
        // the join nobody else touches _running and _new.
        _isEnding = true;
        curl_multi_wakeup(_multi);
        _thread.join();
        for (const auto& [handle, transfer] : _running) {
            curl_multi_remove_handle(_multi, handle);
            transfer->Fail(HttpOutcome::Unreachable, "The program has ended.");
        }
        for (const auto& transfer : _new) transfer->Fail(HttpOutcome::Unreachable, "The program has ended.");
        // The handles are freed before the multi handle that they belonged to, the order which the
        // library asks for.
        _running.clear();
        curl_multi_cleanup(_multi);
    }

    // New transfers join before the library works, and finished ones report before the thread
    // waits again, so neither has to sit through a poll.
    void Run() {
        while (!_isEnding) {
            Begin();
            int count = 0;
            curl_multi_perform(_multi, &count);
            EndFinished();
            // Ends early when there is something to do; the library knows when.
            constexpr int longestMilliseconds = 60000;
            curl_multi_poll(_multi, nullptr, 0, longestMilliseconds, nullptr);
        }
    }

    void Begin() {
        std::vector<std::unique_ptr<HttpTransfer>> transfers;
        {
            std::lock_guard lock(_mutex);
            // Takes the whole queue in one step. Preparing then happens without the mutex, and a
            // sender does not have to wait for it.
            transfers.swap(_new);
        }
        for (auto& transfer : transfers) {
            // An exception that left the thread's function would end the program. When Prepare
            // throws, the transfer has not been moved yet and can still report.
            try {
                const auto& cookies = transfer->Request().Cookies;
                CURL* handle = transfer->Prepare(cookies ? cookies->_store->Share : nullptr);
                curl_multi_add_handle(_multi, handle);
                _running[handle] = std::move(transfer);
            } catch (const std::exception& error) {
                transfer->Fail(HttpOutcome::Failed, error.what());
            }
        }
    }

    // The result is copied first, because removing the handle makes the message invalid. Complete
    // still asks the handle for the status, so the erase, which frees it, comes last.
    void EndFinished() {
        int left = 0;
        while (const CURLMsg* message = curl_multi_info_read(_multi, &left)) {
            if (message->msg != CURLMSG_DONE) continue;
            const CURLcode result = message->data.result;
            const auto found = _running.find(message->easy_handle);
            curl_multi_remove_handle(_multi, found->first);
            found->second->Complete(result);
            _running.erase(found);
        }
    }

    CURLM* _multi = nullptr;
    std::mutex _mutex;
    std::vector<std::unique_ptr<HttpTransfer>> _new;  // guarded by the mutex
    // Used by the worker's thread, and by the destructor after that thread has ended, so it needs
    // no lock. The key is the handle by which EndFinished finds the transfer.
    std::map<CURL*, std::unique_ptr<HttpTransfer>> _running;
    std::atomic<bool> _isEnding = false;
    std::thread _thread;
};

// Cookies may be made before the first request has started the worker, so the library is
// initialised here as well.
HttpCookies::HttpCookies() {
    InitializeLibrary();
    _store = std::make_unique<Store>();
}
HttpCookies::~HttpCookies() = default;

// Picks the cookies that fit the address and adds them to the text as "name=value". An address
// that cannot be parsed gives an empty text.
std::string HttpCookies::TextFor(const std::string& url) const {
    const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> address(curl_url(), &curl_url_cleanup);
    // A part that the address does not have leaves text at null and becomes an empty string.
    const auto part = [&](CURLUPart which) {
        char* text = nullptr;
        curl_url_get(address.get(), which, &text, 0);
        const std::string copy = text ? text : "";
        curl_free(text);
        return copy;
    };
    if (curl_url_set(address.get(), CURLUPART_URL, url.c_str(), 0) != CURLUE_OK) return {};
    const std::string host = part(CURLUPART_HOST);
    const std::string path = part(CURLUPART_PATH);
    const bool isSecure = part(CURLUPART_SCHEME) == "https";

    // Sends nothing: it is attached to the store just to read its cookies, which the library hands
    // out through an easy handle.
    const EasyHandle handle(curl_easy_init());
    curl_easy_setopt(handle.get(), CURLOPT_SHARE, _store->Share);
    curl_slist* first = nullptr;
    curl_easy_getinfo(handle.get(), CURLINFO_COOKIELIST, &first);
    const TextList cookies(first);

    std::string text;
    for (const curl_slist* cookie = first; cookie; cookie = cookie->next) {
        // domain, whether it holds for the hosts below, path, https only, expiry, name, value
        std::string_view fields[7];
        std::string_view rest = cookie->data;
        for (std::string_view& field : fields) {
            field = rest.substr(0, rest.find('\t'));
            // Takes off the field and its tab. The last field has no tab behind it, so the length
            // is limited: with "b" left, min(2, 1) removes 1. Fields missing from a line stay
            // empty.
            rest.remove_prefix(std::min(field.size() + 1, rest.size()));
        }
        std::string_view domain = fields[0];
        // The library puts this mark before the domain of cookies that are closed to scripts. It
        // is no part of the domain and would spoil the comparison.
        if (constexpr std::string_view prefix = "#HttpOnly_"; domain.starts_with(prefix)) {
            domain.remove_prefix(prefix.size());
        }
        // The added dot lets ".b.c" match the host "b.c" itself as well as "a.b.c", but not
        // "xb.c".
        const bool isForHost = fields[1] == "TRUE" ? ("." + host).ends_with(domain) : host == domain;
        // The slashes at the end make whole folders match: "/a" fits "/a" and "/a/b", but not
        // "/ab".
        const bool isForPath = fields[2] == "/" || (path + "/").starts_with(std::string(fields[2]) + "/");
        if (!isForHost || !isForPath || (fields[3] == "TRUE" && !isSecure)) continue;
        AddToList(text, fmt::format("{}={}", fields[5], fields[6]), ";");
    }
    return text;
}

// The task gets its result when the completion runs on the main thread. If Report's check of the
// round drops the completion, no result is set from here.
Task<HttpResponse> Http::SendAsync(HttpRequest request) {
    const TaskSource<HttpResponse> source;
    Send(std::move(request), [source](HttpResponse response) { source.TrySetResult(std::move(response)); });
    return source.Task();
}

void Http::Send(HttpRequest request, std::function<void(HttpResponse)> completion) {
    // Counted before the start, since the worker may have reported, and counted down, before Start
    // returns.
    ++underWay;
    HttpWorker::Instance().Start(std::make_unique<HttpTransfer>(std::move(request), std::move(completion)));
}

bool Http::IsBusy() { return underWay > 0; }

void LogFailure(std::string_view message, const std::exception& caught) {
    const std::string text = fmt::format("{} {}", message, caught.what());
    // On a pointer the cast gives null instead of throwing, so the kind of exception chooses the
    // level: a missing answer is a warning, the rest are errors.
    dynamic_cast<const NoAnswerError*>(&caught) ? Log::Warning(text) : Log::Error(text);
}

// The status is not looked at: a 404 passes, because the server has answered.
void HttpResponse::RequireAnswer() const {
    if (IsLost()) throw NoAnswerError(ErrorText);
    if (Outcome != HttpOutcome::Answered) throw Error(ErrorText);
}

// Ignores case and returns the first of several headers with the same name. The pointer leads into
// Headers and holds until that list changes or goes.
const std::string* HttpResponse::FindHeader(std::string_view name) const {
    const auto found = std::ranges::find_if(
        Headers, [&](const auto& header) { return EqualIgnoringCase(header.first, name); });
    return found == Headers.end() ? nullptr : &found->second;
}

// The library measures a text of length 0 by itself, and runs on to the next zero.
std::string EscapeForUrl(std::string_view text) {
    if (text.empty()) return {};
    const LibraryText escaped(curl_easy_escape(nullptr, text.data(), int(text.size())));
    return escaped.get();
}

std::string UnescapeFromUrl(std::string_view text) {
    if (text.empty()) return {};
    int size = 0;
    // The size comes back separately because the decoded text may contain a zero: "a%00b" gives
    // three characters, which a plain C string would cut after the first.
    const LibraryText plain(curl_easy_unescape(nullptr, text.data(), int(text.size()), &size));
    return {plain.get(), std::size_t(size)};
}

std::string HttpStatusName(int status) {
    static constexpr std::pair<int, const char*> names[] = {
        {200, "OK"},
        {201, "Created"},
        {202, "Accepted"},
        {203, "NonAuthoritativeInformation"},
        {204, "NoContent"},
        {205, "ResetContent"},
        {206, "PartialContent"},
        {300, "MultipleChoices"},
        {301, "MovedPermanently"},
        {302, "Found"},
        {303, "SeeOther"},
        {304, "NotModified"},
        {307, "TemporaryRedirect"},
        {308, "PermanentRedirect"},
        {400, "BadRequest"},
        {401, "Unauthorized"},
        {402, "PaymentRequired"},
        {403, "Forbidden"},
        {404, "NotFound"},
        {405, "MethodNotAllowed"},
        {406, "NotAcceptable"},
        {407, "ProxyAuthenticationRequired"},
        {408, "RequestTimeout"},
        {409, "Conflict"},
        {410, "Gone"},
        {411, "LengthRequired"},
        {412, "PreconditionFailed"},
        {413, "RequestEntityTooLarge"},
        {414, "RequestUriTooLong"},
        {415, "UnsupportedMediaType"},
        {421, "MisdirectedRequest"},
        {422, "UnprocessableEntity"},
        {426, "UpgradeRequired"},
        {428, "PreconditionRequired"},
        {429, "TooManyRequests"},
        {431, "RequestHeaderFieldsTooLarge"},
        {451, "UnavailableForLegalReasons"},
        {500, "InternalServerError"},
        {501, "NotImplemented"},
        {502, "BadGateway"},
        {503, "ServiceUnavailable"},
        {504, "GatewayTimeout"},
        {505, "HttpVersionNotSupported"},
        {511, "NetworkAuthenticationRequired"},
    };
    for (const auto& [number, name] : names) {
        if (number == status) return name;
    }
    // A number that the table lacks stands for itself: 418 gives "418".
    return std::to_string(status);
}

}  // namespace ombrik
