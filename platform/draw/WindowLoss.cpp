#include "platform/draw/WindowLoss.h"

#include <dlfcn.h>
#include <unistd.h>

#include <cstdio>

#include "platform/scene/Engine.h"

namespace ombrik {

namespace {

// It never returns: the library, and what called it, would go on with answers that never came.
int End(void* connection) {
    ForgetWindow();
    Engine::End();
    std::fputs(
        "ombrik: The screen is gone, since the X server has closed the connection. The game is saved.\n",
        stderr);
    std::fflush(nullptr);
    _exit(1);
}

}  // namespace

void EndWithXServer() {
    // Only the library of the window is linked with that of the server.
    using Handler = int (*)(void*);
    const auto setHandler = reinterpret_cast<Handler (*)(Handler)>(dlsym(RTLD_DEFAULT, "XSetIOErrorHandler"));
    if (setHandler) setHandler(End);
}

}  // namespace ombrik
