/*
 * Runs Http against a LoopbackServer in the same process and checks both directions: the bytes
 * that a request turns into, and the HttpResponse that an answer or a failure turns into. Answers
 * reach the caller through the MainThread queue, so a test has to run that queue while it waits;
 * SendAll does this for a list of requests and Send for a single one. The server's handler returns
 * the raw answer, or nothing to leave the client waiting. What a handler records is complete once
 * Send returns, as the answer leaves after the handler is done.
 */
#include "platform/system/Http.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

#include <condition_variable>

#include "platform/system/LoopbackServer.h"
#include "platform/system/MainThread.h"

namespace ombrik {
namespace {

using testing::HasSubstr;
using testing::Not;

// Runs the main thread's queue until all requests are answered.
std::vector<HttpResponse> SendAll(const std::vector<HttpRequest>& requests) {
    std::vector<Task<HttpResponse>> tasks;
    // Starts the whole list before waiting for the first answer, so the requests can overlap.
    for (const HttpRequest& request : requests) tasks.push_back(Http::SendAsync(request));
    std::vector<HttpResponse> responses;
    // Goes through the tasks in the order of the requests, whichever ends first. Running the queue
    // for one task may finish later ones too, and their loops then end at once.
    for (const auto& task : tasks) {
        while (!task.IsDone() && MainThread::WaitForPending(std::chrono::seconds(20)))
            MainThread::RunPending();
        responses.push_back(task.Result());
    }
    return responses;
}

HttpResponse Send(const HttpRequest& request) { return SendAll({request}).front(); }

TEST(HttpTest, SendsExactlyWhatTheRequestSays) {
    std::string received;
    LoopbackServer server([&](const LoopbackServer::Request& request) {
        received = request.Head + request.Body;
        return LoopbackServer::Answer("200 OK", "");
    });
    const std::string host = fmt::format("Host: 127.0.0.1:{}\r\n", server.Port());
    // Dot segments, a double slash, escapes in either case and empty parameters are things a
    // library might tidy up; here they must arrive as written.
    const std::string target = "/a/../b//%2f%7E?x=%2f&&y=&";

    struct Case {
        HttpRequest Request;
        std::string Expected;
    };
    // The whole text is compared, so a header that the library adds by itself would fail the test.
    // Headers keep their given order, and one with an empty value is still sent. A POST without a
    // body says Content-Length: 0, while GET and DELETE say nothing about a length.
    const Case cases[] = {
        {{.Method = "PUT", .Headers = {{"Z-First", "1"}, {"A-Second", "2"}, {"Empty", ""}}, .Body = "a\nb"},
         "PUT " + target + " HTTP/1.1\r\n" + host +
             "Z-First: 1\r\nA-Second: 2\r\nEmpty:\r\nContent-Length: 3\r\n\r\na\nb"},
        {{.Method = "POST", .Headers = {{"Content-Type", "application/json"}}, .Body = "{}"},
         "POST " + target + " HTTP/1.1\r\n" + host +
             "Content-Type: application/json\r\nContent-Length: 2\r\n\r\n{}"},
        {{.Method = "POST"}, "POST " + target + " HTTP/1.1\r\n" + host + "Content-Length: 0\r\n\r\n"},
        {{.Method = "DELETE"}, "DELETE " + target + " HTTP/1.1\r\n" + host + "\r\n"},
        {{}, "GET " + target + " HTTP/1.1\r\n" + host + "\r\n"},
    };
    // Works on a copy, because the address depends on the server's port and is filled in here.
    for (Case test : cases) {
        test.Request.Url = server.Url(target);
        EXPECT_TRUE(Send(test.Request).IsSuccess());
        EXPECT_EQ(received, test.Expected);
    }
    // For bodies above a kilobyte the HTTP library would ask the server first, with "Expect: 100-continue".
    const HttpRequest large{.Method = "POST", .Url = server.Url(), .Body = std::string(3'000'000, 'x')};
    EXPECT_TRUE(Send(large).IsSuccess());
    // Searches only the beginning, so that a failure doesn't print three megabytes.
    EXPECT_THAT(received.substr(0, 200), Not(HasSubstr("Expect")));
    // The 4 is the length of the empty line that ends the headers; the rest must be the complete
    // body.
    EXPECT_EQ(received.size(), received.find("\r\n\r\n") + 4 + 3'000'000);
}

TEST(HttpTest, AnswersFromBeforeAResetConcernNobody) {
    LoopbackServer server([](const auto&) { return LoopbackServer::Answer("200 OK", ""); });
    bool isHeard = false;
    Http::Send({.Url = server.Url()}, [&](const HttpResponse&) { isHeard = true; });
    // The answer may reach the queue before or after it is cleared; the callback must stay silent
    // in both cases.
    MainThread::Clear();
    if (MainThread::WaitForPending(std::chrono::seconds(20))) MainThread::RunPending();
    EXPECT_FALSE(isHeard);
}

TEST(HttpTest, TellsStatusesTimeOutsAndBrokenConnectionsApart) {
    // The return type is spelled out because the branches return a string, a literal and nothing,
    // from which none could be deduced.
    LoopbackServer server([&](const LoopbackServer::Request& request) -> std::optional<std::string> {
        if (request.Target() == "/missing")
            return LoopbackServer::Answer("404 Not Found", "no", "X-Name: a: b\r\n");
        if (request.Target() == "/moved")
            return LoopbackServer::Answer("302 Found", "", "Location: /missing\r\n");
        if (request.Target().starts_with("/long"))
            return LoopbackServer::Answer("200 OK", std::string(3'000'000, 'x'));
        // Promises 100 bytes and sends 4, as if the connection broke midway.
        if (request.Target() == "/cut") return "HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nhalf";
        return std::nullopt;
    });
    std::string refusing;
    {
        // The server ends with this block, so its address remains but nobody listens there any
        // more.
        const LoopbackServer gone([](const auto&) { return std::nullopt; });
        refusing = gone.Url();
    }

    const HttpResponse missing = Send({.Url = server.Url("/missing")});
    EXPECT_EQ(missing.Outcome, HttpOutcome::Answered);
    EXPECT_EQ(missing.Status, 404);
    EXPECT_EQ(missing.Body, "no");
    // The name comes without the space that the server sent, so it isn't a copy of the status
    // line.
    EXPECT_EQ(missing.ErrorText, "HTTP 404 NotFound");
    // Names are found regardless of case, and only the first colon separates name and value. The
    // assertion stops the test before the next line would follow a null pointer.
    ASSERT_NE(missing.FindHeader("x-name"), nullptr);
    EXPECT_EQ(*missing.FindHeader("x-name"), "a: b");
    // A redirect is an answer like others unless the request asks to follow it.
    EXPECT_EQ(Send({.Url = server.Url("/moved")}).Status, 302);
    EXPECT_EQ(Send({.Url = server.Url("/moved"), .FollowRedirects = true}).Body, "no");

    struct Case {
        HttpRequest Request;
        HttpOutcome Expected;
    };
    // Failed covers what isn't down to the connection: too long an answer, another scheme than
    // HTTP, an address that can't be read, and a header value whose line break would start a
    // header of its own.
    const Case cases[] = {
        {{.Url = server.Url("/hangs"), .TimeoutMilliseconds = 50}, HttpOutcome::TimedOut},
        {{.Url = server.Url("/cut")}, HttpOutcome::Unreachable},
        {{.Url = refusing}, HttpOutcome::Unreachable},
        {{.Url = server.Url("/long")}, HttpOutcome::Failed},
        {{.Url = "file:///etc/hostname"}, HttpOutcome::Failed},
        {{.Url = "no address"}, HttpOutcome::Failed},
        {{.Url = server.Url("/missing"), .Headers = {{"Name", "a\r\nInjected: b"}}}, HttpOutcome::Failed},
    };
    for (const Case& test : cases) {
        const HttpResponse response = Send(test.Request);
        EXPECT_EQ(response.Outcome, test.Expected) << test.Request.Url;
        // "/cut" did deliver a status of 200 and half a body; neither may be passed on, or callers
        // could take the answer for a complete one.
        EXPECT_EQ(response.Status, 0);
        EXPECT_EQ(response.Body, "");
        EXPECT_NE(response.ErrorText, "");
    }
    // The query is left out of the message, since it can carry a token.
    EXPECT_THAT(Send({.Url = server.Url("/long?token=secret")}).ErrorText,
                testing::EndsWith("/long answers with more than 1000000 bytes."));
    EXPECT_TRUE(Send({.Url = server.Url("/long"), .LargestAnswer = 4'000'000}).IsSuccess());
}

TEST(HttpTest, ManyRequestsRunAtOnce) {
    constexpr int count = 20;
    std::mutex mutex;
    std::condition_variable allThere;
    int arrived = 0;
    LoopbackServer server([&](const LoopbackServer::Request& request) {
        // Each handler holds its answer back until the last request has arrived; waiting releases
        // the mutex, so the others can count themselves. If requests ran one after another, the
        // first would give up after 10 seconds and answer 500, well within the 20 seconds that
        // SendAll waits.
        std::unique_lock lock(mutex);
        if (++arrived == count) allThere.notify_all();
        const bool atOnce =
            allThere.wait_for(lock, std::chrono::seconds(10), [&] { return arrived == count; });
        return LoopbackServer::Answer(atOnce ? "200 OK" : "500 Alone", request.Target());
    });
    std::vector<HttpRequest> requests;
    for (int index = 0; index < count; ++index)
        requests.push_back({.Url = server.Url(fmt::format("/{}", index))});
    const std::vector<HttpResponse> responses = SendAll(requests);
    for (int index = 0; index < count; ++index) {
        EXPECT_EQ(responses[index].Status, 200);
        // The target comes back as the body, which shows that answers aren't mixed up between
        // requests.
        EXPECT_EQ(responses[index].Body, fmt::format("/{}", index));
    }
}

TEST(HttpTest, EndsAfterTheHeadersWhenOnlyTheyAreWanted) {
    LoopbackServer server([](const LoopbackServer::Request& request) -> std::string {
        if (request.Target() == "/moved")
            return LoopbackServer::Answer("301 Moved", "", "Location: /time\r\n");
        return "HTTP/1.1 200 OK\r\nDate: today\r\nContent-Length: 100\r\n\r\n";  // the body never comes
    });
    // Stopping at the first headers isn't enough for "/moved": those of the redirect must be
    // passed over, and the 200 that follows counts.
    for (const char* target : {"/time", "/moved"}) {
        const HttpResponse response =
            Send({.Url = server.Url(target), .FollowRedirects = true, .HeadersOnly = true});
        EXPECT_EQ(response.Status, 200);
        EXPECT_THAT(response.Headers, testing::Contains(testing::Pair("Date", "today")));
    }
}

TEST(HttpTest, CookiesGoBackToTheirHostFromTheirOwnStoreOnly) {
    std::string received;
    LoopbackServer server([&](const LoopbackServer::Request& request) {
        received = request.Head;
        return LoopbackServer::Answer("200 OK", "",
                                      "Set-Cookie: a=1; HttpOnly\r\nSet-Cookie: b=2; Path=/\r\n");
    });
    const auto cookies = std::make_shared<HttpCookies>();
    EXPECT_EQ(cookies->TextFor(server.Url()), "");
    Send({.Url = server.Url(), .Cookies = cookies});
    EXPECT_THAT(received, Not(HasSubstr("Cookie")));
    // Only names and values remain; attributes such as HttpOnly and Path aren't part of the text.
    EXPECT_EQ(cookies->TextFor(server.Url()), "a=1;b=2");
    EXPECT_EQ(cookies->TextFor("http://other.example/"), "");

    Send({.Url = server.Url(), .Cookies = cookies});
    EXPECT_THAT(received, AllOf(HasSubstr("Cookie: "), HasSubstr("a=1"), HasSubstr("b=2")));
    // The server has set its cookies several times by now, so anything shared between stores would
    // show here, and in the request without a store below.
    Send({.Url = server.Url(), .Cookies = std::make_shared<HttpCookies>()});
    EXPECT_THAT(received, Not(HasSubstr("Cookie")));
    Send({.Url = server.Url()});
    EXPECT_THAT(received, Not(HasSubstr("Cookie")));
}

}  // namespace
}  // namespace ombrik
