#pragma once

#include <string>
#include <string_view>

#include "platform/scene/Component.h"

namespace ombrik {

class LocalizationParameter;
class TextLabel;

// Keeps the text beside it in the player's language. By default it does so once, on its first frame.
class ATranslator : public Component {
    DESCRIBED_CLASS(ATranslator, Component)

public:
    // Shows the text in that language, by default the current one.
    virtual void Translate(std::string_view languageCode = {});

    void OnFirstFrame() override;
    void OnEnabled() override;

protected:
    virtual std::string TextIn(std::string_view languageCode) const = 0;
    std::string TranslationOf(const std::string& key, std::string_view languageCode) const;

private:
    Ref<TextLabel> Label() const;

    Ref<LocalizationParameter> _parameter;  // by default the one that fits the text's outline
    bool _translateOnFirstFrame = true;
    bool _translateOnEnable = false;
};

//     "Text": {}, "Translator": "l_close"
class Translator : public ATranslator {
    DESCRIBED_CLASS(Translator, ATranslator)

public:
    std::string Key;

protected:
    std::string TextIn(std::string_view languageCode) const override {
        return TranslationOf(Key, languageCode);
    }
};

}  // namespace ombrik
