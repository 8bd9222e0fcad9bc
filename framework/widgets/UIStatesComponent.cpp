#include "framework/widgets/UIStatesComponent.h"

#include "framework/BaseGameContext.h"
#include "framework/ILogger.h"
#include "framework/localization/Translator.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"

namespace ombrik {

DESCRIBE(IUIRefresher)
DESCRIBE(UISpriteRefresher, _target, _variable)
DESCRIBE(UIImageColorRefresher, _target, _variable)
DESCRIBE(UIImageMaterialRefresher, _target, _variable)
DESCRIBE(UIObjectActivationRefresher, _target, _variable)
DESCRIBE(UITextColorRefresher, _target, _variable)
DESCRIBE(UILocalizationRefresher, _target, _variable)
DESCRIBE(UIState, Refreshers)
DESCRIBE(UIStatesComponent, _states, SetState)

void UISpriteRefresher::Refresh() { _target->SetSprite(_variable->Value()); }
void UIImageColorRefresher::Refresh() { _target->SetColor(_variable->Value()); }
void UIImageMaterialRefresher::Refresh() { _target->SetMaterial(_variable->Value()); }
void UIObjectActivationRefresher::Refresh() { _target->SetActive(_variable); }
void UITextColorRefresher::Refresh() { _target->SetColor(_variable->Value()); }
void UILocalizationRefresher::Refresh() {
    _target->Key = _variable->Value();
    _target->Translate();
}

void UIStatesComponent::SetState(UIStateId newState) {
    const auto found = _states.find(newState);
    if (found == _states.end())
        return GetLogger().LogError(
            Format("{0} is not implemented in {1}", NameOf(newState), Owner()->Name()), "IU");
    for (const auto& refresher : found->second.Refreshers) refresher->Refresh();
}

}  // namespace ombrik
