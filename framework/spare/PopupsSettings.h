#pragma once

#include <vector>

#include "framework/popups/Popup.h"
#include "platform/content/Asset.h"

namespace ombrik {

// A choice of popup templates, for code that shows one of them through Popup::New.
class PopupsSettings : public Asset {
    DESCRIBED_CLASS(PopupsSettings, Asset)

public:
    // The first that is a T, or null.
    template <class T>
    Ref<T> GetPopup() const {
        for (const Ref<Popup>& popup : Popups) {
            if (const Ref<T> found = popup.As<T>()) return found;
        }
        return nullptr;
    }

    std::vector<Ref<Popup>> Popups;
};

}  // namespace ombrik
