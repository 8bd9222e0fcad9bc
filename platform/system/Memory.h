#pragma once

namespace ombrik {

// For programs that fight battles which nobody sees: their objects lie all over the memory, and in large pages the processor
// finds them an eighth faster. Takes up to 8 MB more. Call it early.
void UseLargePages();

}  // namespace ombrik
