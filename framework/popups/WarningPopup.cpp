/*
 * Fills a popup with its texts and one or two buttons, and hands the answer to a callback. Tell is
 * the short form without a callback; when there is no popup system, a task waits for one and then
 * calls Tell again. Both buttons end in Complete.
 */
#include "framework/popups/WarningPopup.h"

#include <utility>

#include "common/localization/Localization.h"
#include "platform/core/Task.h"
#include "platform/data/Describe.h"
#include "platform/draw/Sprite.h"
#include "platform/scene/SceneObject.h"
#include "platform/sound/AudioSource.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"

namespace ombrik {

DESCRIBE(WarningPopup, _title, _description, _continueButton, _backButton, _harmlessSprite, _goodNewsSound,
         Continue, Back)

namespace {

// Takes its texts by value: the coroutine outlives the call, and references could dangle by the
// time it resumes.
Task<> TellOnTheNextScreen(std::string title, std::string description, WarningPopup::News news) {
    co_await tasks::Until([] { return bool(PopupSystem::Current()); });
    WarningPopup::Tell(title, description, news);
}

}  // namespace

void WarningPopup::Tell(const std::string& title, const std::string& description, News news) {
    if (!PopupSystem::Current()) return TellOnTheNextScreen(title, description, news).Forget();
    Popup::New<WarningPopup>()
        .OnOpen([=](WarningPopup& popup) {
            // The empty back text leaves a single button, and the null callback means that nobody
            // waits for the answer.
            popup.Initialize(title, description, Localization::GetTranslation("l_ok"), "", nullptr);
            if (news == News::Good) popup.Owner()->GetComponent<AudioSource>()->SetClip(popup._goodNewsSound);
        })
        .Build();
}

void WarningPopup::Initialize(const std::string& title, const std::string& description,
                              const std::string& continueText, const std::string& backText,
                              std::function<void(ContinuationOption)> onCompleted) {
    const auto setLabel = [](const Ref<Button>& button, const std::string& text) {
        button->Owner()->GetComponentInChildren<Text>()->SetText(text);
    };
    _title->SetText(title);
    _description->SetText(description);
    setLabel(_continueButton, continueText);
    setLabel(_backButton, backText);
    const bool isQuestion = !backText.empty();
    _backButton->Owner()->SetActive(isQuestion);
    if (!isQuestion) _continueButton->Owner()->GetComponent<Image>()->SetSprite(_harmlessSprite);
    _onCompleted = std::move(onCompleted);
}

void WarningPopup::Complete(ContinuationOption option) {
    // Taken out before closing, so that a second tap finds no callback and the answer is given
    // once.
    const auto onCompleted = std::exchange(_onCompleted, nullptr);
    Close();
    if (onCompleted) onCompleted(option);
}

}  // namespace ombrik
