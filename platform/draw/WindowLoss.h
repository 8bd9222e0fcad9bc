#pragma once

namespace ombrik {

// When an X server ends, or throws out the game, its library would end the program in the middle of whatever call finds out:
// without a last save, and while other threads run. After this call the game saves and ends there instead.
void EndWithXServer();

void ForgetWindow();  // it is gone, and can't even be closed: from now on the display is one without a window

}  // namespace ombrik
