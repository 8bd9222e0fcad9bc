#pragma once

#include <string>

#include "platform/data/Json.h"

namespace ombrik {

// A mistake in a file of content. The message begins with the name of that file: those that refer to it add nothing.
class ContentError : public JsonError {
public:
    using JsonError::JsonError;
};

// Reads a file below `assets/` that is written by hand: with comments, and an error where an object has two members with one
// name, since the first of them would be lost.
Json ReadContentFile(const std::string& file);

}  // namespace ombrik
