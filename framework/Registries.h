/*
 * Declares two asset registries, one for popups and one for screens, that differ only in their
 * element type.
 */
#pragma once

#include "framework/AssetRegistry.h"
#include "framework/popups/Popup.h"
#include "framework/screens/Screen.h"

namespace ombrik {

class PopupRegistry : public AssetRegistry<Popup> {
    DESCRIBED_CLASS(PopupRegistry, Asset)
};
class ScreenRegistry : public AssetRegistry<Screen> {
    DESCRIBED_CLASS(ScreenRegistry, Asset)
};

}  // namespace ombrik
