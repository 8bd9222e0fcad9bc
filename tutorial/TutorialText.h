#pragma once

#include <string>

#include "platform/data/Enumeration.h"

namespace ombrik {

DESCRIBED_ENUM(TextType, Plain, Localized)

// A text of a lesson, as players see it: written out, or by its key.
struct TutorialText {
    static std::string Resolve(TextType type, const std::string& text);
};

}  // namespace ombrik
