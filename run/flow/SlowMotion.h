#pragma once

#include "platform/core/Ref.h"

namespace ombrik {

// Lets the game begin slowly and take up its present speed within a second: for the moment in which something great falls.
// It ends with its owner.
void PlaySlowMotion(const Ref<Object>& owner);

}  // namespace ombrik
