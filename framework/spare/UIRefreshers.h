/*
 * Declares one refresher for each pairing of a UI target with a scriptable variable, all with the
 * same Refresh to override.
 */
#pragma once

#include "common/ScriptableVariable.h"
#include "framework/widgets/UIStatesComponent.h"

namespace ombrik {

// These types serve only as template arguments here; a body that calls their members needs the
// full definitions.
class Image;
class Text;
class Translator;

class UISpriteRefresher : public UIRefresherBase<Image, Ref<SpriteScriptableVariable>> {
    // The described parent is IUIRefresher, not the template that the class directly derives from.
    DESCRIBED_CLASS(UISpriteRefresher, IUIRefresher)
    void Refresh() override;
};

class UIImageColorRefresher : public UIRefresherBase<Image, Ref<ColorScriptableVariable>> {
    DESCRIBED_CLASS(UIImageColorRefresher, IUIRefresher)
    void Refresh() override;
};

class UIImageMaterialRefresher : public UIRefresherBase<Image, Ref<MaterialScriptableVariable>> {
    DESCRIBED_CLASS(UIImageMaterialRefresher, IUIRefresher)
    void Refresh() override;
};

class UITextColorRefresher : public UIRefresherBase<Text, Ref<ColorScriptableVariable>> {
    DESCRIBED_CLASS(UITextColorRefresher, IUIRefresher)
    void Refresh() override;
};

// The string variable holds a translation key, not finished text.
class UILocalizationRefresher : public UIRefresherBase<Translator, Ref<StringScriptableVariable>> {
    DESCRIBED_CLASS(UILocalizationRefresher, IUIRefresher)
    void Refresh() override;
};

}  // namespace ombrik
