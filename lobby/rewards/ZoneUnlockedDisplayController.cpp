/*
 * Shows the number and name of a chapter with a randomly chosen description, while the rest of the
 * interface is made transparent. When the animation completes, the id is recorded in the save and
 * the popup closes, which makes the interface visible again. Validate reads the same record, so
 * UniqueID has to be set before the animation ends.
 */
#include "lobby/rewards/ZoneUnlockedDisplayController.h"

#include "common/localization/Localization.h"
#include "common/utility/MiscUtility.h"
#include "framework/screens/UIManager.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/Random.h"
#include "platform/ui/Text.h"
#include "run/generation/ChaptersProgressionSettings.h"

namespace ombrik {

DESCRIBE(ZoneUnlockedDisplayController, _textForChapterName, _textForDescription, OnAnimationCompleted)

bool ZoneUnlockedDisplayController::Validate(const std::string& id) {
    return !GetData<UIUnlockSave>()->IsUnlocked(id);
}

void ZoneUnlockedDisplayController::Initialize(const ChapterSettings& chapter) {
    const auto params = GetData<GameParams>();
    _textForChapterName->SetText(Format("{0}. {1}", params->Chapter(),
                                        Localization::GetTranslation(chapter.DisplayNameLocalizationKey)));
    UIManager::Instance()->SetCanvasGroupAlpha(0);
    const auto& texts = chapter.LocalizationStrings;
    // A chapter without descriptions leaves that text as it is. The interface is already hidden by
    // then, so OnClose has the same to undo either way.
    if (texts.empty()) return;
    const std::string& chosen = MiscUtility::GetRandom(texts, Random::Looks());
    _textForDescription->SetText("''" + Localization::GetTranslation(chosen) + "''");
}

void ZoneUnlockedDisplayController::OnClose() { UIManager::Instance()->SetCanvasGroupAlpha(1); }

void ZoneUnlockedDisplayController::OnAnimationCompleted() {
    // Recorded here and not in OnClose: if the popup is closed earlier, Validate still says that
    // it hasn't been shown.
    if (const auto unlocked = GetData<UIUnlockSave>()) unlocked->Unlock(UniqueID);
    Close();
}

}  // namespace ombrik
