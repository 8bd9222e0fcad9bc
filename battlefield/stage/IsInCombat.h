#pragma once

namespace ombrik {

// Whether a fight goes on; false where there is no battle scene.
bool IsInCombat();

}  // namespace ombrik
