#pragma once

#include <string>

namespace ombrik {

// What the player does on the gear board, which others lock for a while.
class IBoardInput {
public:
    virtual ~IBoardInput() = default;
    // Each tells whether something changed.
    virtual bool BlockInput(const std::string& token) = 0;
    virtual bool UnblockInput(const std::string& token) = 0;
};

}  // namespace ombrik
