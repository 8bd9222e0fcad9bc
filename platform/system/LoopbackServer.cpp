/*
 * Serves HTTP/1.1 on the loopback address. One thread accepts connections and starts a detached
 * thread for each; that one reads a request, calls the handler and sends what it gives, so the
 * handler may run several times at once. The mutex guards the set of open connections, by which
 * the destructor finds those still being served. It waits until they are gone, because their
 * threads use this object to the last.
 */
#include "platform/system/LoopbackServer.h"

#include <arpa/inet.h>
#include <fmt/format.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <charconv>
#include <sstream>
#include <system_error>

#include "platform/core/Error.h"
#include "platform/data/TextCase.h"

namespace ombrik {
namespace {

// In bytes, 65,536 and 67,108,864: they bound what Serve gathers before it gives up on a request.
constexpr std::size_t LargestHead = 64 << 10, LargestBody = 64 << 20;

// None when the head names a length that is none, or too much.
std::optional<std::size_t> BodySize(const LoopbackServer::Request& request) {
    // The first such header decides. Without one the size is 0, and Serve waits for no body.
    for (const auto& [name, value] : request.Headers()) {
        if (!EqualIgnoringCase(name, "Content-Length")) continue;
        std::size_t size = 0;
        const auto [end, error] = std::from_chars(value.data(), value.data() + value.size(), size);
        // "12" gives 12. "12x" stops at the x, before the end of the value, and so gives none, as
        // a number too large for the type does.
        if (error != std::errc() || end != value.data() + value.size() || size > LargestBody)
            return std::nullopt;
        return size;
    }
    return 0;
}

void Send(int connection, std::string_view text) {
    while (!text.empty()) {
        // One call may take only a part, so the loop offers the rest again. MSG_NOSIGNAL makes a
        // client that has gone a failed call instead of a SIGPIPE, which would end the program.
        const ssize_t sent = send(connection, text.data(), text.size(), MSG_NOSIGNAL);
        if (sent <= 0) return;
        text.remove_prefix(sent);
    }
}

}  // namespace

std::string LoopbackServer::Request::Target() const {
    // In "GET /a?b=1 HTTP/1.1" the start is 4 and the next space stands at 10, which leaves the
    // six characters "/a?b=1".
    const auto start = Head.find(' ') + 1;
    return Head.substr(start, Head.find(' ', start) - start);
}

std::vector<std::pair<std::string, std::string>> LoopbackServer::Request::Headers() const {
    std::vector<std::pair<std::string, std::string>> headers;
    std::istringstream lines(Head);
    std::string line;
    std::getline(lines, line);  // the request itself
    while (std::getline(lines, line)) {
        const auto colon = line.find(':');
        // The empty line that ends the head has no colon and drops out here.
        if (colon == line.npos) continue;
        // With nothing after the colon the search gives npos, and substr would throw for a start
        // beyond the end of the line.
        const auto value = std::min(line.find_first_not_of(" \t", colon + 1), line.size());
        headers.emplace_back(line.substr(0, colon),
                             line.substr(value, line.find_last_not_of(" \t\r") + 1 - value));
    }
    return headers;
}

LoopbackServer::LoopbackServer(Handler handler, int port)
    : _handler(std::move(handler)), _listener(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)) {
    const int yes = 1;
    setsockopt(_listener, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof(yes));
    if (port < 0 || port > 65535) throw Error(fmt::format("There is no port {}.", port));
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    address.sin_port = htons(port);
    socklen_t size = sizeof(address);
    if (bind(_listener, reinterpret_cast<sockaddr*>(&address), size) != 0 || listen(_listener, 64) != 0 ||
        getsockname(_listener, reinterpret_cast<sockaddr*>(&address), &size) != 0) {
        // Taken before close, which may set errno itself.
        const std::string reason = std::generic_category().message(errno);
        close(_listener);
        throw Error(fmt::format("Nothing can be served at port {}: {}.", port, reason));
    }
    // For port 0 the system has picked one, and getsockname has put it into the address.
    _port = ntohs(address.sin_port);
    _acceptor = std::thread([this] { Accept(); });
}

LoopbackServer::~LoopbackServer() {
    // The order matters: shutting the listener makes accept4 fail with EINVAL, and once the
    // acceptor is joined no connection can be added. Shutting the others then wakes the threads
    // that wait in recv. A handler that is running has to return first, so the server must not be
    // destroyed from inside one.
    shutdown(_listener, SHUT_RDWR);
    _acceptor.join();
    close(_listener);
    std::unique_lock lock(_mutex);
    for (const int connection : _connections) shutdown(connection, SHUT_RDWR);
    _ended.wait(lock, [this] { return _connections.empty(); });
}

std::string LoopbackServer::Url(const std::string& target) const {
    return fmt::format("http://127.0.0.1:{}{}", _port, target);
}

std::string LoopbackServer::Answer(const std::string& status, const std::string& body,
                                   const std::string& headers) {
    // `headers` stands directly before the next header, so each of its lines must bring its own
    // "\r\n".
    return fmt::format("HTTP/1.1 {}\r\n{}Content-Length: {}\r\nConnection: close\r\n\r\n{}", status, headers,
                       body.size(), body);
}

void LoopbackServer::Accept() {
    while (true) {
        const int connection = accept4(_listener, nullptr, nullptr, SOCK_CLOEXEC);
        if (connection < 0 && errno == EINVAL) return;  // it is shut
        if (connection < 0) continue;
        const std::lock_guard lock(_mutex);
        _connections.insert(connection);
        std::thread([this, connection] {
            Serve(connection);
            const std::lock_guard ending(_mutex);
            // Erased and closed under one lock: the system may give the number to a new connection
            // as soon as it is closed, and the set must not hold it for the old one then.
            _connections.erase(connection);
            close(connection);
            _ended.notify_all();
        }).detach();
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
    while ((end = text.find("\r\n\r\n")) == std::string::npos) {
        // A head that is too long or breaks off ends the connection without an answer.
        if (text.size() > LargestHead || !receive()) return;
    }
    Request request{.Head = text.substr(0, end + 4)};
    const std::optional<std::size_t> bodySize = BodySize(request);
    if (!bodySize) return Send(connection, Answer("413 Too large", ""));
    text.erase(0, end + 4);
    // The first part of the body may have come along with the head, so only what is lacking is
    // read.
    while (text.size() < *bodySize) {
        if (!receive()) return;
    }
    request.Body = std::move(text);

    // Without an answer this thread stays in recv until the client or the destructor ends the
    // connection.
    if (const auto answer = _handler(request)) {
        Send(connection, *answer);
        shutdown(connection, SHUT_WR);
    } else {
        while (receive()) text.clear();
    }
}

}  // namespace ombrik
