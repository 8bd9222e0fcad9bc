/*
 * Copies the value of a scriptable variable into a UI object when Refresh is called. The classes
 * differ in the kind of target, the kind of variable and the setter that joins them; the two
 * references come from UIRefresherBase. None of them keeps a value, so a changed variable shows
 * only after the next Refresh.
 */
#include "common/ScriptableVariable.h"
#include "framework/localization/Translator.h"
#include "framework/widgets/UIStatesComponent.h"
#include "platform/data/Describe.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"

namespace ombrik {

class UISpriteRefresher : public UIRefresherBase<Image, Ref<SpriteScriptableVariable>> {
    DESCRIBED_CLASS(UISpriteRefresher, IUIRefresher)
    void Refresh() override { _target->SetSprite(_variable->Value()); }
};
// Both fields are inherited from the template, yet each concrete class describes them for itself.
DESCRIBE(UISpriteRefresher, _target, _variable)

class UIImageColorRefresher : public UIRefresherBase<Image, Ref<ColorScriptableVariable>> {
    DESCRIBED_CLASS(UIImageColorRefresher, IUIRefresher)
    void Refresh() override { _target->SetColor(_variable->Value()); }
};
DESCRIBE(UIImageColorRefresher, _target, _variable)

class UIImageMaterialRefresher : public UIRefresherBase<Image, Ref<MaterialScriptableVariable>> {
    DESCRIBED_CLASS(UIImageMaterialRefresher, IUIRefresher)
    void Refresh() override { _target->SetMaterial(_variable->Value()); }
};
DESCRIBE(UIImageMaterialRefresher, _target, _variable)

class UITextColorRefresher : public UIRefresherBase<Text, Ref<ColorScriptableVariable>> {
    DESCRIBED_CLASS(UITextColorRefresher, IUIRefresher)
    void Refresh() override { _target->SetColor(_variable->Value()); }
};
DESCRIBE(UITextColorRefresher, _target, _variable)

class UILocalizationRefresher : public UIRefresherBase<Translator, Ref<StringScriptableVariable>> {
    DESCRIBED_CLASS(UILocalizationRefresher, IUIRefresher)
    void Refresh() override {
        // The key has to be set first, since Translate takes no argument and works from the state
        // of the translator.
        _target->Key = _variable->Value();
        _target->Translate();
    }
};
DESCRIBE(UILocalizationRefresher, _target, _variable)

}  // namespace ombrik
