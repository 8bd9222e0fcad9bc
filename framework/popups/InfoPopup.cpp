/*
 * Writes a title and a description into the popup's two text fields.
 */
#include "framework/popups/InfoPopup.h"

#include "platform/data/Describe.h"
#include "platform/ui/Text.h"

namespace ombrik {

DESCRIBE(InfoPopup, _title, _description)

void InfoPopup::SetTexts(const std::string& title, const std::string& description) {
    _title->SetText(title);
    _description->SetText(description);
}

}  // namespace ombrik
