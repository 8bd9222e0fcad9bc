/*
 * Keeps the name of the chosen app picture and puts that picture on the window. The name is stored
 * even without a window, so a later Show() still finds it.
 */
#include "platform/draw/AppIcon.h"

#include "platform/content/Assets.h"
#include "platform/draw/Bitmap.h"
#include "platform/draw/Display.h"
#include "platform/draw/Sprite.h"
#include "platform/scene/Engine.h"

namespace ombrik {

namespace {

std::string alternate;
const ResetHook reset([] { alternate.clear(); });

}  // namespace

void AppIcon::SetAlternate(const std::string& name) {
    alternate = name;
    Show();
}

void AppIcon::Show() {
    if (Display::IsHeadless()) return;
    constexpr int size = 128;
    ShowOnWindow(
        Assets::Load<Sprite>("app/" + (alternate.empty() ? "Icon" : alternate))->Rasterize(size, size));
}

}  // namespace ombrik
