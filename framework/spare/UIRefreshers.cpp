#include "framework/spare/UIRefreshers.h"

#include "framework/localization/Translator.h"
#include "platform/data/Describe.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"

namespace ombrik {

DESCRIBE(UISpriteRefresher, _target, _variable)
DESCRIBE(UIImageColorRefresher, _target, _variable)
DESCRIBE(UIImageMaterialRefresher, _target, _variable)
DESCRIBE(UITextColorRefresher, _target, _variable)
DESCRIBE(UILocalizationRefresher, _target, _variable)

void UISpriteRefresher::Refresh() { _target->SetSprite(_variable->Value()); }

void UIImageColorRefresher::Refresh() { _target->SetColor(_variable->Value()); }

void UIImageMaterialRefresher::Refresh() { _target->SetMaterial(_variable->Value()); }

void UITextColorRefresher::Refresh() { _target->SetColor(_variable->Value()); }

void UILocalizationRefresher::Refresh() {
    _target->Key = _variable->Value();
    _target->Translate();
}

}  // namespace ombrik
