#pragma once

#include <string>

#include "platform/data/Enumeration.h"

namespace ombrik {

DESCRIBED_ENUM(TextType, Plain, Localized)

// A text in a lesson: either the text itself, or its key.
struct TutorialText {
    static std::string Resolve(TextType type, const std::string& text);
};

}  // namespace ombrik
