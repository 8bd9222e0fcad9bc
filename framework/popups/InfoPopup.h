#pragma once

#include "framework/popups/Popup.h"

namespace ombrik {

class Text;

// Tells the player something. Popups with more to tell derive from it or use its template.
class InfoPopup : public Popup {
    DESCRIBED_CLASS(InfoPopup, Popup)

public:
    void SetTexts(const std::string& title, const std::string& description);

private:
    Ref<Text> _title;
    Ref<Text> _description;
};

}  // namespace ombrik
