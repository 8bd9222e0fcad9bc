#pragma once

#include <functional>
#include <string>

#include "framework/popups/Popup.h"

namespace ombrik {

class AudioClip;
class Button;
class Sprite;
class Text;

DESCRIBED_ENUM(ContinuationOption, Continue, Back)

// Asks before something that the player will probably regret.
class WarningPopup : public Popup {
    DESCRIBED_CLASS(WarningPopup, Popup)

public:
    enum class News { Bad, Good };  // they sound differently
    // Only tells something; while the scene is exchanged it waits for the next one.
    static void Tell(const std::string& title, const std::string& description, News news = News::Bad);

    // It answers once, and closes then. Without a text to go back there is no such button.
    void Initialize(const std::string& title, const std::string& description, const std::string& continueText,
                    const std::string& backText, std::function<void(ContinuationOption)> onCompleted);

private:
    void Complete(ContinuationOption option);
    void Continue() { Complete(ContinuationOption::Continue); }
    void Back() { Complete(ContinuationOption::Back); }

    Ref<Text> _title, _description;
    Ref<Button> _continueButton, _backButton;
    Ref<Sprite> _harmlessSprite;  // of a button that only says "OK"
    Ref<AudioClip> _goodNewsSound;
    std::function<void(ContinuationOption)> _onCompleted;
};

}  // namespace ombrik
