#pragma once

#include <string>

namespace ombrik {

// What the sentences of lessons speak of. A player who reads one has to find it: also after a restart in the middle of the
// lesson, and if he has done by himself what it teaches.
namespace LessonClaims {

// What isn't there, for a text of the speech box in the present language. Empty if all is. A sentence that stands in no
// row of the table is a fault, too.
std::string MissingFor(const std::string& text);

}  // namespace LessonClaims

}  // namespace ombrik
