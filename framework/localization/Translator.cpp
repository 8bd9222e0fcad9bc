/*
 * Puts translated text into the label on the same object. The first frame and each enabling may
 * trigger Translate, which asks the derived class for its text through TextIn; that in turn can
 * use TranslationOf to look up a key with the fitting font parameter.
 */
#include "framework/localization/Translator.h"

#include "common/localization/Localization.h"
#include "framework/localization/LocalizationService.h"
#include "platform/data/Describe.h"
#include "platform/draw/Material.h"
#include "platform/draw/TextLabel.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(ATranslator, (_parameter, Optional), _translateOnFirstFrame, _translateOnEnable)
DESCRIBE(Translator, Key)

void ATranslator::OnFirstFrame() {
    if (_translateOnFirstFrame) Translate();
}

void ATranslator::OnEnabled() {
    if (_translateOnEnable) Translate();
}

void ATranslator::Translate(std::string_view languageCode) {
    const auto label = Label();
    label->IsRightToLeft = Localization::IsRightToLeftLanguage();
    label->SetText(TextIn(languageCode));
}

Ref<TextLabel> ATranslator::Label() const { return Owner()->GetComponent<TextLabel>(); }

std::string ATranslator::TranslationOf(const std::string& key, std::string_view languageCode) const {
    // A parameter that was set in the data wins, and the service is then not even asked for.
    auto parameter = _parameter;
    const auto service = parameter ? nullptr : GetLocalizationService();
    if (service) {
        const auto material = Label()->Material;
        // Chosen by the material the label has now: with the UNDERLAY_ON keyword it gets OUTLINE,
        // without it or without a material NO_OUTLINE.
        const bool hasOutline = material && material->IsKeywordEnabled("UNDERLAY_ON");
        parameter = service->GetLocalizationParameter(hasOutline ? LocalizationParameterName::OUTLINE
                                                                 : LocalizationParameterName::NO_OUTLINE);
    }
    return Localization::GetTranslation(key, languageCode, parameter);
}

}  // namespace ombrik
