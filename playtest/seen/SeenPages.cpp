#include "playtest/seen/SeenPages.h"

#include "framework/screens/MainMenuScreen.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Text.h"
#include "playtest/PlayedGame.h"
#include "playtest/Processes.h"
#include "playtest/players/Accounts.h"
#include "trials/TemporaryFolder.h"

namespace ombrik {

std::string TellPagesOfYoungPlayer() {
    const TemporaryFolder home;
    if (!RunInProcess([&] { LeaveAccount(home / "young", "9", PlaytestOptions()); }))
        throw Error("There is no account.");
    PlayedGame game(home / "young", 1, {.Language = "EN"});
    Player::Create(PlayerSkill::plain, game.Hand, 1)->ComeHome();
    std::string seen;
    for (const auto& text : GetOpenMainMenu()->Owner()->GetComponentsInChildren<Text>())
        seen += text->GetText() + "\n";
    return seen;
}

}  // namespace ombrik
