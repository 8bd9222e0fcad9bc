#pragma once

#include <functional>
#include <set>
#include <string>

namespace ombrik {

// Input is blocked by named tokens: it is free again only when everybody who blocked it has released it, so
// blockers that know nothing of each other never undo each other's block.
class TokenHandler {
public:
    explicit TokenHandler(std::string name) : _name(std::move(name)) {}

    bool IsTokenFree() const { return _tokens.empty(); }
    // Both return whether something changed. An empty token is refused.
    bool DisableWithToken(const std::string& token);
    bool EnableWithToken(const std::string& token);

    // Called after each attempt with what it returns.
    std::function<void(bool changed)> OnStateChanged;
    bool EnableLogging = false;
    void LogActiveTokens() const;

private:
    bool Report(bool changed) const;

    std::set<std::string> _tokens;
    std::string _name;
};

}  // namespace ombrik
