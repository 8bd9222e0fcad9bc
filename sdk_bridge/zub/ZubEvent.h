#pragma once

#include <functional>
#include <memory>
#include <mutex>
#include <vector>

namespace ombrik {

// An event of the ad network. Handlers can be added and removed on any thread; they are called without holding the lock.
template <class... Args>
class ZubEvent {
public:
    using Handler = std::function<void(Args...)>;
    using Handlers = std::vector<std::weak_ptr<const Handler>>;

    // The handler is removed when the returned pointer is released.
    [[nodiscard]] std::shared_ptr<const Handler> Add(Handler handler) {
        auto added = std::make_shared<const Handler>(std::move(handler));
        const std::lock_guard lock(_mutex);
        _handlers.push_back(added);
        return added;
    }

    // The present handlers. Each may have been removed by the time it is called.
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
