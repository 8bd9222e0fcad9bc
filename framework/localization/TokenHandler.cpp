/*
 * Changes a set of tokens and reports each attempt through one place, which calls back, logs and
 * returns the result.
 */
#include "framework/localization/TokenHandler.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include "platform/core/Log.h"

namespace ombrik {

bool TokenHandler::DisableWithToken(const std::string& token) {
    // The empty token stops before Report, so nobody is called. A token that is already held
    // counts once: the second attempt reports false, and a single release removes it.
    return !token.empty() && Report(_tokens.insert(token).second);
}

bool TokenHandler::EnableWithToken(const std::string& token) {
    return !token.empty() && Report(_tokens.erase(token) > 0);
}

bool TokenHandler::Report(bool changed) const {
    if (OnStateChanged) OnStateChanged(changed);
    if (EnableLogging) LogActiveTokens();
    return changed;
}

void TokenHandler::LogActiveTokens() const {
    Log::Information(_tokens.empty() ? "No tokens."
                                     : fmt::format("[{}] tokens: {}", _name, fmt::join(_tokens, "\n")));
}

}  // namespace ombrik
