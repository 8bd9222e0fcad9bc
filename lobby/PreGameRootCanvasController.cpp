#include "lobby/PreGameRootCanvasController.h"

#include "common/localization/Localization.h"
#include "framework/BaseGameContext.h"
#include "modes/GameplayService.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/ui/Text.h"
#include "run/generation/ChapterSettings.h"

namespace ombrik {

DESCRIBE(PreGameRootCanvasController, _chapterText, _levelText, Play)

void PreGameRootCanvasController::OnOpen() {
    const auto mode = BaseGameContext::Get<GameplayService>()->GetCurrentMode();
    const auto chapter = mode ? mode->GetChapterSettings() : nullptr;
    if (!chapter) return;
    _chapterText->SetText(Localization::GetTranslation(chapter->DisplayNameLocalizationKey));
    _levelText->SetText(Format("{0} {1}/{2}", Localization::GetTranslation("l_level"),
                               mode->GetChapterLevel() + 1, mode->GetTotalLevels()));
}

}  // namespace ombrik
