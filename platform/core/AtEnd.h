#pragma once

#include <utility>

namespace ombrik {

// Calls a function at the end of its block, however that is left: also by an error, or with a routine that is ended.
//
//     shop->SetFightButtonVisible(false);
//     const AtEnd show([shop] { shop->SetFightButtonVisible(true); });
//
template <class Function>
class AtEnd {
public:
    explicit AtEnd(Function function) : _function(std::move(function)) {}
    ~AtEnd() { _function(); }
    AtEnd(const AtEnd&) = delete;
    AtEnd& operator=(const AtEnd&) = delete;

private:
    Function _function;
};

}  // namespace ombrik
