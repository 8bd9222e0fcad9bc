/*
 * Lets a LocalGameServer answer real HTTP requests: the returned handler parses the raw head into
 * an HttpRequest and sends the response's status and body back.
 */
#include "tests/server_client/ServerTesting.h"

#include <fmt/format.h>

#include <sstream>

namespace ombrik {

LoopbackServer::Handler PassTo(LocalGameServer& server) {
    return [&server](const LoopbackServer::Request& received) {
        HttpRequest request{.Url = "http://loopback" + received.Target()};
        if (!received.Body.empty()) request.Body = received.Body;
        std::istringstream head(received.Head);
        head >> request.Method;
        // The first pass reads what the method left of the request line. The 3 characters cut are
        // ": " and the final "\r": of "A: b\r", "b" remains.
        for (std::string line; std::getline(head, line);) {
            const auto colon = line.find(": ");
            if (colon != line.npos)
                request.Headers.emplace_back(line.substr(0, colon),
                                             line.substr(colon + 2, line.size() - colon - 3));
        }
        const HttpResponse response = server.Handle(request);
        return LoopbackServer::Answer(fmt::format("{} Status", response.Status), response.Body);
    };
}

}  // namespace ombrik
