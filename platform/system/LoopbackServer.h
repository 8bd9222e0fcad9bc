#pragma once

#include <condition_variable>
#include <functional>
#include <mutex>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <thread>
#include <utility>
#include <vector>

namespace ombrik {

// A small HTTP server for other programs on this machine and for tests. Each connection carries one request;
// the handler runs on a thread of its own and gives the whole answer as text.
class LoopbackServer {
public:
    struct Request {
        std::string Head;  // request line and headers, as they came
        std::string Body;

        std::string Method() const { return Head.substr(0, Head.find(' ')); }
        std::string Target() const;  // path and query
        std::vector<std::pair<std::string, std::string>> Headers() const;
    };
    // No answer leaves the client waiting until the server goes.
    using Handler = std::function<std::optional<std::string>(const Request&)>;

    // Port 0 is any free one. Raises an Error when the port is taken.
    explicit LoopbackServer(Handler handler, int port = 0);
    ~LoopbackServer();
    LoopbackServer(const LoopbackServer&) = delete;
    LoopbackServer& operator=(const LoopbackServer&) = delete;

    std::string Url(const std::string& target = "/") const;
    int Port() const { return _port; }

    // An answer with its length; `headers` are whole lines.
    static std::string Answer(const std::string& status, const std::string& body,
                              const std::string& headers = {});

private:
    void Accept();
    void Serve(int connection);

    Handler _handler;
    int _listener;
    int _port;
    std::mutex _mutex;
    std::condition_variable _ended;
    std::set<int> _connections;  // each has a thread
    std::thread _acceptor;
};

}  // namespace ombrik
