#pragma once

#include "platform/core/Event.h"

namespace ombrik {

// An event whose raiser isn't disturbed by its listeners: if a handler fails, that is logged, and the next handlers
// run all the same. Use it where things have to be counted and paid whether or not somebody can show them.
template <class... Args>
class Announcement : public Event<Args...> {
public:
    void Raise(Args... args) const {
        const auto handlers = this->Handlers();
        if (!handlers) return;
        for (const auto& handler : *handlers) {
            try {
                if (handler->IsActive()) handler->Call(args...);
            } catch (...) {
                Log::Exception(std::current_exception(),
                               handler->Owner ? handler->Owner->Name() : "a listener");
            }
        }
    }
};

}  // namespace ombrik
