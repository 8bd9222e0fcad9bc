#pragma once

#include "framework/popups/Popup.h"

namespace ombrik {

class ChapterSettings;
class Text;

// Presents a new chapter when the player sees it for the first time. Until it closes, only the chapter's world is behind it.
class ZoneUnlockedDisplayController : public Popup {
    DESCRIBED_CLASS(ZoneUnlockedDisplayController, Popup)

public:
    static bool Validate(const std::string& id);  // whether it hasn't been shown yet

    std::string UniqueID;  // marks it as shown in the save
    void Initialize(const ChapterSettings& chapter);
    void OnAnimationCompleted();

protected:
    void OnClose() override;

private:
    Ref<Text> _textForChapterName;
    Ref<Text> _textForDescription;
};

}  // namespace ombrik
