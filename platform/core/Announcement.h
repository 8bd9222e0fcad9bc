#pragma once

#include "platform/core/Event.h"

namespace ombrik {

// An event of whoever goes on in any case: a handler that fails is named in the log, and neither the next one nor the
// raiser hears of it. For all that has to be counted and paid whether or not somebody can show it.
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
                Log::Exception(std::current_exception(), handler->Owner ? handler->Owner->Name() : "a listener");
            }
        }
    }
};

}  // namespace ombrik
