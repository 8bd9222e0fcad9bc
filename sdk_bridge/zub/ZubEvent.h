#pragma once

#include <functional>
#include <memory>
#include <mutex>
#include <vector>

namespace ombrik {

// An event of the ad network. Handlers come and go on any thread, and run outside of the lock.
template <class... Args>
class ZubEvent {
public:
    using Handler = std::function<void(Args...)>;
    using Handlers = std::vector<std::weak_ptr<const Handler>>;

    // The handler stays for as long as somebody holds what is returned.
    [[nodiscard]] std::shared_ptr<const Handler> Add(Handler handler) {
        auto added = std::make_shared<const Handler>(std::move(handler));
        const std::lock_guard lock(_mutex);
        _handlers.push_back(added);
        return added;
    }

    // Those that are there now; each may have gone by the time of its call.
    Handlers Current() {
        const std::lock_guard lock(_mutex);
        std::erase_if(_handlers, [](const auto& handler) { return handler.expired(); });
        return _handlers;
    }

private:
    std::mutex _mutex;
    Handlers _handlers;
};

}  // namespace ombrik
