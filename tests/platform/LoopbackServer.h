#pragma once

#include <functional>
#include <optional>
#include <string>
#include <thread>
#include <vector>

namespace ombrik {

// A small HTTP server on this machine for tests. Each connection carries one request; the handler runs on a
// thread of its own and gives the whole answer as text.
class LoopbackServer {
public:
    struct Request {
        std::string Head;  // request line and headers, as they came
        std::string Body;

        std::string Target() const;  // path and query
    };
    // No answer leaves the client waiting until the server goes.
    using Handler = std::function<std::optional<std::string>(const Request&)>;

    explicit LoopbackServer(Handler handler);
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
    std::vector<int> _connections;
    std::vector<std::thread> _threads;
    std::thread _acceptor;
};

}  // namespace ombrik
