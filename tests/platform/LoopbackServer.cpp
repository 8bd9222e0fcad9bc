/*
 * Accepts connections on one thread and serves each on another, which reads a whole request, asks
 * the handler and sends its answer. The vectors of connections and threads are filled by the
 * accepting thread alone, and the destructor reads them after joining it.
 */
#include "tests/platform/LoopbackServer.h"

#include <arpa/inet.h>
#include <fmt/format.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cstdlib>
#include <system_error>

namespace ombrik {

// For "GET /a?b HTTP/1.1" this is the text between the first two spaces, "/a?b".
std::string LoopbackServer::Request::Target() const {
    const auto start = Head.find(' ') + 1;
    return Head.substr(start, Head.find(' ', start) - start);
}

LoopbackServer::LoopbackServer(Handler handler)
    : _handler(std::move(handler)), _listener(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)) {
    // The port stays 0, so the system picks a free one, which getsockname then reads back.
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof(address);
    if (bind(_listener, reinterpret_cast<sockaddr*>(&address), size) != 0 || listen(_listener, 64) != 0 ||
        getsockname(_listener, reinterpret_cast<sockaddr*>(&address), &size) != 0) {
        throw std::system_error(errno, std::generic_category(), "loopback server");
    }
    _port = ntohs(address.sin_port);
    _acceptor = std::thread([this] { Accept(); });
}

LoopbackServer::~LoopbackServer() {
    // Wakes the blocked accept4 with an error, which ends Accept.
    shutdown(_listener, SHUT_RDWR);
    _acceptor.join();
    // Wakes threads that still wait in recv. The descriptors are closed after the joins, so no
    // thread can use a number that was given out again.
    for (const int connection : _connections) shutdown(connection, SHUT_RDWR);
    for (std::thread& thread : _threads) thread.join();
    for (const int connection : _connections) close(connection);
    close(_listener);
}

std::string LoopbackServer::Url(const std::string& target) const {
    return fmt::format("http://127.0.0.1:{}{}", _port, target);
}

std::string LoopbackServer::Answer(const std::string& status, const std::string& body,
                                   const std::string& headers) {
    return fmt::format("HTTP/1.1 {}\r\n{}Content-Length: {}\r\nConnection: close\r\n\r\n{}", status, headers,
                       body.size(), body);
}

void LoopbackServer::Accept() {
    while (true) {
        const int connection = accept4(_listener, nullptr, nullptr, SOCK_CLOEXEC);
        if (connection < 0) return;
        _connections.push_back(connection);
        _threads.emplace_back([this, connection] { Serve(connection); });
    }
}

void LoopbackServer::Serve(int connection) {
    std::string text;
    char buffer[4096];
    const auto receive = [&] {
        const ssize_t count = recv(connection, buffer, sizeof(buffer), 0);
        if (count > 0) text.append(buffer, count);
        return count > 0;
    };

    std::size_t end;
    // The blank line after the headers may arrive split over two reads, so the whole text is
    // searched each time.
    while ((end = text.find("\r\n\r\n")) == std::string::npos) {
        if (!receive()) return;
    }
    Request request{.Head = text.substr(0, end + 4)};
    const std::string lengthName = "Content-Length: ";
    const auto length = request.Head.find(lengthName);
    const std::size_t bodySize =
        length == std::string::npos ? 0 : std::atoi(request.Head.c_str() + length + lengthName.size());
    while (text.size() < end + 4 + bodySize) {
        if (!receive()) return;
    }
    request.Body = text.substr(end + 4);

    if (const auto answer = _handler(request)) {
        send(connection, answer->data(), answer->size(), MSG_NOSIGNAL);
        // Tells the client that the answer is complete; the descriptor itself stays open until the
        // destructor.
        shutdown(connection, SHUT_WR);
    } else {
        while (receive()) {
        }
    }
}

}  // namespace ombrik
